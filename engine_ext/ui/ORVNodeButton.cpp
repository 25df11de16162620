/*
 * Adds two sounds and a limit on finger movement to a plain touch area. The setters only store
 * their values; the overridden touch hooks use them later.
 */
#include "engine_ext/ui/ORVNodeButton.h"

#include "engine/events/Touch.h"
#include "engine_ext/facades/OrvAudio.h"

namespace lumora {

ORVNodeButton* ORVNodeButton::create() {
    return engine::create<ORVNodeButton>();
}

void ORVNodeButton::setTouchMovedCanceled(bool cancel, float distance) {
    touchMoveCancel_ = cancel;
    cancelDistance_ = distance;
}

void ORVNodeButton::setTouchDownAudioData(const std::string& bank, const std::string& event,
                                          const AudioParams& parameters, bool flag) {
    touchDown_ = {bank, event, parameters, flag};
}

void ORVNodeButton::setTouchUpInsideAudioData(const std::string& bank, const std::string& event,
                                              const AudioParams& parameters, bool flag) {
    touchUpInside_ = {bank, event, parameters, flag};
}

bool ORVNodeButton::isPressCancelled(const engine::Touch* touch) const {
    // This measures the straight line from the start, not the path. With a limit of 20, a touch
    // that is 12 across and 16 down is exactly 20 away and does not cancel yet.
    return touchMoveCancel_ && touch->getLocation().distance(touch->getStartLocation()) > cancelDistance_;
}

void ORVNodeButton::AudioEvent::play() const {
    if (!bank.empty() && !event.empty())
        orvprotocol::OrvAudio::getInstance()->playAudio(bank, event, flag, parameters);
}

}  // namespace lumora
