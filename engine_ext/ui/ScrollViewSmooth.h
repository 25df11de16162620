#pragma once

#include <functional>
#include <vector>

#include "engine/ui/ScrollArea.h"

class ScrollViewSmooth;

class ScrollViewDelegateSmooth {
public:
    virtual ~ScrollViewDelegateSmooth() = default;
    virtual void scrollViewDidScroll(ScrollViewSmooth* view) = 0;
    virtual void scrollViewDidZoom(ScrollViewSmooth* view) = 0;
};

/// A scroll view that follows the finger exactly and keeps scrolling after a release; the faster the release,
/// the longer it scrolls. Content that is out of bounds bounces back over one second.
class ScrollViewSmooth : public engine::ScrollArea {
public:
    using Vec2 = engine::Vec2;
    using Size = engine::Size;

    static ScrollViewSmooth* create();
    /// Creates a scroll view. If `container` is null, the view creates its own.
    static ScrollViewSmooth* create(const Size& viewSize, engine::Node* container = nullptr);

    /// Sets the delegate, which is not retained.
    void setDelegate(ScrollViewDelegateSmooth* delegate) { delegate_ = delegate; }
    ScrollViewDelegateSmooth* getDelegate() const { return delegate_; }

    /// Enabling touches always turns on touch swallowing too, overriding any earlier setSwallowsTouches().
    void setTouchEnabled(bool enabled) override;

    void onEnter() override;
    void update(float dt) override;

    // ---- Touch handling

    virtual void handlePressLogic(engine::Touch* touch);
    virtual void handleMoveLogic(engine::Touch* touch);
    virtual void handleReleaseLogic(engine::Touch* touch);
    /// Records a touch movement and its timing. Only the most recent movements are kept, and none from before
    /// the finger rested.
    void gatherTouchMove(Vec2 delta);
    /// Returns the velocity of the recorded movements, in points per second.
    Vec2 calculateTouchMoveVelocity() const;

    // ---- Motion

    /// Scrolls by `delta`. With bouncing enabled, the movement is halved along any axis on which the content
    /// is out of bounds; otherwise it is clamped to the bounds.
    virtual void scrollChildren(Vec2 delta);
    virtual void moveInnerContainer(Vec2 delta, bool canStartBounceBack);
    void startInertiaScroll(Vec2 velocity);
    /// Starts scrolling the content back into its bounds. Returns false and does nothing if it is already
    /// within them or bouncing is disabled.
    bool startBounceBackIfNeeded();
    virtual void startAttenuatingAutoScroll(Vec2 delta, Vec2 initialVelocity);
    float calculateAutoScrollTimeByInitialSpeed(float speed) const;
    void startAutoScroll(Vec2 delta, float seconds, bool attenuated);
    bool isAutoScrolling() const { return autoScroll_.running; }
    /// Returns false at the end of an auto scroll, whose last second or two look like rest, and where
    /// something holds the content back.
    bool isGliding() const override { return autoScroll_.running && autoScroll_.visible; }
    /// Ends the inertia or the bounce-back and leaves the content where it is.
    void stopAutoScroll() { autoScroll_.running = false; }
    /// Returns whether the auto scroll must slow down because the content has left its bounds. Also updates
    /// the braking state.
    bool isNecessaryAutoScrollBrake();
    void processAutoScrolling(float dt);
    /// Returns the offset that would bring the content back within its bounds after moving by `addition`, or
    /// zero if it would still be within them.
    virtual Vec2 getHowMuchOutOfBoundary(Vec2 addition);
    using ScrollArea::flattenVectorByDirection;
    static bool fltEqualZero(Vec2 vector);

    // ---- Paging along one axis. The view never calls these; its owner does, from its own touch handlers.

    void setPaging(bool paging, const Size& spacing = {});
    /// Sets the callback that receives the new page index when a release changes the page.
    void setPageChangedCallback(std::function<void(float page)> callback);
    void __pageTouchBegan();
    /// Scrolls to the page that the drag selected. Returns false if paging is not active.
    bool __pageTouchEnd();
    void __pageTouchCancel();
    void __pageClearTouch();

protected:
    ~ScrollViewSmooth() override;

    void didScroll() override;
    void didZoom() override;
    void stopInertia() override { stopAutoScroll(); }
    void onPress(engine::Touch* touch) override { handlePressLogic(touch); }
    void onDrag(engine::Touch* touch) override { handleMoveLogic(touch); }
    void onRelease(engine::Touch* touch) override { handleReleaseLogic(touch); }

private:
    struct Movement {
        Vec2 delta;
        float seconds;
    };
    struct AutoScroll {
        bool running = false;
        // The content has visibly moved in the last frame.
        bool visible = true;
        // The content was out of bounds at the last check.
        bool outOfBounds = false;
        bool braking = false;
        Vec2 brakingStart;
        Vec2 start;
        Vec2 delta;
        float totalTime = 0;
        float time = 0;
    };
    struct Paging {
        bool enabled = false;
        Size spacing;
        int64_t startClock = 0;
        int startPosition = 0;
        int target = 4095;
        int current = 0;
        std::function<void(float)> changed;
    };

    /// Returns the offset that would bring the content to its resting position after moving by `addition`,
    /// restricted to the scrollable axes.
    Vec2 getOverscroll(Vec2 addition);
    bool hasPages() const { return page_.enabled && getDirection() != Direction::Both; }
    /// Returns the component of a vector or size along the paging axis.
    float along(float x, float y) const { return getDirection() == Direction::Horizontal ? x : y; }

    ScrollViewDelegateSmooth* delegate_ = nullptr;
    // In milliseconds.
    int64_t previousMoveTime_ = 0;
    std::vector<Movement> movements_;
    AutoScroll autoScroll_;
    Paging page_;
};
