/*
 * Supplies the shock wave's shader with its centre and offset, on top of the uniforms that
 * ShockWaveNode sets.
 */
#include "Classes/effects/visual/shaders/EffectShockWave.h"

#include "engine/render/GLProgramState.h"

EffectShockWave* EffectShockWave::createEffectShockWave() {
    return engine::create<EffectShockWave>();
}

bool EffectShockWave::init() {
    scheduleUpdate();
    return EffectNode::init();
}

void EffectShockWave::setupUniforms() {
    ShockWaveNode::setupUniforms();
    if (engine::GLProgramState* const state = getGLProgramState()) {
        // The centre is passed relative to the offset: (300, 200) with an offset of (100, 50)
        // becomes (200, 150).
        state->setUniformVec2("center", center_ - vertOffset_);
        state->setUniformVec2("vertOffset", vertOffset_);
    }
}
