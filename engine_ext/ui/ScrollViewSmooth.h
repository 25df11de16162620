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

/// A scroll view that follows the finger exactly, glides on after a release for as long as the release was
/// fast, and springs back over one second when its content has left the bounds.
class ScrollViewSmooth : public engine::ScrollArea {
public:
    using Vec2 = engine::Vec2;
    using Size = engine::Size;

    static ScrollViewSmooth* create();
    /// With a null container it makes one.
    static ScrollViewSmooth* create(const Size& viewSize, engine::Node* container = nullptr);

    /// Not retained.
    void setDelegate(ScrollViewDelegateSmooth* delegate) { delegate_ = delegate; }
    ScrollViewDelegateSmooth* getDelegate() const { return delegate_; }

    /// Enabling always turns swallowing on, whatever setSwallowsTouches() was given before.
    void setTouchEnabled(bool enabled) override;

    void onEnter() override;
    void update(float dt) override;

    // ---- Steps of a touch

    virtual void handlePressLogic(engine::Touch* touch);
    virtual void handleMoveLogic(engine::Touch* touch);
    virtual void handleReleaseLogic(engine::Touch* touch);
    /// Remembers the latest movements and when they came.
    void gatherTouchMove(Vec2 delta);
    /// Points a second.
    Vec2 calculateTouchMoveVelocity() const;

    // ---- Motion

    /// By half a movement along an axis where the content is out of bounds.
    virtual void scrollChildren(Vec2 delta);
    virtual void moveInnerContainer(Vec2 delta, bool canStartBounceBack);
    void startInertiaScroll(Vec2 velocity);
    /// False when the content lies within its bounds, or may not bounce.
    bool startBounceBackIfNeeded();
    virtual void startAttenuatingAutoScroll(Vec2 delta, Vec2 initialVelocity);
    float calculateAutoScrollTimeByInitialSpeed(float speed) const;
    void startAutoScroll(Vec2 delta, float seconds, bool attenuated);
    bool isAutoScrolling() const { return autoScroll_.running; }
    /// Whether the auto scroll goes on slowly, because it has left the bounds.
    bool isNecessaryAutoScrollBrake();
    void processAutoScrolling(float dt);
    /// What would bring the content back to its bounds after a movement by `addition`; 0 within them.
    virtual Vec2 getHowMuchOutOfBoundary(Vec2 addition);
    using ScrollArea::flattenVectorByDirection;
    static bool fltEqualZero(Vec2 vector);

    // ---- Pages, along one axis. The owner calls these from its touch handling; the view itself does not.

    void setPaging(bool paging, const Size& spacing = {});
    /// Called with the page that a release leads to, when that is another one.
    void setPageChangedCallback(std::function<void(float page)> callback);
    int getCurrentPage() const { return page_.current; }
    void __pageTouchBegan();
    /// Scrolls to the page that the drag was meant for. False when there are no pages.
    bool __pageTouchEnd();
    void __pageTouchCancel();
    void __pageClearTouch();

protected:
    ~ScrollViewSmooth() override;

    void didScroll() override;
    void didZoom() override;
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
        // The content has been seen out of its bounds.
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

    /// What would bring the content to rest after a movement by `addition`, along the axes that it can move.
    Vec2 getOverscroll(Vec2 addition);
    bool hasPages() const { return page_.enabled && getDirection() != Direction::Both; }
    /// The part of a vector or size along the paging axis.
    float along(float x, float y) const { return getDirection() == Direction::Horizontal ? x : y; }

    ScrollViewDelegateSmooth* delegate_ = nullptr;
    // Milliseconds.
    int64_t previousMoveTime_ = 0;
    std::vector<Movement> movements_;
    AutoScroll autoScroll_;
    Paging page_;
};
