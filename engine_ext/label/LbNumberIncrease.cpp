/*
 * Turns the progress of a timed action into a whole number and writes it as text to the target.
 * The start number appears at once, and stopping the action shows the end number even if the count
 * was cut short.
 */
#include "engine_ext/label/LbNumberIncrease.h"

#include <cmath>
#include <string>

#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"

namespace orvaction {

LbNumberIncrease* LbNumberIncrease::create(float duration, int from, int to) {
    return engine::create<LbNumberIncrease>(duration, from, to);
}

bool LbNumberIncrease::init(float duration, int from, int to) {
    from_ = from;
    to_ = to;
    return initWithDuration(duration);
}

void LbNumberIncrease::startWithTarget(engine::Node* target) {
    ActionInterval::startWithTarget(target);
    show(from_);
}

void LbNumberIncrease::update(float progress) {
    // The progress has rounding errors, which must not hold back a number that has just been reached.
    constexpr double tolerance = 0.001;
    // The difference is taken in double, because counting from -2000000000 to 2000000000 would
    // overflow an int.
    const double number = from_ + (double(to_) - from_) * progress;
    const double nearest = std::round(number);
    // The cast drops the fraction, so 2.99 shows 2, while 2.9999 is within the tolerance and shows
    // 3.
    show(static_cast<int>(std::abs(number - nearest) < tolerance ? nearest : number));
}

void LbNumberIncrease::stop() {
    // This comes before the base class's stop, because show needs target_ to be set still.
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
