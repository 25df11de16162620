/*
 * Turns drags into scrolling with inertia, bounce-back and optional paging. A press stops the
 * current auto scroll, drags move the content and are recorded, and a release either starts a
 * bounce-back or throws the content at the recorded velocity. Both motions share one auto scroll
 * state, which update() advances until its end. Paging is separate: __pageTouchBegan() notes the
 * offset and the clock, and __pageTouchEnd() compares against them.
 */
#include "engine_ext/ui/ScrollViewSmooth.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <utility>

#include "engine/actions/Tween.h"
#include "engine/schedule/Clock.h"

using engine::Size;
using engine::Touch;
using engine::Vec2;

namespace {

constexpr size_t maxMovements = 5;
// The distance of a throw as a share of its velocity: 1000 points per second carry the content 700
// points.
constexpr float inertia = 0.7f;
constexpr float bounceBackSeconds = 1;
// While braking, time runs 20 times as fast and the movement shrinks to a twentieth.
constexpr float brakingFactor = 0.05f;
constexpr float almostZero = 0.0001f;
// A finger without a movement for longer than this rests, so that its release throws nothing.
constexpr int64_t restMilliseconds = 100;
// Content that moves more slowly seems to rest, in points per second.
constexpr float slowest = 30;

// A drag turns the page if it covers this fraction of a page, or reaches this speed in points per microsecond
// of processor time.
constexpr float pageDistance = 0.1f;
constexpr float pageSpeed = 0.2f;
constexpr float pageSeconds = 0.2f;

int64_t nowMilliseconds() {
    return engine::Clock::current().steadyMicroseconds() / 1000;
}

}  // namespace

ScrollViewSmooth* ScrollViewSmooth::create() {
    return engine::create<ScrollViewSmooth>();
}

ScrollViewSmooth* ScrollViewSmooth::create(const Size& viewSize, engine::Node* container) {
    return engine::createWith<ScrollViewSmooth>(&ScrollViewSmooth::initWithViewSize, viewSize, container);
}

ScrollViewSmooth::~ScrollViewSmooth() = default;

void ScrollViewSmooth::didScroll() {
    if (delegate_)
        delegate_->scrollViewDidScroll(this);
}

void ScrollViewSmooth::didZoom() {
    if (delegate_)
        delegate_->scrollViewDidZoom(this);
}

void ScrollViewSmooth::setTouchEnabled(bool enabled) {
    ScrollArea::setTouchEnabled(enabled);
    // Disabling touches leaves the swallowing as it was.
    if (enabled)
        setSwallowsTouches(true);
}

void ScrollViewSmooth::onEnter() {
    ScrollArea::onEnter();
    // Auto scrolls advance only in update().
    scheduleUpdate();
}

void ScrollViewSmooth::update(float dt) {
    if (autoScroll_.running)
        processAutoScrolling(dt);
}

// ---- Touch handling

void ScrollViewSmooth::handlePressLogic(Touch* /*touch*/) {
    stopAutoScroll();
    // The first movement is timed from the press.
    previousMoveTime_ = nowMilliseconds();
    movements_.clear();
}

void ScrollViewSmooth::handleMoveLogic(Touch* touch) {
    const Vec2 delta = getTouchDelta(touch);
    scrollChildren(delta);
    gatherTouchMove(delta);
}

void ScrollViewSmooth::handleReleaseLogic(Touch* touch) {
    // The release counts as a movement too. If the finger rested before it, this discards the
    // older movements, and a release without a movement then gives no velocity.
    gatherTouchMove(getTouchDelta(touch));
    // Content that is out of bounds returns instead of being thrown.
    if (startBounceBackIfNeeded())
        return;
    const Vec2 velocity = calculateTouchMoveVelocity();
    if (velocity != Vec2())
        startInertiaScroll(velocity);
}

void ScrollViewSmooth::gatherTouchMove(Vec2 delta) {
    const int64_t now = nowMilliseconds();
    const int64_t elapsed = now - previousMoveTime_;
    if (elapsed > restMilliseconds)
        movements_.clear();
    // Keep the newest four, so that the new one makes five.
    if (movements_.size() >= maxMovements)
        movements_.erase(movements_.begin(), movements_.end() - (maxMovements - 1));
    movements_.push_back({delta, static_cast<float>(elapsed) / 1000});
    previousMoveTime_ = now;
}

Vec2 ScrollViewSmooth::calculateTouchMoveVelocity() const {
    float seconds = 0;
    Vec2 distance;
    for (const Movement& movement : movements_) {
        seconds += movement.seconds;
        distance += movement.delta;
    }
    if (seconds == 0)
        return {};
    // Limit the duration, or very short drags would scroll too fast and long ones too slowly.
    if (seconds < 0.01)
        return distance / 0.2f;
    // For example, 10 points in 5 ms give 50 points per second, in 15 ms 500, and in 50 ms 200.
    if (seconds < 0.02)
        return distance / 0.02f;
    // A movement that follows a rest carries the whole rest as its duration, so the sum can exceed
    // half a second.
    return distance / std::min(seconds, 0.5f);
}

