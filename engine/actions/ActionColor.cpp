/*
 * Blends a node's opacity or colour from the value it has when the action starts to a fixed end
 * value. Starting captures the first value and each update writes a blend to the node, so
 * startWithTarget() has to run before update().
 */
#include "engine/actions/ActionColor.h"

#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

uint8_t mix(uint8_t from, uint8_t to, float progress) {
    // The difference is an int, so a falling channel gives a negative step: from 200 to 100 at
    // progress 0.25 the result is 200 - 25 = 175. An ease may pass a progress outside 0 to 1, so
    // the sum can leave the byte range before toByte() converts it.
    return toByte(static_cast<float>(from) + static_cast<float>(to - from) * progress);
}

}  // namespace

FadeTo* FadeTo::create(float duration, uint8_t opacity) {
    return engine::create<FadeTo>(duration, opacity);
}

bool FadeTo::init(float duration, uint8_t opacity) {
    end_ = opacity;
    return initWithDuration(duration);
}

void FadeTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    start_ = target->getOpacity();
}

void FadeTo::update(float progress) {
    target_->setOpacity(opacityAt(progress));
}

uint8_t FadeTo::opacityAt(float progress) const {
    return mix(start_, end_, progress);
}

FadeIn* FadeIn::create(float duration) {
    return engine::create<FadeIn>(duration, uint8_t{255});
}

FadeOut* FadeOut::create(float duration) {
    return engine::create<FadeOut>(duration, uint8_t{0});
}

TintTo* TintTo::create(float duration, Color3B color) {
    return engine::create<TintTo>(duration, color);
}

bool TintTo::init(float duration, Color3B color) {
    end_ = color;
    return initWithDuration(duration);
}

void TintTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    start_ = target->getColor();
}

void TintTo::update(float progress) {
    target_->setColor(colorAt(progress));
}

Color3B TintTo::colorAt(float progress) const {
    return {mix(start_.r, end_.r, progress), mix(start_.g, end_.g, progress),
            mix(start_.b, end_.b, progress)};
}

}  // namespace engine
