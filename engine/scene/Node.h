#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/math/Mat4.h"
#include "engine/scene/OrvBatchProtocol.h"

namespace engine {

class Action;
class ActionManager;
class Component;
class GLProgramState;
class Renderer;
class Scheduler;
struct TimedTarget;

/// One place in the scene tree: a transform, children, and whatever a subclass draws.
///
/// A node is "running" from onEnter to onExit. Its timers and actions run only then; started earlier they
/// wait. Parents keep their children alive; a child only looks at its parent.
class Node : public RefCounted, public OrvBatchProtocol {
public:
    static constexpr int invalidTag = -1;

    static Node* create();

    Node();
    virtual bool init();

    // ---- Place and shape. Rotation is in degrees, clockwise; the anchor is a fraction of the content size.

    virtual void setPosition(Vec2 position);
    virtual void setPosition(float x, float y);
    Vec2 getPosition() const { return position_; }
    void setPositionX(float x) { setPosition(x, position_.y); }
    void setPositionY(float y) { setPosition(position_.x, y); }
    float getPositionX() const { return position_.x; }
    float getPositionY() const { return position_.y; }
    void setPositionZ(float z);
    float getPositionZ() const { return positionZ_; }

    virtual void setContentSize(const Size& size);
    virtual const Size& getContentSize() const { return contentSize_; }

    virtual void setAnchorPoint(Vec2 anchor);
    Vec2 getAnchorPoint() const { return anchor_; }
    virtual Vec2 getAnchorPointInPoints() const;
    /// When on, the position names the lower left corner whatever the anchor is; the anchor still is the
    /// centre of rotation and scaling.
    void setIgnoreAnchorPointForPosition(bool ignore);
    bool isIgnoreAnchorPointForPosition() const { return ignoreAnchor_; }

    virtual void setScale(float scale);
    virtual void setScale(float scaleX, float scaleY);
    virtual void setScaleX(float scaleX);
    virtual void setScaleY(float scaleY);
    void setScaleZ(float scaleZ);
    /// The x scale; meaningful while all axes agree.
    float getScale() const { return scale_.x; }
    float getScaleX() const { return scale_.x; }
    float getScaleY() const { return scale_.y; }
    float getScaleZ() const { return scale_.z; }

    virtual void setRotation(float degrees);
    float getRotation() const { return rotationX_; }
    /// Per axis, the x axis and the y axis of the node turn apart (a skew).
    virtual void setRotationSkewX(float degrees);
    virtual void setRotationSkewY(float degrees);
    float getRotationSkewX() const { return rotationX_; }
    float getRotationSkewY() const { return rotationY_; }
    /// Degrees about each axis. The z component is the plane rotation with the same sign.
    void setRotation3D(Vec3 degrees);
    Vec3 getRotation3D() const;

    virtual void setSkewX(float degrees);
    virtual void setSkewY(float degrees);
    float getSkewX() const { return skew_.x; }
    float getSkewY() const { return skew_.y; }

    // ---- Colour. Displayed values include the ancestors' where those cascade.

    virtual void setVisible(bool visible);
    bool isVisible() const { return visible_; }
    /// Whether this node and all its ancestors are visible.
    bool isVisibleInTree() const;

    virtual void setColor(Color3B color);
    Color3B getColor() const { return color_; }
    Color3B getDisplayedColor() const { return displayedColor_; }
    virtual void setOpacity(uint8_t opacity);
    uint8_t getOpacity() const { return opacity_; }
    uint8_t getDisplayedOpacity() const { return displayedOpacity_; }

    virtual void setCascadeColorEnabled(bool enabled);
    bool isCascadeColorEnabled() const { return cascadeColor_; }
    virtual void setCascadeOpacityEnabled(bool enabled);
    bool isCascadeOpacityEnabled() const { return cascadeOpacity_; }
    /// Recomputes what is displayed from the PARENT's displayed value, here and below.
    virtual void updateDisplayedColor(Color3B parentColor);
    virtual void updateDisplayedOpacity(uint8_t parentOpacity);
    /// Whether opacity scales the colour channels too (premultiplied pictures). Nodes without a picture
    /// ignore it.
    virtual void setOpacityModifyRGB(bool) {}
    virtual bool isOpacityModifyRGB() const { return false; }

    // ---- Names

