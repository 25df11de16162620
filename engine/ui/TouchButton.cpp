#include "engine/ui/TouchButton.h"

#include <cmath>
#include <utility>

#include "engine/actions/ActionInterval.h"

namespace engine {
namespace {

constexpr int zoomActionTag = static_cast<int>(0xCCCB0001);
constexpr float zoomSeconds = 0.05f;

}  // namespace

/// Changes the zoom, and leaves the button's own scale to others.
class TouchButton::Zoom final : public ActionInterval {
public:
    bool init(float end) {
        end_ = end;
        return initWithDuration(zoomSeconds);
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        start_ = button().zoom_;
    }
    void update(float progress) override { button().setZoom(std::lerp(start_, end_, progress)); }

private:
    TouchButton& button() const { return static_cast<TouchButton&>(*target_); }

    float start_ = 1;
    float end_ = 1;
};

bool TouchButton::init() {
    if (!Control::init())
        return false;
    setIgnoreAnchorPointForPosition(false);
    setAnchorPoint({0.5f, 0.5f});
    setPreferredSize({});
    return true;
}

void TouchButton::setPreferredSize(const Size& size) {
    preferredSize_ = size;
    setContentSize(size);
    needsLayout();
}

void TouchButton::setHighlighted(bool highlighted) {
    state_ = highlighted ? State::Highlighted : State::Normal;
    stopActionByTag(zoomActionTag);
    Control::setHighlighted(highlighted);
    if (!zoomOnTouchDown_)
        return;
    const bool grown = highlighted && isEnabled() && !isSelected();
    Action* const zoom = engine::create<Zoom>(grown ? scaleRatio_ : 1);
    zoom->setTag(zoomActionTag);
    runAction(zoom);
}

void TouchButton::setZoom(float zoom) {
    zoom_ = zoom;
    Control::setScale(ownScale_.x * zoom, ownScale_.y * zoom);
}

void TouchButton::setScale(float scale) {
    Control::setScale(scale);
    setScale(scale, scale);
}

void TouchButton::setScale(float scaleX, float scaleY) {
    ownScale_ = {scaleX, scaleY};
    // An animation of the scale begins with what the getters return, which would be zoomed twice.
    stopActionByTag(zoomActionTag);
    setZoom(1);
}

void TouchButton::onExit() {
    Control::onExit();
    // Leaving the scene cancels a press, unless touch was switched off in the middle of it.
    if (std::exchange(pushed_, false))
        setHighlighted(false);
    // The action that would end the zoom cannot run outside the scene.
    if (!isHighlighted()) {
        stopActionByTag(zoomActionTag);
        setZoom(1);
    }
}

bool TouchButton::onTouchBegan(Touch* touch, Event* /*event*/) {
    if (!isTouchInside(touch) || !isEnabled() || !isVisibleInTree())
        return false;
    pushed_ = true;
    setHighlighted(true);
    onPressed();
    sendEvent(ControlEvent::touchDown);
    return true;
}

void TouchButton::onTouchMoved(Touch* touch, Event* /*event*/) {
    if (isEnabled() && pushed_ && !isSelected())
        sendEvent(dragTo(touch));
    else if (isHighlighted())
        setHighlighted(false);
}

int TouchButton::dragTo(const Touch* touch) {
    if (isPressCancelled(touch)) {
        setHighlighted(false);
        return ControlEvent::dragExit;
    }
    const bool inside = isTouchInside(touch);
    if (inside == isHighlighted())
        return inside ? ControlEvent::dragInside : ControlEvent::dragOutside;
    setHighlighted(inside);
    return inside ? ControlEvent::dragEnter : ControlEvent::dragExit;
}

void TouchButton::onTouchEnded(Touch* touch, Event* /*event*/) {
    pushed_ = false;
    setHighlighted(false);
    const bool clicked = isEnabled() && isVisibleInTree() && !isPressCancelled(touch) && isTouchInside(touch);
    if (clicked)
        onReleasedInside();
    sendEvent(clicked ? ControlEvent::touchUpInside : ControlEvent::touchUpOutside);
}

void TouchButton::onTouchCancelled(Touch* /*touch*/, Event* /*event*/) {
    pushed_ = false;
    setHighlighted(false);
    sendEvent(ControlEvent::touchCancel);
}

}  // namespace engine
