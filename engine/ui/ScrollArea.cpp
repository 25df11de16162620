/*
 * Shows part of a container node through a clipped view, and moves or scales that container.
 * Children are put into the container, whose position is the scroll offset. A touch goes from
 * onTouchBegan() through onTouchMoved() to releaseTouch(): one finger leads to onPress(), onDrag()
 * and onRelease(), and two fingers to setZoomScale(). An offset passed to setContentOffset() is
 * applied at once or through an action, and didScroll() reports the movement. For drawing, two
 * queued commands open and close the clip around the children.
 */
#include "engine/ui/ScrollArea.h"

#include <algorithm>
#include <cmath>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/app/View.h"
#include "engine/render/Renderer.h"

namespace engine {
namespace {

constexpr Size defaultViewSize(200, 200);
// A third finger is tracked but neither drags nor zooms, and a fourth is refused.
constexpr size_t maxTouches = 3;
// How far a touch may move and still count as a tap, in inches.
constexpr float tapInches = 7.0f / 160;
constexpr float animationSeconds = 0.15f;
constexpr float animationRate = 1.6f;
constexpr const char* scrollKey = "performedAnimatedScroll";
constexpr const char* zoomKey = "zoomScale";

}  // namespace

ScrollArea::~ScrollArea() {
    // The container may outlive this view, and its action has a callback that captures `this`.
    if (container_ && offsetAction_)
        container_->stopAction(offsetAction_.get());
}

bool ScrollArea::init() {
    return initWithViewSize(defaultViewSize);
}

bool ScrollArea::initWithViewSize(const Size& viewSize, Node* container) {
    if (!Layer::init())
        return false;
    // The commands are members, so their callbacks are set once here, and visit() only refreshes
    // the rest.
    beforeDraw_.func = [this] { onBeforeDraw(); };
    afterDraw_.func = [this] { onAfterDraw(); };
    setTouchEnabled(true);
    if (container) {
        container_ = container;
    } else {
        container_ = Layer::create();
        // With its anchor at the lower left corner, the container's position is the offset of that
        // corner, and maxContainerOffset() is zero.
        container_->setIgnoreAnchorPointForPosition(false);
        container_->setAnchorPoint({0, 0});
    }
    setViewSize(viewSize);
    container_->setPosition(0, 0);
    addChild(container_.get());
    return true;
}

// ---- Container

void ScrollArea::setViewSize(const Size& size) {
    // contentSize_ holds the size of the view, while setContentSize() and getContentSize() deal
    // with the container. Code here that needs the view's size must read contentSize_ directly.
    Layer::setContentSize(size);
}

void ScrollArea::setContentSize(const Size& size) {
    if (container_)
        container_->setContentSize(size);
}

const Size& ScrollArea::getContentSize() const {
    return container_ ? container_->getContentSize() : contentSize_;
}

Vec2 ScrollArea::getAnchorPointInPoints() const {
    // Uses the view's size, because getContentSize() would give that of the container.
    const Vec2 anchor = getAnchorPoint();
    return {anchor.x * contentSize_.width, anchor.y * contentSize_.height};
}

void ScrollArea::setContainer(Node* container) {
    if (!container)
        return;
    // The new container may be the current one or a child of it, both of which are removed next.
    const RefPtr<Node> holder(container);
    removeAllChildrenWithCleanup(true);
    // This must come before addChild(), which recognizes the container by this pointer and would
    // otherwise put the new one inside the old one.
    container_ = container;
    container->setIgnoreAnchorPointForPosition(false);
    container->setAnchorPoint({0, 0});
    addChild(container);
}

void ScrollArea::addChild(Node* child, int localZOrder, int tag) {
    if (child == container_.get()) {
        Layer::addChild(child, localZOrder, tag);
        return;
    }
    // removeAllChildrenWithCleanup() detaches the container but keeps it in container_, so the
    // next child that is added attaches it again.
    if (!container_->getParent())
        Layer::addChild(container_.get());
    container_->addChild(child, localZOrder, tag);
}

void ScrollArea::addChild(Node* child, int localZOrder, std::string_view name) {
    if (child == container_.get()) {
        Layer::addChild(child, localZOrder, name);
        return;
    }
    if (!container_->getParent())
        Layer::addChild(container_.get());
    container_->addChild(child, localZOrder, name);
}

void ScrollArea::removeChild(Node* child, bool cleanup) {
    if (child == container_.get())
        Layer::removeChild(child, cleanup);
    else
        container_->removeChild(child, cleanup);
}

void ScrollArea::removeAllChildrenWithCleanup(bool cleanup) {
    // An animation runs on the container, so it would never report its end.
    stopScrolling();
    // The contents go first; the second call then detaches the container itself.
    container_->removeAllChildrenWithCleanup(cleanup);
    Layer::removeAllChildrenWithCleanup(cleanup);
}

void ScrollArea::pause(RefCounted* /*sender*/) {
    container_->pause();
    // Pausing cancels touches, and their callbacks may change the children.
    for (const RefVector<Node> children = container_->getChildren(); Node * child : children)
        child->pause();
}

void ScrollArea::resume(RefCounted* /*sender*/) {
    for (Node* child : container_->getChildren())
        child->resume();
    container_->resume();
}

// ---- Offset

Vec2 ScrollArea::minContainerOffset() const {
    // In a view 200 wide, content 500 wide at scale 1 can move from 200 - 500 = -300 to 0, and at
    // scale 2 from -800 to 0. Content smaller than the view makes the minimum larger than the
    // maximum.
    const Vec2 max = maxContainerOffset();
    const Size& size = container_->getContentSize();
    return {contentSize_.width - size.width * container_->getScaleX() + max.x,
            contentSize_.height - size.height * container_->getScaleY() + max.y};
}

Vec2 ScrollArea::maxContainerOffset() const {
    if (container_->isIgnoreAnchorPointForPosition())
        return {};
    // The position refers to the anchor, so the limits shift with it: an anchor of 0.5 on content
    // 500 wide moves them by 250.
    const Vec2 anchor = container_->getAnchorPoint();
    const Size& size = container_->getContentSize();
    return {anchor.x * size.width * container_->getScaleX(),
            anchor.y * size.height * container_->getScaleY()};
}

void ScrollArea::setContentOffset(Vec2 offset, bool animated) {
    // acceptOffset() gets a pointer, so it can adjust the offset as well as refuse it.
    if (!acceptOffset(&offset, animated))
        return;
    if (animated) {
        setContentOffsetInDuration(offset, animationSeconds);
        return;
    }
    // Without bouncing, content 500 wide in a view of 200 stops at its edges: 40 becomes 0, and
    // -350 becomes -300.
    if (!bounceable_) {
        const Vec2 min = minContainerOffset();
        const Vec2 max = maxContainerOffset();
        offset = {std::max(min.x, std::min(max.x, offset.x)), std::max(min.y, std::min(max.y, offset.y))};
    }
    container_->setPosition(offset);
    didScroll();
}

void ScrollArea::setContentOffsetInDuration(Vec2 offset, float seconds) {
    stopInertia();
    // offsetAction_ stays set after an animation runs out, so it may refer to a finished action
    // here.
    if (offsetAction_)
        stopAnimatedContentOffset();
    offsetAction_ = container_->runAction(
        Sequence::create({EaseInOut::create(MoveTo::create(seconds, offset), animationRate),
                          CallFunc::create([this] { stoppedAnimatedScroll(); })}));
    // The action moves the container without going through setContentOffset(), so the movement has
    // to be reported on every tick.
    schedule([this](float) { didScroll(); }, scrollKey);
}

void ScrollArea::stopAnimatedContentOffset() {
    container_->stopAction(offsetAction_.get());
    offsetAction_ = nullptr;
    // A stopped sequence does not reach its callback, so the end is handled here.
    stoppedAnimatedScroll();
}

bool ScrollArea::isOffsetAnimated() const {
    // The schedule is the reliable sign, because offsetAction_ is not cleared when the animation
    // ends by itself.
    return isScheduled(scrollKey);
}

void ScrollArea::stopScrolling() {
    stopInertia();
    if (isOffsetAnimated())
        stopAnimatedContentOffset();
}

void ScrollArea::stoppedAnimatedScroll() {
    unschedule(scrollKey);
    // Reports the final position, since the scheduled reports have just ended.
    didScroll();
}

Vec2 ScrollArea::getRestingOffset() const {
    const Vec2 min = minContainerOffset();
    const Vec2 max = maxContainerOffset();
    // The order of the two clamps matters when the content is smaller than the view. For content
    // of 100 in a view of 200, the minimum is 100 and the maximum 0: x ends at 0, and y at 100,
    // which brings the upper edges together.
    Vec2 offset = getContentOffset();
    // Content that is smaller than the view is aligned to the left or the top.
    if (direction_ != Direction::Vertical)
        offset.x = std::min(std::max(offset.x, min.x), max.x);
    if (direction_ != Direction::Horizontal)
        offset.y = std::max(std::min(offset.y, max.y), min.y);
    return offset;
}

void ScrollArea::relocateContainer(bool animated) {
    const Vec2 offset = getRestingOffset();
    if (offset != getContentOffset())
        setContentOffset(offset, animated);
}

// ---- Zoom

void ScrollArea::setZoomLimits(float minimum, float maximum) {
    minScale_ = minimum;
    maxScale_ = maximum;
}

void ScrollArea::setZoomScale(float scale) {
    if (container_->getScale() == scale)
        return;
    const Vec2 middle(contentSize_.width / 2, contentSize_.height / 2);
    // touchLength_ is nonzero only during a pinch, which zooms around the point between the
    // fingers.
    const Vec2 center = touchLength_ != 0 ? touchPoint_ : middle;
    // Finds the content point under the centre, so that it can be moved back there after scaling.
    // With centre 100, offset 0 and a scale going from 1 to 2, that point moves to 200, and the
    // new offset is 0 + 100 - 200 = -100.
    const Vec2 pinned = container_->convertToNodeSpace(convertToWorldSpace(center));
    container_->setScale(std::max(minScale_, std::min(maxScale_, scale)));
    const Vec2 moved = convertToNodeSpace(container_->convertToWorldSpace(pinned));
    didZoom();
    setContentOffset(getContentOffset() + center - moved);
}

void ScrollArea::setZoomScale(float scale, bool animated) {
    if (animated)
        setZoomScaleInDuration(scale, animationSeconds);
    else
        setZoomScale(scale);
}

void ScrollArea::setZoomScaleInDuration(float scale, float seconds) {
    // A duration of zero or less applies the scale at once, without a tween.
    if (seconds <= 0)
        setZoomScale(scale);
    else if (getZoomScale() != scale)
        runAction(ActionTween::create(seconds, zoomKey, getZoomScale(), scale));
}

void ScrollArea::updateTweenAction(float value, const std::string& /*key*/) {
    // The tween passes each intermediate scale through here, so the limits and the centring apply
    // at every step.
    setZoomScale(value);
}

// ---- Visibility

bool ScrollArea::isNodeVisible(const Node* node) const {
    const float scale = getZoomScale();
    // Brings the view's rectangle into the container's coordinates, so the node must be a direct
    // child of the container. An offset of -300 at scale 2 in a view 200 wide covers x from 150 to
    // 250.
    return Rect(-getContentOffset() / scale, contentSize_ / scale).intersectsRect(node->getBoundingBox());
}

Rect ScrollArea::getViewRect() const {
    return getNodeToWorldTransform().transformRect({{}, contentSize_});
}

bool ScrollArea::hasVisibleParents() const {
    return !getParent() || getParent()->isVisibleInTree();
}

// ---- Touches

void ScrollArea::setTouchEnabled(bool enabled) {
    Layer::setTouchEnabled(enabled);
    if (!enabled)
        forgetTouches();
}

void ScrollArea::forgetTouches() {
    // Drops the touches without calling onRelease(); their later moves and ends are ignored,
    // because they are no longer in the list.
    touches_.clear();
    touchLength_ = 0;
    dragging_ = touchMoved_ = false;
}

bool ScrollArea::isTouchOn(const Node& node, const Touch* touch) {
    return touch->isInside(node) && isReachable(node, touch->getLocation());
}

bool ScrollArea::onTouchBegan(Touch* touch, Event* /*event*/) {
    // Once a drag has passed the tap distance, touchMoved_ keeps further fingers out, so a drag
    // cannot turn into a pinch. isReachable() looks only at the ancestors, so this view's own
    // rectangle is tested separately.
    if (!isVisibleInTree() || touches_.size() >= maxTouches || touchMoved_ ||
        !getViewRect().containsPoint(touch->getLocation()) || !isReachable(*this, touch->getLocation()))
        return false;
    if (!touches_.contains(touch))
        touches_.pushBack(touch);
    if (touches_.size() == 1) {
        touchPoint_ = convertToNodeSpace(touch->getLocation());
        touchMoved_ = false;
        dragging_ = true;
        touchLength_ = 0;
        // Read before onPress(), so that it tells whether the finger landed on a gliding view,
        // even if onPress() ends the glide.
        caughtGlide_ = isGliding();
        onPress(touch);
    } else if (touches_.size() == 2) {
        // The second finger ends the drag and fixes the zoom centre midway between the two.
        touchPoint_ =
            convertToNodeSpace(touches_.at(0)->getLocation().lerp(touches_.at(1)->getLocation(), 0.5f));
        touchLength_ = getFingerDistance();
        dragging_ = false;
    }
    return true;
}

void ScrollArea::onTouchMoved(Touch* touch, Event* /*event*/) {
    if (!isVisible() || !touches_.contains(touch))
        return;
    if (touches_.size() == 1 && dragging_) {
        const Vec2 point = convertToNodeSpace(touch->getLocation());
        // touchPoint_ is left alone until the limit is passed, so slow movement adds up from where
        // the finger went down.
        if (!touchMoved_ && !isBeyondTap(point - touchPoint_))
            return;
        touchPoint_ = point;
        touchMoved_ = true;
        onDrag(touch);
    } else if (touches_.size() == 2 && !dragging_ && touchLength_ > 0) {
        // Both distances are in container units, so touchLength_ needs no update. Fingers spread
        // from 100 to 150 at scale 1 give 1.5; measured again at that scale they are 100 apart,
        // and the zoom holds still.
        setZoomScale(getZoomScale() * getFingerDistance() / touchLength_);
    }
}

void ScrollArea::onTouchEnded(Touch* touch, Event* /*event*/) {
    releaseTouch(touch);
}

void ScrollArea::onTouchCancelled(Touch* touch, Event* /*event*/) {
    releaseTouch(touch);
}

void ScrollArea::releaseTouch(Touch* touch) {
    // Ignores touches that were dropped by forgetTouches().
    if (!touches_.contains(touch))
        return;
    touches_.eraseObject(touch);
    // dragging_ stays false while one finger of a pinch remains, so that finger does not move the
    // content.
    if (touches_.empty())
        dragging_ = touchMoved_ = false;
    // Zero also makes setZoomScale() use the middle of the view again.
    if (touches_.size() < 2)
        touchLength_ = 0;
    if (isVisible())
        onRelease(touch);
}

bool ScrollArea::isBeyondTap(Vec2 movement) const {
    // Only movement along the scroll direction counts, so a sideways slip in a vertical view can
    // still be a tap.
    const float points = direction_ == Direction::Vertical     ? movement.y
                         : direction_ == Direction::Horizontal ? movement.x
                                                               : movement.length();
    const View* const view = Director::getInstance()->getView();
    // At scale 2 and 320 pixels per inch, 7 points are 14 pixels or 0.04375 inches, which just
    // reaches the limit.
    const float pixels = points * (view->getScaleX() + view->getScaleY()) / 2;
    return std::abs(pixels / Platform::getScreenDensity()) >= tapInches;
}

float ScrollArea::getFingerDistance() const {
    return container_->convertToNodeSpace(touches_.at(0)->getLocation())
        .distance(container_->convertToNodeSpace(touches_.at(1)->getLocation()));
}

Vec2 ScrollArea::getTouchDelta(const Touch* touch) const {
    return convertToNodeSpace(touch->getLocation()) - convertToNodeSpace(touch->getPreviousLocation());
}

Vec2 ScrollArea::flattenVectorByDirection(Vec2 vector) const {
    if (direction_ == Direction::Vertical)
        vector.x = 0;
    if (direction_ == Direction::Horizontal)
        vector.y = 0;
    return vector;
}

// ---- Drawing

void ScrollArea::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    if (!visible_)
        return;
    const Mat4 transform = parentTransform * getNodeToParentTransform();
    // Drawing happens when the queue runs, so the clip is queued as commands around the children
    // and not applied here.
    beforeDraw(renderer, transform);
    visitChildren(renderer, transform, flags, true);
    draw(renderer, transform, flags);
    visitChildren(renderer, transform, flags, false);
    afterDraw(renderer);
}