    void setTag(int tag) { tag_ = tag; }
    int getTag() const { return tag_; }
    void setName(std::string_view name) { name_ = name; }
    const std::string& getName() const { return name_; }
    /// Any object that travels with the node; retained.
    void setUserObject(RefCounted* object) { userObject_ = object; }
    RefCounted* getUserObject() const { return userObject_.get(); }
    /// The object that follows the run-time texture merge for this node's scene; retained. The first one
    /// stays.
    void setBatchNode(RefCounted* batchNode);
    RefCounted* getBatchNode() const;

    // ---- Children: ascending local z, equal z in order of arrival.

    /// Keeps the child's own z order and tag.
    virtual void addChild(Node* child);
    virtual void addChild(Node* child, int localZOrder);
    virtual void addChild(Node* child, int localZOrder, int tag);
    virtual void addChild(Node* child, int localZOrder, std::string_view name);

    /// With clean-up the subtree's timers and actions are cancelled; without it they wait for re-entry.
    virtual void removeChild(Node* child, bool cleanup = true);
    void removeChildByTag(int tag, bool cleanup = true);
    virtual void removeAllChildren();
    virtual void removeAllChildrenWithCleanup(bool cleanup);
    virtual void removeFromParent();
    virtual void removeFromParentAndCleanup(bool cleanup);

    /// In stored order, which is sorted only after sortAllChildren() or a visit.
    const RefVector<Node>& getChildren() const { return children_; }
    size_t getChildrenCount() const { return children_.size(); }
    /// The first direct child that matches, or null.
    Node* getChildByTag(int tag) const;
    Node* getChildByName(std::string_view name) const;
    template <typename T>
    T getChildByName(std::string_view name) const {
        return dynamic_cast<T>(getChildByName(name));
    }

    Node* getParent() const { return parent_; }
    virtual void setParent(Node* parent) { parent_ = parent; }

    void setLocalZOrder(int z);
    int getLocalZOrder() const { return localZOrder_; }
    void reorderChild(Node* child, int localZOrder);
    virtual void sortAllChildren();
    /// Commands of higher global z draw later, wherever the node stands in the tree.
    void setGlobalZOrder(float z) { globalZOrder_ = z; }
    float getGlobalZOrder() const { return globalZOrder_; }
    /// Whether this node covers `other` where they meet.
    bool isDrawnAfter(const Node& other) const;

    // ---- Life in the scene

    /// Marks the node running, wakes timers, actions, listeners and components, then enters all children.
    virtual void onEnter();
    /// The opposite, in the same order. Parent link and a reference still exist.
    virtual void onExit();
    bool isRunning() const { return running_; }
    /// Running and not paused: whether its timers, actions and listeners go on.
    bool isAwake() const { return running_ && !paused_; }
    /// Cancels the timers and actions of this node and all below it.
    virtual void cleanup();

    /// Called once a frame while scheduled.
    virtual void update(float dt);
    void scheduleUpdate() { scheduleUpdateWithPriority(0); }
    void scheduleUpdateWithPriority(int priority);
    void unscheduleUpdate();

    /// Timers of this node, told apart by key. See Scheduler for the rules.
    void schedule(std::function<void(float)> callback, std::string_view key);
    void schedule(std::function<void(float)> callback, float interval, std::string_view key);
    void schedule(std::function<void(float)> callback, float interval, uint32_t repeat, float delay,
                  std::string_view key);
    void scheduleOnce(std::function<void(float)> callback, float delay, std::string_view key);
    void unschedule(std::string_view key);
    void unscheduleAllCallbacks();
    bool isScheduled(std::string_view key) const;

    /// Returns the action. The node does not run yet? Then the action waits for it.
    virtual Action* runAction(Action* action);
    void stopAllActions();
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    void stopAllActionsByTag(int tag);
    /// The running action with that tag, or null.
    Action* getActionByTag(int tag) const;
    size_t getNumberOfRunningActions() const;

    /// Holds back, or lets go on, the timers, actions and listeners of this node alone.
    virtual void pause();
    virtual void resume();

    /// False for null, for a component that has an owner, and for a name that is taken.
    bool addComponent(Component* component);
    Component* getComponent(std::string_view name) const;
    bool removeComponent(std::string_view name);
    bool removeComponent(Component* component);

    // ---- Transforms: right whenever asked, not as of the last visit.

