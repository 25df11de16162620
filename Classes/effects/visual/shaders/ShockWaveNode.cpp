/*
 * Moves a ring outwards and counts its repetitions. setRepeat() resets the run, update() grows the
 * radius and calls endWave() at the maximum, and setupUniforms() passes the current values to the
 * program.
 */
#include "Classes/effects/visual/shaders/ShockWaveNode.h"

#include <cmath>

#include "engine/app/Director.h"
#include "engine/render/GLProgramState.h"

void ShockWaveNode::setRepeat(int count) {
    wavesLeft_ = count;
    finished_ = false;
    radius_ = 0;
    current_ = initial_;
    setEffectEnable(count != 0);
}

void ShockWaveNode::update(float dt) {
    if (!isEffectEnable() || wavesLeft_ == 0)
        return;
    const float growth = current_.speed * dt;
    radius_ += growth;
    if (decay_) {
        // With a speed of 100, a dt of 0.1 and a maximum radius of 200, the ring grows by 10 and
        // the factor is 0.95, so the speed drops to 95. The absolute value keeps the speed from
        // turning negative when one step is larger than the maximum radius.
        const float factor = std::abs(1 - growth / maxRadius_);
        current_ = {current_.speed * factor, current_.params * factor};
    }
    if (radius_ >= maxRadius_)
        endWave();
}

// After setRepeat(2), the first end leaves 1 and returns with the weakened force, and the second
// leaves 0 and finishes. A negative count is not changed, and each of its waves starts with the
// initial force.
void ShockWaveNode::endWave() {
    radius_ = 0;
    // A counted wave hands its remaining force on to the next one.
    if (wavesLeft_ > 0 && --wavesLeft_ > 0)
        return;
    current_ = initial_;
    if (wavesLeft_ < 0)
        return;
    finished_ = true;
    setEffectEnable(false);
    onLastWaveEnded();
}

void ShockWaveNode::setupUniforms() {
    engine::GLProgramState* const state = getGLProgramState();
    if (!state)
        return;
    const auto [width, height] = engine::Director::getInstance()->getVisibleSize();
    state->setUniformVec2("center", center_);
    state->setUniformVec2("resolution", {width, height});
    state->setUniformVec3("shockParams", current_.params);
    state->setUniformFloat("currentRadius", radius_);
}
