/*
 * Turns a touch's horizontal place on the bar into a whole percentage and draws the bar, its
 * filled part and the ball to match. Touches go through moveBall() to setPercent(), and
 * updateLook() derives the picture from percent_, held_, the brightness and the content size. The
 * listener hears of changes made by touch, but not of direct calls to setPercent().
 */
#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/events/Touch.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/ui/ScrollArea.h"

namespace engine {

Slider* Slider::create() {
    return engine::create<Slider>();
}

Slider::~Slider() = default;

bool Slider::init() {
    // updateLook() uses these parts without a null check, so they have to exist before
    // Widget::init() or a later setter can lead to it.
    bar_ = Scale9Sprite::create();
    progress_ = Scale9Sprite::create();
    ball_ = Sprite::create();
    if (!Widget::init())
        return false;
    bar_->setAnchorPoint({0, 0});
    progress_->setAnchorPoint({0, 0});
    addProtectedChild(bar_.get());
    addProtectedChild(progress_.get(), 1);
    addProtectedChild(ball_.get(), 2);
    return true;
}

void Slider::loadBarTexture(const std::string& name, TextureSource source, const std::string& sheet) {
    SpriteFrame* const frame = findPicture(name, source, sheet);
    bar_->setSpriteFrame(frame);
    if (frame && sizeFollowsTexture_)
        setContentSize(frame->getOriginalSize());
    updateLook();
}

void Slider::loadProgressBarTexture(const std::string& name, TextureSource source, const std::string& sheet) {
    progress_->setSpriteFrame(findPicture(name, source, sheet));
    updateLook();
}

void Slider::loadBallTextures(const std::string& normal, const std::string& pressed,
                              const std::string& disabled, TextureSource source, const std::string& sheet) {
    ballNormal_ = findPicture(normal, source, sheet);
    ballPressed_ = findPicture(pressed, source, sheet);
    ballDisabled_ = findPicture(disabled, source, sheet);
    updateLook();
}

void Slider::setPercent(int percent) {
    percent_ = std::clamp(percent, 0, 100);
    updateLook();
}

void Slider::updateLook() {
    const float end = contentSize_.width * static_cast<float>(percent_) / 100;
    bar_->setContentSize(contentSize_);
    progress_->setContentSize({end, contentSize_.height});

    // The pressed image counts only while the ball is held, the disabled one whenever the slider
    // is not bright. If that image is missing, the normal one is used, and without that the ball
    // is hidden.
    const RefPtr<SpriteFrame>& special = isBright() ? ballPressed_ : ballDisabled_;
    const RefPtr<SpriteFrame>& ball = special && (held_ || !isBright()) ? special : ballNormal_;
    ball_->setVisible(static_cast<bool>(ball));
    if (ball)
        ball_->setSpriteFrame(ball.get());
    ball_->setPosition(end, contentSize_.height / 2);
}

bool Slider::isTouchInside(const Touch* touch) const {
    return Widget::isTouchInside(touch) || (ball_->isVisible() && ScrollArea::isTouchOn(*ball_, touch));
}

void Slider::tell(EventType event) {
    // The copy keeps the function alive while it runs, even if it replaces itself through
    // setEventListener().
    if (const Listener listener = listener_)
        listener(this, event);
}

void Slider::moveBall(const Touch* touch) {
    if (contentSize_.width <= 0)
        return;
    const int old = percent_;
    const float place = convertToNodeSpace(touch->getLocation()).x / contentSize_.width;
    // On a bar 300 wide, x = 125 gives 41.67, rounded to 42. Touches beyond the ends give 0 or
    // 100.
    setPercent(static_cast<int>(std::lround(std::clamp(place, 0.0f, 1.0f) * 100)));
    if (percent_ != old)
        tell(EventType::PercentChanged);
}

bool Slider::onTouchBegan(Touch* touch, Event* event) {
    if (!Widget::onTouchBegan(touch, event))
        return false;
    held_ = true;
    tell(EventType::Pressed);
    // setPercent() refreshes the look even if the value stays the same, so the first touch already
    // shows the pressed image.
    moveBall(touch);
    return true;
}

void Slider::onTouchMoved(Touch* touch, Event* event) {
    Widget::onTouchMoved(touch, event);
    moveBall(touch);
}

void Slider::onTouchEnded(Touch* touch, Event* event) {
    // Cleared before updateLook(), which would otherwise still pick the pressed image. The
    // listener is told last and finds the ball released.
    held_ = false;
    Widget::onTouchEnded(touch, event);
    updateLook();
    tell(EventType::Released);
}

void Slider::onTouchCancelled(Touch* touch, Event* event) {
    held_ = false;
    Widget::onTouchCancelled(touch, event);
    updateLook();
    tell(EventType::Cancelled);
}

}  // namespace engine
