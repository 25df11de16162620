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

/// An element of the scene tree. It has a transform and children, and subclasses add something to draw.
///
/// A node is "running" from onEnter() to onExit(). Its timers and actions advance only while it is
/// running; any that are started earlier wait until then. A parent retains its children, but a child does
/// not retain its parent.
class Node : public RefCounted, public OrvBatchProtocol {
public:
    static constexpr int invalidTag = -1;

    static Node* create();
    /// Returns the number of nodes that exist, in a scene or not.
    static int getLiveCount();

    Node();
    virtual bool init();

    // ---- Geometry. Rotation is in degrees, clockwise; the anchor is a fraction of the content size.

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
    /// Sets whether the position refers to the lower left corner instead of the anchor point. The anchor
    /// point remains the centre of rotation and scaling.
    void setIgnoreAnchorPointForPosition(bool ignore);
    bool isIgnoreAnchorPointForPosition() const { return ignoreAnchor_; }

    virtual void setScale(float scale);
    virtual void setScale(float scaleX, float scaleY);
    virtual void setScaleX(float scaleX);
    virtual void setScaleY(float scaleY);
    /// Returns the x scale, which stands for the whole node only if it is scaled uniformly.
    float getScale() const { return scale_.x; }
    float getScaleX() const { return scale_.x; }
    float getScaleY() const { return scale_.y; }
    float getScaleZ() const { return scale_.z; }

    virtual void setRotation(float degrees);
    float getRotation() const { return rotationX_; }
    /// Rotate the node's two axes independently, which skews it. The X angle turns the y axis, and the Y
    /// angle turns the x axis.
    virtual void setRotationSkewX(float degrees);
    virtual void setRotationSkewY(float degrees);
    float getRotationSkewX() const { return rotationX_; }
    float getRotationSkewY() const { return rotationY_; }
    /// Sets the rotation in degrees about each axis. The z component is the angle of setRotation(), with
    /// the same sign.
    void setRotation3D(Vec3 degrees);
    Vec3 getRotation3D() const;

    virtual void setSkewX(float degrees);
    virtual void setSkewY(float degrees);
    float getSkewX() const { return skew_.x; }
    float getSkewY() const { return skew_.y; }

    // ---- Colour. The displayed values are multiplied by those of ancestors that have cascading enabled.

    virtual void setVisible(bool visible);
    bool isVisible() const { return visible_; }
    /// Returns true if this node and all its ancestors are visible.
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
    /// Recomputes this node's displayed value from its parent's displayed value, and passes the result on to
    /// the children if cascading is enabled.
    virtual void updateDisplayedColor(Color3B parentColor);
    virtual void updateDisplayedOpacity(uint8_t parentOpacity);
    /// Sets whether opacity also scales the colour channels, as textures with premultiplied alpha require.
    /// Nodes without a texture ignore it.
    virtual void setOpacityModifyRGB(bool) {}
    virtual bool isOpacityModifyRGB() const { return false; }

    // ---- Names

    void setTag(int tag) { tag_ = tag; }
    int getTag() const { return tag_; }
    void setName(std::string_view name) { name_ = name; }
    const std::string& getName() const { return name_; }
    /// Attaches an arbitrary object to the node and retains it.
    void setUserObject(RefCounted* object) { userObject_ = object; }
    RefCounted* getUserObject() const { return userObject_.get(); }
    /// Attaches and retains the object that tracks the run-time texture merge for this node's scene. Does
    /// nothing if one is already set.
    void setBatchNode(RefCounted* batchNode);
    RefCounted* getBatchNode() const;

    // ---- Children. They are ordered by ascending local z, and by order of insertion where z is equal.

    /// Adds and retains `child`, keeping its current z order and tag. All overloads log and refuse a child
    /// that is null, already has a parent, or would form a cycle.
    virtual void addChild(Node* child);
    virtual void addChild(Node* child, int localZOrder);
    virtual void addChild(Node* child, int localZOrder, int tag);
    virtual void addChild(Node* child, int localZOrder, std::string_view name);

