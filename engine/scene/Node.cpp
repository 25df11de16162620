/*
 * Implements the scene tree: the order of children, cascading colour, the running state, and
 * transforms that are computed on demand. Setters mark the cached local transform as dirty, and
 * visit() or a conversion recomputes it and combines it with those of the ancestors. Children come
 * in through insertChild() and go out through removeChild(), which use enter() and leave() around
 * the overridable onEnter() and onExit(), so that callbacks may move nodes in the middle of a
 * change. Callbacks and actions are handed to the main scheduler and the action manager with the
 * node as their target.
 */
#include "engine/scene/Node.h"

#include <cmath>
#include <functional>
#include <utility>

#include "engine/actions/Action.h"
#include "engine/actions/ActionManager.h"
#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/base/Log.h"
#include "engine/base/Prefetch.h"
#include "engine/events/EventDispatcher.h"
#include "engine/render/GLProgramState.h"
#include "engine/scene/Component.h"
#include "engine/schedule/Scheduler.h"

namespace engine {
namespace {

ActionManager* actions() {
    return Director::getInstance()->getActionManager();
}

// How many siblings ahead a visit prefetches, and how many bytes of each: a Node plus a sprite's own fields.
constexpr size_t visitAhead = 8;
constexpr size_t visitedBytes = sizeof(Node) + 128;

// Incremented each time a child is added or reordered; see Node::arrival_.
uint32_t arrivals = 0;

int liveNodes = 0;

// Multiplies two channel values with 255 standing for one, rounding down: 200 scaled by 128 is
// 25600 / 255 = 100. Scaling by 255 changes nothing.
uint8_t scaled(uint8_t value, uint8_t by) {
    return static_cast<uint8_t>(value * by / 255);
}

}  // namespace

Node* Node::create() {
    return engine::create<Node>();
}

int Node::getLiveCount() {
    return liveNodes;
}

Node::Node() {
    liveNodes++;
}

Node::~Node() {
    liveNodes--;
    // The user object may still ask this node to stop its actions.
    userObject_ = nullptr;
    stopAllActions();
    mainScheduler().unscheduleAllForTarget(this);
    // Components and children can outlive this node if others hold references to them, so their
    // pointers back to it must be cleared.
    if (extras_) {
        for (Component* component : extras_->components)
            component->owner_ = nullptr;
    }
    for (Node* child : children_)
        child->setParent(nullptr);
    children_.clear();
}

bool Node::init() {
    return true;
}

// Allocates the extra fields on first use. Code that only reads them tests extras_ and falls back
// to defaults, so a query allocates nothing.
Node::Extras& Node::extras() {
    if (!extras_)
        extras_ = std::make_unique<Extras>();
    return *extras_;
}

// ---- Geometry

void Node::setPosition(Vec2 position) {
    setPosition(position.x, position.y);
}

void Node::setPosition(float x, float y) {
    position_ = {x, y};
    // The position affects only the translation, so updateLocalTransform() can keep the cached
    // axes and skip the trigonometry.
    localDirty_ = true;
}

void Node::setPositionZ(float z) {
    positionZ_ = z;
    markTransformDirty();
}

void Node::setContentSize(const Size& size) {
    if (size == contentSize_)
        return;
    contentSize_ = size;
    markTransformDirty();
}

void Node::setAnchorPoint(Vec2 anchor) {
    anchor_ = anchor;
    markTransformDirty();
}

Vec2 Node::getAnchorPointInPoints() const {
    // Use the virtual getter, because labels compute their size lazily.
    const Size& size = getContentSize();
    return {anchor_.x * size.width, anchor_.y * size.height};
}

void Node::setIgnoreAnchorPointForPosition(bool ignore) {
    ignoreAnchor_ = ignore;
    markTransformDirty();
}

void Node::setScale(float scale) {
    scale_ = {scale, scale, scale};
    markTransformDirty();
}

// Leaves the z scale as it was, unlike the overload with one argument, which sets all three.
void Node::setScale(float scaleX, float scaleY) {
    scale_.x = scaleX;
    scale_.y = scaleY;
    markTransformDirty();
}

void Node::setScaleX(float scaleX) {
    scale_.x = scaleX;
    markTransformDirty();
}

void Node::setScaleY(float scaleY) {
    scale_.y = scaleY;
    markTransformDirty();
}

void Node::setRotation(float degrees) {
    rotationX_ = rotationY_ = degrees;
    markTransformDirty();
}

// Turns only the node's y axis, because updateAxes() derives that axis from rotationX_ and the x
// axis from rotationY_.
void Node::setRotationSkewX(float degrees) {
    rotationX_ = degrees;
    markTransformDirty();
}

void Node::setRotationSkewY(float degrees) {
    rotationY_ = degrees;
    markTransformDirty();
}

void Node::setRotation3D(Vec3 degrees) {
    // A rotation within the plane needs no extras. Once they exist, zeros must be stored as well,
    // or an earlier rotation out of the plane would remain.
    if (extras_ || degrees.x != 0 || degrees.y != 0)
        extras().rotationOutOfPlane = {degrees.x, degrees.y};
    rotationX_ = rotationY_ = degrees.z;
    markTransformDirty();
}

Vec3 Node::getRotation3D() const {
    const Vec2 outOfPlane = extras_ ? extras_->rotationOutOfPlane : Vec2();
    // The z value is rotationX_, so it describes the whole rotation only while both rotation skews
    // are equal.
    return {outOfPlane.x, outOfPlane.y, rotationX_};
}

void Node::setSkewX(float degrees) {
    skew_.x = degrees;
    markTransformDirty();
}

void Node::setSkewY(float degrees) {
    skew_.y = degrees;
    markTransformDirty();
}

// ---- Colour

void Node::setVisible(bool visible) {
    visible_ = visible;
}

// Climbs until a hidden node stops the loop. Getting past the root to null means that nothing on
// the way was hidden.
bool Node::isVisibleInTree() const {
    const Node* node = this;
    while (node && node->visible_)
        node = node->parent_;
    return node == nullptr;
}

void Node::setColor(Color3B color) {
    color_ = color;
    updateDisplayedColor(inheritedColor());
}

void Node::setOpacity(uint8_t opacity) {
    opacity_ = opacity;
    updateDisplayedOpacity(inheritedOpacity());
}

void Node::setCascadeColorEnabled(bool enabled) {
    if (enabled == cascadeColor_)
        return;
    cascadeColor_ = enabled;
    // inheritedColor() already sees the new setting here, so the children switch between this
    // node's displayed colour and white. The node's own displayed colour is not affected.
    for (size_t i = 0; i < children_.size(); i++)
        children_.at(i)->updateDisplayedColor(children_.at(i)->inheritedColor());
}

void Node::setCascadeOpacityEnabled(bool enabled) {
    if (enabled == cascadeOpacity_)
        return;
    cascadeOpacity_ = enabled;
    for (size_t i = 0; i < children_.size(); i++)
        children_.at(i)->updateDisplayedOpacity(children_.at(i)->inheritedOpacity());
}

void Node::updateDisplayedColor(Color3B parentColor) {
    // A red of 200 under a parent red of 128 is displayed as 100, and a child with a red of 255
    // then gets 100 as well.
    displayedColor_ = {scaled(color_.r, parentColor.r), scaled(color_.g, parentColor.g),
                       scaled(color_.b, parentColor.b)};
    // Without the cascade the children do not depend on this colour, so the update can end here.
    if (!cascadeColor_)
        return;
    for (size_t i = 0; i < children_.size(); i++)
        children_.at(i)->updateDisplayedColor(displayedColor_);
}

void Node::updateDisplayedOpacity(uint8_t parentOpacity) {
    displayedOpacity_ = scaled(opacity_, parentOpacity);
    if (!cascadeOpacity_)
        return;
    for (size_t i = 0; i < children_.size(); i++)
        children_.at(i)->updateDisplayedOpacity(displayedOpacity_);
}

void Node::updateCascade() {
    updateDisplayedColor(inheritedColor());
    updateDisplayedOpacity(inheritedOpacity());
}

// White is the neutral factor for scaled(), so a root node, or a child of a node that does not
// cascade, shows its own colour unchanged.
Color3B Node::inheritedColor() const {
    return parent_ && parent_->cascadeColor_ ? parent_->displayedColor_ : Color3B::white;
}

uint8_t Node::inheritedOpacity() const {
    return parent_ && parent_->cascadeOpacity_ ? parent_->displayedOpacity_ : 255;
}

// The first batch node is kept: null and later calls change nothing. Calling extras() in the
// condition also makes sure that extras_ exists for the assignment.
void Node::setBatchNode(RefCounted* batchNode) {
    if (batchNode && !extras().batchNode)
        extras_->batchNode = batchNode;
}

RefCounted* Node::getBatchNode() const {
    return extras_ ? extras_->batchNode.get() : nullptr;
}

// ---- Children

void Node::addChild(Node* child) {
    // The overloads let null pass, so that insertChild() reports it in one place.
    addChild(child, child ? child->localZOrder_ : 0);
}

void Node::addChild(Node* child, int localZOrder) {
    addChild(child, localZOrder, child ? child->tag_ : invalidTag);
}

void Node::addChild(Node* child, int localZOrder, int tag) {
    // A child that already has a parent is going to be refused, so its tag must stay as it is.
    if (child && !child->parent_)
        child->setTag(tag);
    insertChild(child, localZOrder);
}

void Node::addChild(Node* child, int localZOrder, std::string_view name) {
    if (child && !child->parent_)
        child->setName(name);
    insertChild(child, localZOrder);
}

void Node::insertChild(Node* child, int localZOrder) {
    if (!child || child->parent_) {
        log("Node: %s cannot be added", child ? "a child that has a parent" : "null");
        return;
    }
    // A child without a parent may still be the root of the tree that contains this node. Adding
    // it would close a loop, and walks up the parents would never end.
    for (const Node* ancestor = this; ancestor; ancestor = ancestor->parent_) {
        if (ancestor == child) {
            log("Node: a node cannot be added below itself");
            return;
        }
    }
    // Keeps the child alive until the end, even if a callback during enter() removes it again.
    const RefPtr<Node> holder(child);
    child->localZOrder_ = localZOrder;
    child->arrival_ = ++arrivals;
    // Appending keeps the list sorted unless the last child has a higher z. After children with z
    // 0 and 5, another 5 is in order because its arrival number is higher, but a 3 requires a
    // sort.
    if (!children_.empty() && children_.back()->localZOrder_ > localZOrder)
        childrenUnsorted_ = true;
    children_.pushBack(child);
    child->setParent(this);
    // Needs the parent to be set, since the inherited values are read through it, and comes before
    // enter() so that onEnter() sees the final colour and opacity.
    child->updateCascade();
    if (running_)
        child->enter();
}

void Node::removeChild(Node* child, bool cleanup) {
    if (!child || child->parent_ != this)
        return;
    // The child list may own the last reference, and the callbacks below may drop it.
    const RefPtr<Node> holder(child);
    // False means that the child was moved below another running parent during its onExit() and
    // has entered there. Cleaning it up now would stop the actions and callbacks it needs in its
    // new place.
    if (!child->leave(this))
        return;
    if (cleanup)
        child->cleanup();
    // onExit() or cleanup() may have removed the child already.
    if (child->parent_ != this)
        return;
    child->setParent(nullptr);
    // The last child can be taken off without a search. removeAllChildrenWithCleanup() goes
    // backwards to benefit from this.
    if (children_.back() == child)
        children_.popBack();
    else
        children_.eraseObject(child);
}

void Node::removeChildByTag(int tag, bool cleanup) {
    if (Node* const child = getChildByTag(tag))
        removeChild(child, cleanup);
    else
        log("Node: no child with tag %d to remove", tag);
}

void Node::removeAllChildren() {
    removeAllChildrenWithCleanup(true);
}

void Node::removeAllChildrenWithCleanup(bool cleanup) {
    // Callbacks may change children_ during the loop, so it runs over a copy. removeChild()
    // ignores entries that have left in the meantime, and children added by a callback stay.
    const RefVector<Node> removed = children_;
    for (size_t i = removed.size(); i-- > 0;)
        Node::removeChild(removed.at(i), cleanup);
}

void Node::removeFromParent() {
    removeFromParentAndCleanup(true);
}

void Node::removeFromParentAndCleanup(bool cleanup) {
    if (parent_)
        parent_->removeChild(this, cleanup);
}

Node* Node::getChildByTag(int tag) const {
    // Looks at direct children only. If several share the tag, the first in the list wins, and
    // sorting can change which one that is.
    for (Node* child : children_) {
        if (child->tag_ == tag)
            return child;
    }
    return nullptr;
}

Node* Node::getChildByName(std::string_view name) const {
    for (Node* child : children_) {
        if (child->name_ == name)
            return child;
    }
    return nullptr;
}

void Node::setLocalZOrder(int z) {
    if (z == localZOrder_)
        return;
    if (parent_)
        parent_->reorderChild(this, z);
    else
        localZOrder_ = z;
}

void Node::reorderChild(Node* child, int localZOrder) {
    if (!child || child->parent_ != this) {
        log("Node: only a child can be reordered");
        return;
    }
    child->localZOrder_ = localZOrder;
    // The new arrival number puts the child behind siblings of equal z, even when its z stays the
    // same. setLocalZOrder() returns early in that case and keeps the place.
    child->arrival_ = ++arrivals;
    childrenUnsorted_ = true;
}

// Sorting is put off until the children are visited, so many insertions and reorderings in a row
// cost one sort.
void Node::sortAllChildren() {
    if (!childrenUnsorted_)
        return;
    childrenUnsorted_ = false;
    children_.stableSort([](const Node* a, const Node* b) { return a->isBefore(*b); });
}

bool Node::isBefore(const Node& sibling) const {
    return localZOrder_ != sibling.localZOrder_ ? localZOrder_ < sibling.localZOrder_
                                                : arrival_ < sibling.arrival_;
}

// Global order decides first. Otherwise the deeper node is replaced by its ancestor at the depth
// of the other, and both then climb together until they are siblings, whose order gives the
// answer. With depths 5 and 3, this node climbs two levels before the comparison starts.
bool Node::isDrawnAfter(const Node& other) const {
    if (globalZOrder_ != other.globalZOrder_)
        return globalZOrder_ > other.globalZOrder_;

    const auto depthOf = [](const Node* node) {
        int depth = 0;
        while ((node = node->parent_))
            depth++;
        return depth;
    };
    const Node* mine = this;
    const Node* others = &other;
    const int difference = depthOf(mine) - depthOf(others);
    // The node left behind by the last step up. If the climb ends at the other node, this is the
    // child of that node whose branch contains the deeper one. It stays null at equal depths, so
    // comparing a node with itself gives false.
    const Node* below = nullptr;
    for (int i = 0; i < difference; i++)
        below = std::exchange(mine, mine->parent_);
    for (int i = 0; i < -difference; i++)
        below = std::exchange(others, others->parent_);
    // One node is an ancestor of the other. Children with negative z are drawn before their parent.
    if (mine == others)
        return below && (difference > 0) == (below->localZOrder_ >= 0);

    // Both are at the same depth, so they reach a common parent in the same step, or null together
    // if the trees are separate.
    while (mine->parent_ != others->parent_) {
        mine = mine->parent_;
        others = others->parent_;
    }
    // Nodes in separate trees have no draw order, so any consistent order will do.
    return mine->parent_ ? others->isBefore(*mine) : std::less<>()(others, mine);
}

// ---- Life cycle

void Node::enter() {
    // The node was added to a new parent during its onExit(). leave() calls enter() again afterwards.
    if (leaving_)
        return;
    // Callbacks in here may detach this node or an ancestor, so the parent has to be checked again
    // afterwards.
    onEnter();
    // The node or an ancestor was removed before the node was marked as running.
    if (!parent_ || !parent_->running_)
        leave(nullptr);
}

// Returns false only if the node was moved below another running parent during onExit() and has
// entered again. `remover` is the parent that is removing the node: still being its child does not
// count as a move.
bool Node::leave(const Node* remover) {
    if (!running_ || leaving_)
        return true;
    // While this is set, a nested leave() does nothing and enter() is postponed, so onEnter() does
    // not start inside an unfinished onExit().
    leaving_ = true;
    onExit();
    leaving_ = false;
    if (!parent_ || !parent_->running_ || parent_ == remover)
        return true;
    enter();
    return false;
}

void Node::onEnter() {
    // Must come first: resume() stops early for a node that is not running, and insertChild() lets
    // children added by the callbacks enter only if this is set.
    running_ = true;
    resume();
    if (extras_) {
        // The loop runs over a copy, because a component may add or remove components in its
        // callback.
        for (const RefVector<Component> components = extras_->components; Component * component : components)
            component->onEnter();
    }
    if (children_.empty())
        return;
    // The copy holds references, so a child that a sibling's callback removes is still valid when
    // it is checked below. running_ is tested for each child because a callback may also take this
    // node out of the scene.
    const RefVector<Node> children = children_;
    for (Node* child : children) {
        // Children that a callback added have entered already.
        if (child->parent_ == this && !child->running_ && running_)
            child->enter();
    }
}

void Node::onExit() {
    // Must be cleared before the children leave: leave() would make a child enter again if its
    // parent still counted as running. It also keeps children added by the callbacks from
    // entering.
    running_ = false;
    pause();
    if (extras_) {
        for (const RefVector<Component> components = extras_->components; Component * component : components)
            component->onExit();
    }
    if (children_.empty())
        return;
    const RefVector<Node> children = children_;
    for (Node* child : children) {
        if (child->parent_ == this)
            child->leave(nullptr);
    }
}

// Ends the actions and scheduled callbacks of the whole branch, whereas onExit() only pauses them.
// A node removed without cleanup keeps them and continues when it enters a scene again.
void Node::cleanup() {
    stopAllActions();
    unscheduleAllCallbacks();
    if (children_.empty())
        return;
    const RefVector<Node> children = children_;
    for (Node* child : children)
        child->cleanup();
}

void Node::update(float) {}

void Node::scheduleUpdateWithPriority(int priority) {
    mainScheduler().scheduleUpdate(this, priority, false);
}

void Node::unscheduleUpdate() {
    mainScheduler().unscheduleUpdate(this);
}

void Node::schedule(std::function<void(float)> callback, std::string_view key) {
    schedule(std::move(callback), 0, Scheduler::repeatForever, 0, key);
}

void Node::schedule(std::function<void(float)> callback, float interval, std::string_view key) {
    schedule(std::move(callback), interval, Scheduler::repeatForever, 0, key);
}

void Node::schedule(std::function<void(float)> callback, float interval, uint32_t repeat, float delay,
                    std::string_view key) {
    // The node is the target of each callback, so pause(), resume(), cleanup() and the destructor
    // reach them all without knowing the keys.
    mainScheduler().schedule(std::move(callback), this, interval, repeat, delay, false, key);
}

void Node::scheduleOnce(std::function<void(float)> callback, float delay, std::string_view key) {
    schedule(std::move(callback), 0, 0, delay, key);
}

void Node::unschedule(std::string_view key) {
    mainScheduler().unschedule(key, this);
}

void Node::unscheduleAllCallbacks() {
    mainScheduler().unscheduleAllForTarget(this);
}

bool Node::isScheduled(std::string_view key) const {
    return mainScheduler().isScheduled(key, this);
}

Action* Node::runAction(Action* action) {
    if (action)
        actions()->addAction(action, this, !isAwake());
    else
        log("Node: null is no action to run");
    return action;
}

void Node::stopAllActions() {
    // A negative slot means that there are no actions to stop, which spares the call to the
    // manager, for instance when a node is destroyed.
    if (actionSlot_ >= 0)
        actions()->removeAllActionsFromTarget(this);
}

void Node::stopAction(Action* action) {
    actions()->removeAction(action, this);
}

void Node::stopActionByTag(int tag) {
    actions()->removeActionByTag(tag, this);
}

void Node::stopAllActionsByTag(int tag) {
    actions()->removeAllActionsByTag(tag, this);
}

Action* Node::getActionByTag(int tag) const {
    return actions()->getActionByTag(tag, this);
}

size_t Node::getNumberOfRunningActions() const {
    return actions()->getNumberOfRunningActions(this);
}

void Node::pause() {
    paused_ = true;
    mainScheduler().pauseTarget(this);
    actions()->pauseTarget(this);
    // Touches in progress are given up for good: resume() does not bring them back.
    Director::getInstance()->getEventDispatcher()->cancelTouchesOf(this);
}

void Node::resume() {
    paused_ = false;
    // Outside the running scene only the flag changes. onEnter() calls resume() again, which also
    // means that a pause() made before entering does not last.
    if (!running_)
        return;
    mainScheduler().resumeTarget(this);
    actions()->resumeTarget(this);
}

bool Node::addComponent(Component* component) {
    // A name must be unique within the node, because getComponent() returns the first match.
    // Components without a name are exempt.
    if (!component || component->owner_ ||
        (!component->getName().empty() && getComponent(component->getName()))) {
        log("Node: this component cannot be added");
        return false;
    }
    extras().components.pushBack(component);
    // Set before onEnter(), so that the component can already reach its owner there.
    component->owner_ = this;
    if (running_)
        component->onEnter();
    return true;
}

Component* Node::getComponent(std::string_view name) const {
    if (!extras_)
        return nullptr;
    for (Component* component : extras_->components) {
        if (component->getName() == name)
            return component;
    }
    return nullptr;
}

bool Node::removeComponent(std::string_view name) {
    return removeComponent(getComponent(name));
}

bool Node::removeComponent(Component* component) {
    if (!component || component->owner_ != this)
        return false;
    // The list may hold the last reference. owner_ is cleared only after onExit(), which may still
    // use it.
    const RefPtr<Component> holder(component);
    if (running_)
        component->onExit();
    component->owner_ = nullptr;
    extras_->components.eraseObject(component);
    return true;
}

// ---- Transforms

const Mat4& Node::getNodeToParentTransform() const {
    // However many setters ran since the last call, the matrix is computed once, here.
    if (localDirty_)
        updateLocalTransform();
    return localTransform_;
}

void Node::updateLocalTransform() const {
    if (axesDirty_)
        updateAxes();
    // Cleared before the size is read below, so that a size getter which marks the transform as
    // dirty again does not lose its mark.
    localDirty_ = false;

    // Rotation, scale and skew leave the anchor point fixed.
    const Vec2 anchor = getAnchorPointInPoints();
    // The point in the parent where the anchor ends up. With a size of 100 x 50, an anchor of
    // (0.5, 0.5) and the position (10, 20), it is (60, 45) if the anchor is ignored and (10, 20)
    // otherwise.
    const Vec2 place = ignoreAnchor_ ? position_ + anchor : position_;
    Mat4& t = localTransform_;
    // Subtracting the transformed anchor keeps it in place. With x scaled by 2, an anchor at 50
    // and a place of 60, the translation is 60 - 100 = -40, and the anchor maps to 2 * 50 - 40 =
    // 60 again.
    t.m[12] = place.x - (t.m[0] * anchor.x + t.m[4] * anchor.y);
    t.m[13] = place.y - (t.m[1] * anchor.x + t.m[5] * anchor.y);
    t.m[14] = positionZ_ - (t.m[2] * anchor.x + t.m[6] * anchor.y);
}

void Node::updateAxes() const {
    axesDirty_ = false;

    // The node's x and y axes in its parent's space.
    Vec2 xAxis(1, 0);
    Vec2 yAxis(0, 1);
    if (rotationX_ != 0 || rotationY_ != 0) {
        const float x = degreesToRadians(rotationX_);
        const float y = degreesToRadians(rotationY_);
        // Positive angles turn clockwise: at 90 degrees the x axis points to (0, -1) and the y
        // axis to (1, 0).
        xAxis = {std::cos(y), -std::sin(y)};
        yAxis = {std::sin(x), std::cos(x)};
    }

    Mat4& t = localTransform_;
    t = Mat4::identity;
    const Vec2 outOfPlane = extras_ ? extras_->rotationOutOfPlane : Vec2();
    // Within the plane, scaling the axes directly gives the same result as the matrix products
    // below at less cost.
    if (outOfPlane == Vec2()) {
        xAxis *= scale_.x;
        yAxis *= scale_.y;
        t.m[10] = scale_.z;
    }
    t.m[0] = xAxis.x;
    t.m[1] = xAxis.y;
    t.m[4] = yAxis.x;
    t.m[5] = yAxis.y;
    if (outOfPlane != Vec2())
        t = t * Mat4::rotation({outOfPlane.x, outOfPlane.y, 0}) * Mat4::scaling(scale_.x, scale_.y, scale_.z);
    // Multiplied on the right, the skew acts on a point before scale and rotation. A skew x of 45
    // degrees moves (0, 10) to (10, 10).
    if (skew_ != Vec2()) {
        Mat4 skew = Mat4::identity;
        skew.m[1] = std::tan(degreesToRadians(skew_.y));
        skew.m[4] = std::tan(degreesToRadians(skew_.x));
        t = t * skew;
    }
    // The translation is still zero at this point, so equality means that the finished local
    // transform will only move things. visit() uses this to avoid a full multiplication.
    keepsAxes_ = t == Mat4::identity;
}

Mat4 Node::getParentToNodeTransform() const {
    return getNodeToParentTransform().inverted();
}

Mat4 Node::getNodeToWorldTransform() const {
    Mat4 world = getNodeToParentTransform();
    // Ancestors are multiplied on the left, so the node's own transform is applied to a point
    // first and the root's last.
    for (const Node* ancestor = parent_; ancestor; ancestor = ancestor->parent_)
        world = ancestor->getNodeToParentTransform() * world;
    return world;
}

Mat4 Node::getWorldToNodeTransform() const {
    return getNodeToWorldTransform().inverted();
}

Vec2 Node::convertToNodeSpace(Vec2 worldPoint) const {
    return getWorldToNodeTransform().transformPoint(worldPoint);
}

Vec2 Node::convertToWorldSpace(Vec2 nodePoint) const {
    return getNodeToWorldTransform().transformPoint(nodePoint);
}

Vec2 Node::convertToNodeSpaceAR(Vec2 worldPoint) const {
    // Measured from the anchor point: in a node of 100 x 50 with a central anchor, the centre is
    // (0, 0) here but (50, 25) in convertToNodeSpace().
    return convertToNodeSpace(worldPoint) - getAnchorPointInPoints();
}

Vec2 Node::convertToWorldSpaceAR(Vec2 nodePoint) const {
    return convertToWorldSpace(nodePoint + getAnchorPointInPoints());
}

Rect Node::getBoundingBox() const {
    // The result is in the parent's space and does not include the children.
    return getNodeToParentTransform().transformRect(Rect(Vec2(), contentSize_));
}

// ---- Drawing

void Node::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    if (!visible_)
        return;
    // Must run before keepsAxes_ is read, because it brings that flag up to date together with the
    // matrix.
    const Mat4& local = getNodeToParentTransform();
    const Mat4 transform =
        keepsAxes_ ? parentTransform.movedBy(local.m[12], local.m[13], local.m[14]) : parentTransform * local;
    if (children_.empty()) {
        draw(renderer, transform, flags);
        return;
    }
    // Children with negative z are drawn first, then the node itself, then the rest, so negative z
    // places a child behind its parent.
    visitChildren(renderer, transform, flags, true);
    draw(renderer, transform, flags);
    visitChildren(renderer, transform, flags, false);
}

void Node::visitChildren(Renderer* renderer, const Mat4& transform, uint32_t flags, bool negativeZ) {
    sortAllChildren();
    // Indices are used and the size is read each time, because a visit may change the list.
    for (size_t i = 0; i < children_.size(); i++) {
        if (i + visitAhead < children_.size())
            prefetch(children_.at(i + visitAhead), visitedBytes);
        Node* const child = children_.at(i);
        // The list is sorted, so the first child with z of 0 or more ends the first pass, while
        // the second pass skips the negative ones. With z values -1, 0 and 2, the first pass
        // visits one child and the second visits two.
        if (negativeZ && child->localZOrder_ >= 0)
            break;
        if (!negativeZ && child->localZOrder_ < 0)
            continue;
        // Keeps the child alive if its own visit removes it from the tree.
        const RefPtr<Node> holder(child);
        child->visit(renderer, transform, flags);
    }
}

void Node::draw(Renderer*, const Mat4&, uint32_t) {}

void Node::setGLProgramState(GLProgramState* state) {
    programState_ = state;
}

}  // namespace engine
