#pragma once

#include "engine/actions/ActionTween.h"
#include "engine/events/Touch.h"
#include "engine/render/RenderCommand.h"
#include "engine/scene/Layer.h"
#include "engine/ui/ScissorClip.h"

namespace engine {

/// A rectangle of fixed size that shows part of a larger node, the container. One finger drags it, two zoom
/// it within the zoom limits; how the content follows and comes to rest is the subclass's matter.
///
/// Children go to the container, and the content size is the container's. The offset is the container's
/// position in the view.
class ScrollArea : public Layer, public ActionTweenDelegate {
public:
    enum class Direction { Horizontal, Vertical, Both };

    /// A view of 200 x 200 with an empty container.
    bool init() override;
    virtual bool initWithViewSize(const Size& viewSize, Node* container = nullptr);

    void setViewSize(const Size& size);
    const Size& getViewSize() const { return contentSize_; }
    void setContentSize(const Size& size) override;
    const Size& getContentSize() const override;
    Vec2 getAnchorPointInPoints() const override;

    /// Null is ignored. All children of the old container go.
    void setContainer(Node* container);
    Node* getContainer() const { return container_.get(); }

    virtual void setDirection(Direction direction) { direction_ = direction; }
    Direction getDirection() const { return direction_; }
    /// Whether content may leave its bounds for a while.
    void setBounceable(bool bounceable) { bounceable_ = bounceable; }
    bool isBounceable() const { return bounceable_; }
    void setClippingToBounds(bool clipping) { clipping_ = clipping; }
    bool isClippingToBounds() const { return clipping_; }

    void setTouchEnabled(bool enabled) override;
    /// A finger drags the content.
    bool isDragging() const { return dragging_; }
    /// The drag has gone far enough to be no tap.
    bool isTouchMoved() const { return touchMoved_; }

    Vec2 getContentOffset() const { return container_->getPosition(); }
    /// Without bouncing the offset stays within its bounds, unless it is animated.
    void setContentOffset(Vec2 offset, bool animated = false);
    void setContentOffsetInDuration(Vec2 offset, float seconds);
    /// Leaves the content where the animation brought it.
    void stopAnimatedContentOffset();
    bool isOffsetAnimated() const;
    /// The bounds of the offset. With content smaller than the view the minimum is the greater one.
    Vec2 minContainerOffset() const;
    Vec2 maxContainerOffset() const;
    /// Moves the content back within its bounds.
    void relocateContainer(bool animated);

    /// Both 1 at first, which rules zooming out.
    void setZoomLimits(float minimum, float maximum);
    float getZoomScale() const { return container_->getScale(); }
    void setZoomScale(float scale);
    void setZoomScale(float scale, bool animated);
    void setZoomScaleInDuration(float scale, float seconds);
    void updateTweenAction(float value, const std::string& key) override;

    /// Whether a node of the container lies at least partly in the visible rectangle.
    bool isNodeVisible(const Node* node) const;
    /// The visible rectangle in world points.
    Rect getViewRect() const;
    bool hasVisibleParents() const;

    using Node::pause;
    using Node::resume;
    /// Hold back, or let go on, the container and its children.
    void pause(RefCounted* sender);
    void resume(RefCounted* sender);

    using Node::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, std::string_view name) override;
    void removeChild(Node* child, bool cleanup = true) override;
    /// Empties the container and takes it out as well; it comes back with the next child.
    void removeAllChildrenWithCleanup(bool cleanup) override;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) override;
    /// Queue the start and the end of the clipping.
    void beforeDraw(Renderer* renderer);
    void afterDraw(Renderer* renderer);

protected:
    ~ScrollArea() override;

    // For subclasses.

    virtual void didScroll() {}
    virtual void didZoom() {}
    /// May change an offset that is about to be set, or refuse it.
    virtual bool acceptOffset(Vec2* /*offset*/, bool /*animated*/) const { return true; }
    /// The only finger on the view; then each of its movements beyond the threshold of a tap; then the end of
    /// every finger, if the view is visible.
    virtual void onPress(Touch* /*touch*/) {}
    virtual void onDrag(Touch* /*touch*/) {}
    virtual void onRelease(Touch* /*touch*/) {}

    size_t getTouchCount() const { return touches_.size(); }
    /// The finger's latest movement in the view's own space.
    Vec2 getTouchDelta(const Touch* touch) const;
    /// Without the part across the scrolling direction.
    Vec2 flattenVectorByDirection(Vec2 vector) const;

private:
    bool isBeyondTap(Vec2 movement) const;
    float getFingerDistance() const;
    void releaseTouch(Touch* touch);
    void forgetTouches();
    void stoppedAnimatedScroll();
    void onBeforeDraw();
    void onAfterDraw();
    bool clips() const;

    RefPtr<Node> container_;
    RefPtr<Action> offsetAction_;
    RefVector<Touch> touches_;
    // The latest place of the finger, or the middle of two, in the view's space.
    Vec2 touchPoint_;
    // Between two fingers at the start of a pinch, in the container's space; 0 without one.
    float touchLength_ = 0;
    float minScale_ = 1;
    float maxScale_ = 1;
    ScissorClip clip_;
    CustomCommand beforeDraw_;
    CustomCommand afterDraw_;
    Direction direction_ = Direction::Both;
    bool bounceable_ = true;
    bool clipping_ = true;
    bool dragging_ = false;
    bool touchMoved_ = false;
};

}  // namespace engine