// ---- Motion

void ScrollViewSmooth::scrollChildren(Vec2 delta) {
    if (isBounceable()) {
        // This checks the place before the movement, so the step that crosses a bound is not
        // halved yet.
        const Vec2 outside = getHowMuchOutOfBoundary({});
        if (outside.x != 0)
            delta.x /= 2;
        if (outside.y != 0)
            delta.y /= 2;
    } else {
        // With bounds of -100 to 0, an offset of -10 and a delta of 30, the correction is -20 and
        // the content stops at 0.
        delta += getHowMuchOutOfBoundary(delta);
    }
    // No bounce-back may start while the finger still holds the content.
    moveInnerContainer(delta, false);
}

void ScrollViewSmooth::moveInnerContainer(Vec2 delta, bool canStartBounceBack) {
    setContentOffset(getContentOffset() + flattenVectorByDirection(delta));
    if (canStartBounceBack)
        startBounceBackIfNeeded();
}

void ScrollViewSmooth::startInertiaScroll(Vec2 velocity) {
    startAttenuatingAutoScroll(velocity * inertia, velocity);
}

bool ScrollViewSmooth::startBounceBackIfNeeded() {
    if (!isBounceable())
        return false;
    const Vec2 amount = getOverscroll({});
    if (fltEqualZero(amount))
        return false;
    startAutoScroll(amount, bounceBackSeconds, false);
    return true;
}

void ScrollViewSmooth::startAttenuatingAutoScroll(Vec2 delta, Vec2 initialVelocity) {
    startAutoScroll(delta, calculateAutoScrollTimeByInitialSpeed(initialVelocity.length()), true);
}

float ScrollViewSmooth::calculateAutoScrollTimeByInitialSpeed(float speed) const {
    // The fourth root keeps fast throws short: 5 points per second last 1 second, 80 last 2, and
    // 3125 last 5.
    return std::sqrt(std::sqrt(speed / 5));
}

void ScrollViewSmooth::startAutoScroll(Vec2 delta, float seconds, bool /*attenuated*/) {
    const bool wasOutOfBounds = autoScroll_.outOfBounds;
    // This also marks the content as visibly moving, so isGliding() is true before the first
    // frame.
    autoScroll_ = {};
    autoScroll_.running = true;
    autoScroll_.outOfBounds = wasOutOfBounds;
    autoScroll_.delta = flattenVectorByDirection(delta);
    autoScroll_.start = getContentOffset();
    autoScroll_.totalTime = seconds;

    const Vec2 outside = getOverscroll({});
    if (fltEqualZero(outside))
        return;
    autoScroll_.outOfBounds = true;
    // A positive product means that the content would end beyond the same bound, so it brakes from
    // the start. A bounce-back of 30 from 30 points outside leaves 0 and runs unbraked.
    const Vec2 after = getOverscroll(autoScroll_.delta);
    if (outside.x * after.x > 0 || outside.y * after.y > 0) {
        autoScroll_.braking = true;
        autoScroll_.brakingStart = autoScroll_.start;
    }
}

bool ScrollViewSmooth::isNecessaryAutoScrollBrake() {
    // Once begun, braking lasts for the rest of this auto scroll.
    if (autoScroll_.braking)
        return true;
    if (fltEqualZero(getOverscroll({}))) {
        autoScroll_.outOfBounds = false;
        return false;
    }
    // The content was already outside and is not braking, so it is on its way back.
    if (autoScroll_.outOfBounds)
        return false;
    // The content has just crossed a bound. Braking is measured from here.
    autoScroll_.outOfBounds = autoScroll_.braking = true;
    autoScroll_.brakingStart = getContentOffset();
    return true;
}

void ScrollViewSmooth::processAutoScrolling(float dt) {
    const float factor = isNecessaryAutoScrollBrake() ? brakingFactor : 1;
    autoScroll_.time += dt / factor;
    float progress = 1;
    if (autoScroll_.time < autoScroll_.totalTime)
        progress = engine::tween::quinticOut(autoScroll_.time / autoScroll_.totalTime);
    // Progress this close to 1 ends the scroll even if time remains.
    const bool reachedEnd = std::abs(progress - 1) <= FLT_EPSILON;
    if (reachedEnd)
        progress = 1;

    Vec2 position = autoScroll_.start + autoScroll_.delta * progress;
    // If braking started at 10 and the plan says 110, the content goes to 15.
    if (isBounceable() && factor != 1)
        position = autoScroll_.brakingStart + (position - autoScroll_.brakingStart) * factor;
    const Vec2 before = getContentOffset();
    // Set this before moving, because the move may start a bounce-back, which sets it to true
    // again.
    autoScroll_.running = !reachedEnd;
    moveInnerContainer(position - before, reachedEnd);
    // At the end, the state may already belong to a new bounce-back. Otherwise compare the real
    // offsets, so that content that is held back counts as resting.
    if (!reachedEnd)
        autoScroll_.visible = before.distance(getContentOffset()) >= slowest * dt;
}

