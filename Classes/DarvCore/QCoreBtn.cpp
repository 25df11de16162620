/*
 * Turns the touch events of a control in a scene file into single, delayed clicks.
 * OnClickCCBButton receives each event: a touchDown records the button's position and shows it
 * pressed, and a later event ends the press and decides whether it was a click. A click locks the
 * button and starts a timer, which ends in clickBtnSechel and the click callback with the stored
 * tag.
 */
#include "Classes/DarvCore/QCoreBtn.h"

#include <cmath>
#include <utility>

#include "Classes/game/CtlAudioMgr.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/particle/ParticleEmitter.h"
#include "engine/ui/Control.h"

using engine::ControlEvent;
using engine::Vec2;

engine::Node* QCoreBtn::Layer(const std::string& fileName) {
    return read(fileName, {{"QCoreBtn", engine::adopt(new QCoreBtnLoader())}});
}

lumora::ControlSelector QCoreBtn::onResolveORVCCControlSelector(engine::RefCounted* target,
                                                                const char* name) {
    const bool known = target == this && std::string(name) == "OnClickCCBButton";
    return known ? static_cast<lumora::ControlSelector>(&QCoreBtn::OnClickCCBButton) : nullptr;
}

void QCoreBtn::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    // The flag starts out false, so presses are ignored while the scene file is still being read.
    _touchEnabled = true;
}

void QCoreBtn::OnClickCCBButton(engine::RefCounted* sender, int event) {
    const engine::Node* const control = dynamic_cast<engine::Node*>(sender);
    _senderTag = control ? control->getTag() : invalidTag;
    if (!_touchEnabled)
        return;
    if (event == ControlEvent::touchDown) {
        _released = false;
        showPressed();
        _touchDownPos = getWorldOrigin();
        return;
    }
    // If the button moved under the finger, it is in a list that was scrolled, and this is not a click.
    constexpr float farthestMove = 50;
    // With a limit of 50, a button that went from y 400 to 460 since the touch gives no click,
    // while one that moved exactly 50 still does.
    const Vec2 move = getWorldOrigin() - _touchDownPos;
    const bool clicked = event == ControlEvent::touchUpInside && std::abs(move.x) <= farthestMove &&
                         std::abs(move.y) <= farthestMove;
    // Several events may follow one touchDown. The exchange lets only the first of them show the
    // release.
    if (!std::exchange(_released, true))
        showReleased(clicked);
    if (!clicked)
        return;
    // Locking before the timer starts keeps a second tap within the 0.1 s from counting as another
    // click.
    _touchEnabled = false;
    if (_clickSound)
        playButtonSound();
    scheduleOnce([this](float dt) { clickBtnSechel(dt); }, 0.1f, "clickBtnSechel");
}

void QCoreBtn::showPressed() {
    scaleTo(0.92f, 0.92f);
}

void QCoreBtn::showReleased(bool /*clicked*/) {
    // The current x scale serves as the duration: a button at 0.92 takes 0.92 s to return to 1.
    if (const engine::Node* const button = getByName("btn"); button && button->getParent())
        scaleTo(1, button->getParent()->getScaleX());
}

void QCoreBtn::scaleTo(float scale, float seconds) {
    engine::Node* const button = getByName("btn");
    if (button && button->getParent()) {
        constexpr float period = 0.3f;
        button->getParent()->runAction(
            engine::EaseElasticOut::create(engine::ScaleTo::create(seconds, scale), period));
    }
}

void QCoreBtn::clickBtnSechel(float /*dt*/) {
    // Call a copy, because the callback may replace itself or destroy the button.
    if (const auto callback = _cbOnClick)
        callback(this, _senderTag);
}

void QCoreBtn::clScheduOnce(float delay) {
    // The timer has its own key, so it runs independently of a pending click, and it fires even
    // while the button is disabled.
    scheduleOnce(
        [this](float) {
            if (const auto callback = _cbOnClick)
                callback(this, -1);
        },
        delay, "scheduOnce");
}

void QCoreBtn::resetParticle(const std::string& name) {
    if (engine::ParticleEmitter* const particles = getParticle(name))
        particles->resetSystem();
}
