#include "engine_ext/label/LbNumberIncrease.h"

#include <cmath>
#include <string>

#include "engine/app/Director.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"

namespace orvaction {

LbNumberIncrease* LbNumberIncrease::create(float duration, int from, int to) {
    return engine::create<LbNumberIncrease>(duration, from, to);
}

bool LbNumberIncrease::init(float duration, int from, int to) {
    from_ = from;
    to_ = to;
    initWithDuration(duration);
    // The duration has rounding errors, so snap a nearly whole frame count to the whole number.
    const double count = duration_ / engine::Director::getInstance()->getAnimationInterval();
    frameCount_ = std::fabs(count - std::round(count)) < 0.001 ? std::round(count) : count;
    return true;
}

void LbNumberIncrease::startWithTarget(engine::Node* target) {
    ActionInterval::startWithTarget(target);
    frame_ = 0;
    show(from_);
}

void LbNumberIncrease::update(float /*progress*/) {
    ++frame_;
    // If frames arrive faster than the director's frame rate, keep showing the final number until
    // the action ends.
    if (frame_ >= frameCount_)
        show(to_);
    else
        show(static_cast<int>(from_ + (double(to_) - from_) * frame_ / frameCount_));
}

void LbNumberIncrease::stop() {
    show(to_);
    ActionInterval::stop();
}

void LbNumberIncrease::show(int number) const {
    const std::string text = std::to_string(number);
    if (auto* const label = dynamic_cast<engine::Label*>(target_)) {
        label->setString(text);
    } else if (auto* const pair = dynamic_cast<OrvLabel*>(target_)) {
        pair->setString(text);
    } else if (auto* const stack = dynamic_cast<LabelPlus*>(target_)) {
        for (engine::Label* layer : stack->getLabels())
            layer->setString(text);
    }
}

}  // namespace orvaction