    /// Removes and releases `child`. If `cleanup` is true, the timers and actions of its subtree are
    /// cancelled; otherwise they resume when it enters the scene again.
    virtual void removeChild(Node* child, bool cleanup = true);
    void removeChildByTag(int tag, bool cleanup = true);
    virtual void removeAllChildren();
    virtual void removeAllChildrenWithCleanup(bool cleanup);
    virtual void removeFromParent();
    virtual void removeFromParentAndCleanup(bool cleanup);

    /// Returns the children in stored order, which is sorted by z only after sortAllChildren() or a visit.
    const RefVector<Node>& getChildren() const { return children_; }
    size_t getChildrenCount() const { return children_.size(); }
    /// Makes room for `count` children in all, so that adding them does not allocate memory again and again.
    void reserveChildren(int count) { children_.reserve(static_cast<size_t>(count)); }
    /// Returns the first direct child that matches, or null.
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
    /// Sets the global z order. Nodes with a higher value are drawn later, regardless of their
    /// position in the tree.
    void setGlobalZOrder(float z) { globalZOrder_ = z; }
    float getGlobalZOrder() const { return globalZOrder_; }
    /// Returns true if this node is drawn after `other`, and so covers it where they overlap.
    bool isDrawnAfter(const Node& other) const;

    // ---- Life cycle

    /// Marks the node as running, resumes its timers, actions and listeners, notifies its components, and
    /// then calls onEnter() on its children.
    virtual void onEnter();
    /// Undoes the steps of onEnter(), in the same order. During the call the node still has its parent and is
    /// still retained.
    virtual void onExit();
    bool isRunning() const { return running_; }
    /// Returns true if the node is running and not paused, so that its timers, actions and
    /// listeners are active.
    bool isAwake() const { return running_ && !paused_; }
    /// Cancels the timers and actions of this node and all its descendants.
    virtual void cleanup();

    /// Called once per frame after scheduleUpdate().
    virtual void update(float dt);
    void scheduleUpdate() { scheduleUpdateWithPriority(0); }
    void scheduleUpdateWithPriority(int priority);
    void unscheduleUpdate();

    /// Start a timer. One that is pending under `key` restarts, but keeps its old callback; see Scheduler.
    void schedule(std::function<void(float)> callback, std::string_view key);
    void schedule(std::function<void(float)> callback, float interval, std::string_view key);
    void schedule(std::function<void(float)> callback, float interval, uint32_t repeat, float delay,
                  std::string_view key);
    void scheduleOnce(std::function<void(float)> callback, float delay, std::string_view key);
    void unschedule(std::string_view key);
    void unscheduleAllCallbacks();
    bool isScheduled(std::string_view key) const;

    /// Starts `action`, retains it until it finishes or is stopped, and returns it. If the node is paused or
    /// not running yet, the action waits for it.
    virtual Action* runAction(Action* action);
    void stopAllActions();
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    void stopAllActionsByTag(int tag);
    /// Returns the oldest running action with that tag, or null.
    Action* getActionByTag(int tag) const;
    size_t getNumberOfRunningActions() const;

    /// Pause or resume the timers, actions and listeners of this node, but not those of its children. Pausing
    /// cancels the touches that the node has claimed.
    virtual void pause();
    virtual void resume();

    /// Attaches and retains `component`. Returns false if it is null, already has an owner, or has the same
    /// non-empty name as another component of this node.
    bool addComponent(Component* component);
    Component* getComponent(std::string_view name) const;
    bool removeComponent(std::string_view name);
    bool removeComponent(Component* component);

    // ---- Transforms. They are computed on demand, so they are up to date even between visits.

