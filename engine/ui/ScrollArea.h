#pragma once

#include "engine/actions/ActionTween.h"
#include "engine/events/Touch.h"
#include "engine/render/RenderCommand.h"
#include "engine/scene/Layer.h"
#include "engine/ui/ScissorClip.h"

namespace engine {

/// A fixed-size view that shows part of a larger node, the container. One finger drags the content, and
/// two fingers zoom it within the zoom limits. Subclasses decide how the content follows a drag and
/// comes to rest.
///
/// Children are added to the container, and the content size is the container's size. The offset is the
/// container's position in the view.
class ScrollArea : public Layer, public ActionTweenDelegate {
public:
    enum class Direction { Horizontal, Vertical, Both };

    /// Initializes a 200 x 200 view with an empty container.
    bool init() override;
    virtual bool initWithViewSize(const Size& viewSize, Node* container = nullptr);

    void setViewSize(const Size& size);
    const Size& getViewSize() const { return contentSize_; }
    void setContentSize(const Size& size) override;
    const Size& getContentSize() const override;
    Vec2 getAnchorPointInPoints() const override;

    /// Replaces the container and removes all children of the old one. Does nothing if `container` is null.
    void setContainer(Node* container);
    Node* getContainer() const { return container_.get(); }

    virtual void setDirection(Direction direction) { direction_ = direction; }
    Direction getDirection() const { return direction_; }
    /// Sets whether the content may temporarily move beyond its bounds.
    void setBounceable(bool bounceable) { bounceable_ = bounceable; }
    bool isBounceable() const { return bounceable_; }
    void setClippingToBounds(bool clipping) { clipping_ = clipping; }
    bool isClippingToBounds() const { return clipping_; }
    /// Returns true if the touch is on the node's content rectangle, not where a scroll area around the node
    /// cuts it off, and not while such an area glides: the touch then only stops it.
    static bool isTouchOn(const Node& node, const Touch* touch);

    void setTouchEnabled(bool enabled) override;
    /// Returns true while a single finger is down to drag the content.
    bool isDragging() const { return dragging_; }
    /// Returns true once the touch has moved too far to count as a tap.
    bool isTouchMoved() const { return touchMoved_; }
    /// Returns true while the content visibly moves on after a release.
    virtual bool isGliding() const { return false; }
    /// Returns true if the finger that drags the content has stopped its glide by touching it, which is no
    /// tap. The answer holds until the next finger comes.
    bool hasCaughtGlide() const { return caughtGlide_; }

    Vec2 getContentOffset() const { return container_->getPosition(); }
    /// Moves the content. If bouncing is off and the move is not animated, the offset is clamped
    /// to its bounds.
    void setContentOffset(Vec2 offset, bool animated = false);
    /// Scrolls to `offset`, ending any inertia.
    void setContentOffsetInDuration(Vec2 offset, float seconds);
    /// Stops the scroll animation and leaves the content at its current offset.
    void stopAnimatedContentOffset();
    bool isOffsetAnimated() const;
    /// Ends the scroll animation and the inertia, and leaves the content at its current offset.
    void stopScrolling();
    /// Returns the lower bound of the offset. It exceeds maxContainerOffset() if the content is smaller
    /// than the view.
    Vec2 minContainerOffset() const;
    Vec2 maxContainerOffset() const;
    /// Returns the current offset, moved back within its bounds along the axes that scroll.
    Vec2 getRestingOffset() const;
    /// Moves the content to its resting offset.
    void relocateContainer(bool animated);

    /// Sets the range of the zoom scale. Both limits are 1 by default, which disables zooming.
    void setZoomLimits(float minimum, float maximum);
    float getZoomScale() const { return container_->getScale(); }
    void setZoomScale(float scale);
    void setZoomScale(float scale, bool animated);
    void setZoomScaleInDuration(float scale, float seconds);
    void updateTweenAction(float value, const std::string& key) override;

    /// Returns true if a child of the container is at least partly inside the visible rectangle.
    bool isNodeVisible(const Node* node) const;
    /// Returns the visible rectangle in world points.
    Rect getViewRect() const;
    bool hasVisibleParents() const;

    using Node::pause;
    using Node::resume;
    /// Pauses the container and its direct children; resume() resumes them.
    void pause(RefCounted* sender);
    void resume(RefCounted* sender);

    using Node::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, std::string_view name) override;
    void removeChild(Node* child, bool cleanup = true) override;
    /// Removes the container's children and detaches the container, which is reattached when a
    /// child is added.
    void removeAllChildrenWithCleanup(bool cleanup) override;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) override;
    /// Queues the command that starts clipping to the view, drawn with `transform`. afterDraw() queues the
    /// one that ends it.
    void beforeDraw(Renderer* renderer, const Mat4& transform);
    void afterDraw(Renderer* renderer);

protected:
    ~ScrollArea() override;

    // For subclasses.

    virtual void didScroll() {}
    virtual void didZoom() {}
    /// Ends the movement that follows a release.
    virtual void stopInertia() {}
    /// Called before an offset is set. An override may adjust the offset, or return false to reject it.
    virtual bool acceptOffset(Vec2* /*offset*/, bool /*animated*/) const { return true; }
    /// Called when the first finger touches the view.
    virtual void onPress(Touch* /*touch*/) {}
    /// Called for each move of a single finger, once it has moved too far for a tap.
    virtual void onDrag(Touch* /*touch*/) {}
    /// Called whenever a touch ends or is cancelled, if the view is visible.
    virtual void onRelease(Touch* /*touch*/) {}

    size_t getTouchCount() const { return touches_.size(); }
    /// Returns the touch's latest movement in the view's space.
    Vec2 getTouchDelta(const Touch* touch) const;
    /// Returns `vector` without the component that is perpendicular to the scrolling direction.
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
    /// Returns false if a scroll area around `node` clips what the node draws at this world point, or glides.
    static bool isReachable(const Node& node, Vec2 worldPoint);

    RefPtr<Node> container_;
    RefPtr<Action> offsetAction_;
    RefVector<Touch> touches_;
    // The latest touch position, or the midpoint of two touches, in the view's space.
    Vec2 touchPoint_;
    // The distance between the two fingers when a pinch began, in the container's space; 0 if there
    // is no pinch.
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
    bool caughtGlide_ = false;
};

}  // namespace engine
