/*
 * Runs a ripple for a limited time. initRipple() gives the program the values that stay fixed,
 * update() advances the effect's own clock, and setupUniforms() passes that clock on for drawing.
 */
#include "Classes/effects/visual/shaders/Ripple.h"

#include "engine/app/Director.h"
#include "engine/render/GLProgramState.h"

Ripple* Ripple::createRipple(const engine::Vec2& center, float velocity, float duration, float timeScale) {
    return engine::createWith<Ripple>(&Ripple::initRipple, center, velocity, duration, timeScale);
}

bool Ripple::initRipple(const engine::Vec2& center, float velocity, float duration, float timeScale) {
    if (!init())
        return false;
    duration_ = duration;
    timeScale_ = timeScale;
    scheduleUpdate();

    if (engine::GLProgramState* const state = getGLProgramState()) {
        const auto [width, height] = engine::Director::getInstance()->getVisibleSize();
        state->setUniformFloat("u_velocity", velocity);
        state->setUniformVec2("u_center", center);
        state->setUniformFloat("u_duration", duration);
        state->setUniformFloat("u_xRatio", width / height);
        state->setUniformVec2("resolution", {width, height});
    }
    return true;
}

void Ripple::update(float dt) {
    // With a time scale of 2 and a duration of 3, the ripple ends once the dt values add up to
    // 1.5. The clock also runs while the effect is disabled, so one that is enabled too late ends
    // at its next update.
    elapsed_ += dt * timeScale_;
    if (isEffectEnable() && elapsed_ >= duration_)
        exitEffect();
}

void Ripple::setupUniforms() {
    if (engine::GLProgramState* const state = getGLProgramState())
        state->setUniformFloat("u_time", elapsed_);
}