    virtual const Mat4& getNodeToParentTransform() const;
    Mat4 getParentToNodeTransform() const;
    Mat4 getNodeToWorldTransform() const;
    Mat4 getWorldToNodeTransform() const;
    Vec2 convertToNodeSpace(Vec2 worldPoint) const;
    Vec2 convertToWorldSpace(Vec2 nodePoint) const;
    /// The same with the anchor point as origin.
    Vec2 convertToNodeSpaceAR(Vec2 worldPoint) const;
    Vec2 convertToWorldSpaceAR(Vec2 nodePoint) const;
    /// The content rectangle in the parent's space.
    virtual Rect getBoundingBox() const;

    // ---- Drawing

    /// Queues the draw commands of this node and its children: z below 0, itself, the rest. All of them get
    /// the caller's `flags`, which mean nothing to the engine.
    virtual void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags);
    /// Queues this node's own commands. `transform` lives until the visit of this node ends.
    virtual void draw(Renderer* renderer, const Mat4& transform, uint32_t flags);

    /// The shader that this node draws with, or null for the subclass's usual one.
    virtual void setGLProgramState(GLProgramState* state);
    GLProgramState* getGLProgramState() const { return programState_.get(); }

    // ---- Scene files

    /// An event that a scene file's timeline raises on this node.
    virtual void triggerLumoraTimelineEvent(int /*event*/) {}
    virtual bool getLumoraTimelineEvent() { return false; }

protected:
    ~Node() override;

    void markTransformDirty() { localDirty_ = axesDirty_ = true; }
    /// Recomputes the displayed colour and opacity from the parent's.
    void updateCascade();
    /// Visits the children for which the z order is negative (before the node) or not (after it).
    void visitChildren(Renderer* renderer, const Mat4& transform, uint32_t flags, bool negativeZ);

    RefVector<Node> children_;
    Size contentSize_;
    bool running_ = false;
    bool visible_ = true;

private:
    friend class ActionManager;
    friend class Scheduler;

    // What few nodes have.
    struct Extras {
        RefVector<Component> components;
        RefPtr<RefCounted> batchNode;
        // Degrees about the x and y axes; the plane rotation has members of its own.
        Vec2 rotationOutOfPlane;
    };

    Extras& extras();
    /// What the parent's displayed values give to this node's.
    Color3B inheritedColor() const;
    uint8_t inheritedOpacity() const;
    bool isBefore(const Node& sibling) const;
    /// Call onEnter() and onExit(), whatever their overrides do to the tree before the node's own step.
    void enter();
    /// `remover` is the parent that takes the node out, or null where it leaves together with its parent.
    /// False when onExit() found the node another place, where it has entered already.
    bool leave(const Node* remover);
    void insertChild(Node* child, int localZOrder);
    void updateLocalTransform() const;
    void updateAxes() const;

    // First what every frame reads and writes of a moving node, so that it costs few cache lines.
    mutable bool localDirty_ = true;
    // Set together with localDirty_ by all that does more than move the node.
    mutable bool axesDirty_ = true;
    bool ignoreAnchor_ = false;
    bool childrenUnsorted_ = false;
    Vec2 position_;
    float positionZ_ = 0;
    Vec2 anchor_;
    mutable Mat4 localTransform_ = Mat4::identity;
    int localZOrder_ = 0;
    float globalZOrder_ = 0;
    RefPtr<GLProgramState> programState_;

    Vec3 scale_{1, 1, 1};
    float rotationX_ = 0;
    float rotationY_ = 0;
    Vec2 skew_;

    Node* parent_ = nullptr;
    RefPtr<RefCounted> userObject_;
    std::unique_ptr<Extras> extras_;
    std::string name_;

    // The scheduler's record of this node, or null without timers.
    TimedTarget* timed_ = nullptr;
    // The action manager's newest entry of this node, or -1.
    int32_t actionSlot_ = -1;

    int tag_ = invalidTag;
    // Tells children of equal z apart.
    uint32_t arrival_ = 0;
    Color3B color_;
    uint8_t opacity_ = 255;
    Color3B displayedColor_;
    uint8_t displayedOpacity_ = 255;
    bool cascadeColor_ = false;
    bool cascadeOpacity_ = false;
    bool paused_ = false;
    // While onExit() runs, which may remove the node itself.
    bool leaving_ = false;
};

}  // namespace engine