    /// An override may bring the node up to date first, but must return this class's result.
    virtual const Mat4& getNodeToParentTransform() const;
    Mat4 getParentToNodeTransform() const;
    Mat4 getNodeToWorldTransform() const;
    Mat4 getWorldToNodeTransform() const;
    Vec2 convertToNodeSpace(Vec2 worldPoint) const;
    Vec2 convertToWorldSpace(Vec2 nodePoint) const;
    /// Convert like the two above, but with the anchor point as the origin of node space.
    Vec2 convertToNodeSpaceAR(Vec2 worldPoint) const;
    Vec2 convertToWorldSpaceAR(Vec2 nodePoint) const;
    /// Returns the bounding box of the content rectangle in the parent's space.
    virtual Rect getBoundingBox() const;

    // ---- Drawing

    /// Queues the draw commands of this subtree: first the children with negative z, then this node, then the
    /// other children. `flags` is passed on unchanged; the engine does not interpret it.
    virtual void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags);
    /// Queues this node's own draw commands. `transform` is valid until this node's visit() returns.
    virtual void draw(Renderer* renderer, const Mat4& transform, uint32_t flags);

    /// Sets and retains the shader state that this node draws with. Null selects the subclass's
    /// default shader.
    virtual void setGLProgramState(GLProgramState* state);
    GLProgramState* getGLProgramState() const { return programState_.get(); }

    // ---- Scene files

    /// Called when a scene file's timeline triggers an event on this node.
    virtual void triggerLumoraTimelineEvent(int /*event*/) {}
    virtual bool getLumoraTimelineEvent() { return false; }

protected:
    ~Node() override;

    void markTransformDirty() { localDirty_ = axesDirty_ = true; }
    /// Recomputes the displayed colour and opacity from the parent's.
    void updateCascade();
    /// Visits the children with negative z if `negativeZ` is true, and the other children if it is false.
    void visitChildren(Renderer* renderer, const Mat4& transform, uint32_t flags, bool negativeZ);

    RefVector<Node> children_;
    Size contentSize_;
    bool running_ = false;
    bool visible_ = true;

private:
    friend class ActionManager;
    friend class Scheduler;

    // Rarely used data, allocated on demand.
    struct Extras {
        RefVector<Component> components;
        RefPtr<RefCounted> batchNode;
        // Degrees about the x and y axes. The 2-D rotation is in rotationX_ and rotationY_.
        Vec2 rotationOutOfPlane;
    };

    Extras& extras();
    /// Return the parent's displayed value if it cascades, and otherwise white or fully opaque.
    Color3B inheritedColor() const;
    uint8_t inheritedOpacity() const;
    bool isBefore(const Node& sibling) const;
    /// Calls onEnter(), and keeps the running state consistent if an override changes the tree before it
    /// calls the base class. leave() does the same for onExit().
    void enter();
    /// Calls onExit(). `remover` is the parent that is removing the node, or null if the node leaves together
    /// with its parent. Returns false if onExit() moved the node to another running parent, in which case it
    /// has already entered the scene again.
    bool leave(const Node* remover);
    void insertChild(Node* child, int localZOrder);
    void updateLocalTransform() const;
    void updateAxes() const;

    // The fields that a moving node uses on every frame come first, so that they occupy few cache lines.
    mutable bool localDirty_ = true;
    // Set together with localDirty_ by every change other than a move in x and y.
    mutable bool axesDirty_ = true;
    // True if the node is only moved in its parent, as most are.
    mutable bool keepsAxes_ = true;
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

    // The scheduler's record for this node, or null if nothing is scheduled.
    TimedTarget* timed_ = nullptr;
    // The index of this node's newest entry in the action manager, or -1.
    int32_t actionSlot_ = -1;

    int tag_ = invalidTag;
    // Orders siblings of equal z by when they were added or reordered.
    uint32_t arrival_ = 0;
    Color3B color_;
    uint8_t opacity_ = 255;
    Color3B displayedColor_;
    uint8_t displayedOpacity_ = 255;
    bool cascadeColor_ = false;
    bool cascadeOpacity_ = false;
    bool paused_ = false;
    // True while onExit() runs, since it may remove the node itself.
    bool leaving_ = false;
};

}  // namespace engine
