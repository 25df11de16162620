#include "engine/ui/TouchButton.h"

#include <utility>

#include "engine/actions/ActionTransform.h"

namespace engine {
namespace {

constexpr int zoomActionTag = static_cast<int>(0xCCCB0001);
constexpr float zoomSeconds = 0.05f;

}  // namespace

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
    Action* const zoom = ScaleTo::create(zoomSeconds, grown ? scaleRatio_ : 1);
    zoom->setTag(zoomActionTag);
    runAction(zoom);
}

void TouchButton::onExit() {
    Control::onExit();
    // Leaving the scene cancels a press, unless touch was switched off in the middle of it.
    if (std::exchange(pushed_, false))
        setHighlighted(false);
    // The action that scales the button back cannot run outside the scene.
    if (!isHighlighted() && getActionByTag(zoomActionTag)) {
        stopActionByTag(zoomActionTag);
        setScale(1);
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