void ScrollArea::beforeDraw(Renderer* renderer, const Mat4& transform) {
    // Keeps the transform for onBeforeDraw(), which runs later.
    beforeDraw_.init(getGlobalZOrder(), transform);
    renderer->addCommand(&beforeDraw_);
}

void ScrollArea::afterDraw(Renderer* renderer) {
    afterDraw_.init(getGlobalZOrder());
    renderer->addCommand(&afterDraw_);
}

bool ScrollArea::clips() const {
    return clipping_ && !Director::getInstance()->getView()->isVREnabled();
}

bool ScrollArea::isReachable(const Node& node, Vec2 worldPoint) {
    // The walk starts at the parent, so a gliding area can still be touched itself while
    // everything inside it cannot.
    for (const Node* parent = node.getParent(); parent; parent = parent->getParent()) {
        const auto* const area = dynamic_cast<const ScrollArea*>(parent);
        if (area && (area->isGliding() || (area->clips() && !area->getViewRect().containsPoint(worldPoint))))
            return false;
    }
    return true;
}

void ScrollArea::onBeforeDraw() {
    // Not getViewRect(), because the view may be drawn into a texture, away from its place in the scene.
    if (clips())
        clip_.open(beforeDraw_.transform.transformRect({{}, contentSize_}));
}

void ScrollArea::onAfterDraw() {
    // clips() must answer as it did in onBeforeDraw(), so clipping must not be switched between
    // the two commands; otherwise the scissor would stay on or be closed without having been
    // opened.
    if (clips())
        clip_.close();
}

}  // namespace engine