Vec2 ScrollViewSmooth::getHowMuchOutOfBoundary(Vec2 addition) {
    const Vec2 position = getContentOffset() + addition;
    const Vec2 min = minContainerOffset();
    const Vec2 max = maxContainerOffset();
    // With bounds of -100 to 0, a place of -130 gives 30 and a place of 20 gives -20.
    const auto amount = [](float place, float low, float high) {
        return place <= low ? low - place : place > high ? high - place : 0;
    };
    return {amount(position.x, min.x, max.x), amount(position.y, min.y, max.y)};
}

Vec2 ScrollViewSmooth::getOverscroll(Vec2 addition) {
    Vec2 amount = getHowMuchOutOfBoundary(addition);
    // Content that is smaller than the view always rests at the minimum offset, whichever side
    // it returns from.
    const Vec2 gap = minContainerOffset() - maxContainerOffset();
    // With a minimum of 80 and a maximum of 0, a place of 100 gives -100. Adding the gap of 80
    // makes it -20, which leads to 80, the minimum.
    if (amount.x < 0)
        amount.x += std::max(gap.x, 0.0f);
    if (amount.y < 0)
        amount.y += std::max(gap.y, 0.0f);
    return flattenVectorByDirection(amount);
}

bool ScrollViewSmooth::fltEqualZero(Vec2 vector) {
    return std::abs(vector.x) <= almostZero && std::abs(vector.y) <= almostZero;
}

// ---- Paging

void ScrollViewSmooth::setPaging(bool paging, const Size& spacing) {
    page_.enabled = paging;
    page_.spacing = spacing;
}

void ScrollViewSmooth::setPageChangedCallback(std::function<void(float page)> callback) {
    page_.changed = std::move(callback);
}

void ScrollViewSmooth::__pageTouchBegan() {
    if (!hasPages())
        return;
    page_.startClock = engine::processorMicroseconds();
    page_.startPosition = static_cast<int>(along(getContentOffset().x, getContentOffset().y));
}

bool ScrollViewSmooth::__pageTouchEnd() {
    if (!hasPages())
        return false;
    const Size& view = getViewSize();
    const Size& content = getContentSize();
    const float spacing = along(page_.spacing.width, page_.spacing.height);
    const float length = along(view.width, view.height) + spacing;
    if (length <= 0)
        return false;
    // The index of the last page. It has a fraction if the content does not fill whole pages.
    const float last = along(content.width, content.height) / length - 1;

    Vec2 offset = getContentOffset();
    const float moved = along(offset.x, offset.y) - static_cast<float>(page_.startPosition);
    const int64_t ticks = engine::processorMicroseconds() - page_.startClock;
    // Moving on to later pages lowers the offset, so the sign is flipped to make that direction
    // positive.
    const float speed = ticks > 0 ? -moved / static_cast<float>(ticks) : 0;

    int target = page_.current;
    // Distance decides first, and speed counts only for shorter drags. With pages of 300 points, a
    // move of -40 selects the next page.
    if (std::abs(moved) >= pageDistance * length)
        target += moved < 0 ? 1 : -1;
    else if (std::abs(speed) >= pageSpeed)
        target += speed > 0 ? 1 : -1;
    if (static_cast<float>(target) > last)
        target = static_cast<int>(last);
    // Dragging back from the first page gives -1, which becomes 0.
    page_.target = std::max(target, 0);

    float place = -static_cast<float>(page_.target) * length;
    // With a view of 300, a spacing of 10 and content of 930, the last page is 2. Its place is
    // -620 - 10 = -630, where the content ends exactly at the edge of the view.
    if (static_cast<float>(page_.target) == last)
        place -= spacing;
    (getDirection() == Direction::Horizontal ? offset.x : offset.y) = place;
    setContentOffsetInDuration(offset, pageSeconds);

    // The current page is updated before the callback runs. A drag that ends on the same page
    // scrolls back without a call.
    const bool changed = page_.target != std::exchange(page_.current, page_.target);
    // The copy lets the callback replace itself.
    if (const auto callback = page_.changed; callback && changed)
        callback(static_cast<float>(page_.target));
    return true;
}

void ScrollViewSmooth::__pageTouchCancel() {
    if (hasPages())
        __pageClearTouch();
}

void ScrollViewSmooth::__pageClearTouch() {
    page_.startPosition = 0;
    page_.startClock = 0;
    // The drag selects nothing, and the content stays where it is.
    page_.target = page_.current;
}
