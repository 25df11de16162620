/*
 * Moves the content with the finger and lets it run on after release. onDrag() moves it at once
 * and sums the distance, which update() turns into a velocity once per frame. When the last finger
 * lifts, glide() takes over until the content is slow, blocked or out of bounds, and stopGliding()
 * then animates it to its resting offset. All of this needs the frame updates that onEnter()
 * schedules.
 */
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/app/Director.h"
#include "engine/base/EngineConfig.h"

namespace engine {
namespace {

// How far the content can be dragged beyond its bounds, as a fraction of the view's size.
constexpr float insetRatio = 0.2f;
// The fraction of the speed that remains after 1/60 of a second.
constexpr float friction = 0.95f;
// Gliding stops below this speed, in points per second.
constexpr float slowest = 20;
constexpr float noLimit = -1;

}  // namespace

ScrollView* ScrollView::create() {
    return engine::create<ScrollView>();
}

ScrollView* ScrollView::create(const Size& viewSize, Node* container) {
    return createWith<ScrollView>(&ScrollView::initWithViewSize, viewSize, container);
}

void ScrollView::didScroll() {
    if (delegate_)
        delegate_->scrollViewDidScroll(this);
}

void ScrollView::didZoom() {
    if (delegate_)
        delegate_->scrollViewDidZoom(this);
}

bool ScrollView::acceptOffset(Vec2* offset, bool animated) const {
    if (!isBounceable())
        return true;
    if (checkIsCanMove(*offset))
        return false;
    // Only a move without animation is capped: an x of 35 becomes 0, while an animated move keeps
    // its target.
    if (EngineConfig::isScrollViewContentOffsetForceLessThanZero() && !animated &&
        getDirection() == Direction::Horizontal)
        offset->x = std::min(offset->x, 0.0f);
    return true;
}

bool ScrollView::checkIsCanMove(Vec2 offset) const {
    if (getDirection() == Direction::Both)
        return false;
    const bool horizontal = getDirection() == Direction::Horizontal;
    const float place = horizontal ? offset.x : offset.y;
    const Size& view = getViewSize();
    const Size& content = getContentSize();
    // With a view of 400, content of 1000 and a maximum of 100, room is -600 and offsets below
    // -700 are refused.
    const float room = horizontal ? view.width - content.width : view.height - content.height;
    return (mapMinOffset_ != noLimit && place > mapMinOffset_) ||
           (mapMaxOffset_ != noLimit && place < room - mapMaxOffset_);
}

void ScrollView::updateInset() {
    const Vec2 reach = Vec2(getViewSize().width, getViewSize().height) * insetRatio;
    const Vec2 min = minContainerOffset();
    const Vec2 max = maxContainerOffset();
    // The minimum exceeds the maximum if the content is smaller than the view.
    minInset_ = Vec2(std::min(min.x, max.x), std::min(min.y, max.y)) - reach;
    // For a view 200 wide with bounds of -300 and 0, reach is 40 and a drag can go from -340 to
    // 40.
    maxInset_ = Vec2(std::max(min.x, max.x), std::max(min.y, max.y)) + reach;
}

bool ScrollView::isGliding() const {
    return gliding_ && velocity_.length() >= slowest;
}

void ScrollView::onEnter() {
    ScrollArea::onEnter();
    scheduleUpdate();
}

void ScrollView::onPress(Touch* /*touch*/) {
    stopScrolling();
    dragged_ = velocity_ = {};
    updateInset();
}

void ScrollView::onDrag(Touch* touch) {
    const Vec2 delta = flattenVectorByDirection(getTouchDelta(touch));
    dragged_ += delta;
    const Vec2 offset = getContentOffset() + delta;
    setContentOffset(
        {std::clamp(offset.x, minInset_.x, maxInset_.x), std::clamp(offset.y, minInset_.y, maxInset_.y)});
}

void ScrollView::onRelease(Touch* /*touch*/) {
    if (getTouchCount() > 0)
        return;
    // A flick may begin and end within one frame.
    const float frame = Director::getInstance()->getDeltaTime();
    if (velocity_ == Vec2() && frame > 0)
        velocity_ = dragged_ / frame;
    // Set even at zero velocity: the next glide() then ends at once in stopGliding(), which brings
    // back content left out of bounds.
    gliding_ = true;
}

void ScrollView::update(float dt) {
    if (isDragging()) {
        if (dt > 0)
            velocity_ = dragged_ / dt;
        dragged_ = {};
    } else if (gliding_) {
        glide(dt);
    }
}

void ScrollView::glide(float dt) {
    if (dt <= 0)
        return;
    const Vec2 offset = getContentOffset();
    const Vec2 next = offset + velocity_ * dt;
    if (velocity_.length() < slowest || (isBounceable() && checkIsCanMove(next))) {
        stopGliding();
        return;
    }
    setContentOffset(next);
    // The exponent makes the slowdown independent of the frame rate: a frame of 1/30 second keeps
    // 0.95 squared, about 0.90 of the speed.
    velocity_ *= std::pow(friction, dt * 60);
    const Vec2 reached = getContentOffset();
    // An unchanged offset means that the move was refused or clamped. One that differs from the
    // resting offset is out of bounds, and the content then bounces back.
    if (reached == offset || reached != getRestingOffset())
        stopGliding();
}

void ScrollView::stopGliding() {
    gliding_ = false;
    relocateContainer(true);
}

}  // namespace engine
