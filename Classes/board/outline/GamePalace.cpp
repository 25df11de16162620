/*
 * Makes single outline pieces and lets them show a moving light. Its position is one static
 * fraction, which Game9PalacesConstruct::update() sets and each lit piece hands to its shader.
 */
#include "Classes/board/outline/GamePalace.h"

#include "engine/render/GLProgramState.h"
#include "engine/render/Gl.h"

GamePalace* GamePalace::createWithTexture(engine::Texture* texture, const engine::Rect& rect) {
    return engine::createWith<GamePalace>(&GamePalace::initWithTexture, texture, rect);
}

void GamePalace::startFlashLight() {
    if (blend_ == engine::BlendFunc{GL_ONE, GL_ONE})
        return;
    if (auto* light = engine::GLProgramState::getOrCreateWithGLProgramName("light")) {
        setGLProgramState(light);
        // Without this, update() would not run and the light would stand still.
        scheduleUpdate();
    }
}

void GamePalace::update(float /*dt*/) {
    if (auto* state = getGLProgramState())
        state->setUniformFloat("u_flash_time", _tFlashFract);
}
