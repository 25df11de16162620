/*
 * Lets a shock wave run across the board by giving the sprites of its pieces one shared program
 * state. startShockWave() collects the sprites through the grid map, and a timer on each sprite
 * copies the growing radius into that state. The list holds weak references, since a sprite may be
 * destroyed while the wave runs. Stopping, the end of the last wave and the destructor all go
 * through resetProgram(), because the timers capture this effect and must not outlive it.
 */
#include "Classes/effects/visual/shaders/EffectShockWaveGlobal.h"

#include <utility>

#include "Classes/board/CtlGridMap.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/render/GLProgramState.h"
#include "engine/sprite/Sprite.h"

using engine::Node;
using engine::Sprite;

namespace {

constexpr const char* radiusTimer = "update_globalwave";

}  // namespace

EffectShockWaveGlobal* EffectShockWaveGlobal::createEffectShockWave(Node*) {
    auto* const wave = new EffectShockWaveGlobal();
    wave->scheduleUpdate();
    return engine::poolIfInitialised(wave, wave->init());
}

EffectShockWaveGlobal::~EffectShockWaveGlobal() {
    resetProgram(nullptr);
}

void EffectShockWaveGlobal::startShockWave() {
    setWaveProgram(nullptr);
    setEffectEnable(true);
}

// The radius stays where it is, so unless setRepeat() is called in between, a later start goes on
// from there.
void EffectShockWaveGlobal::stopShockWave() {
    setEffectEnable(false);
    resetProgram(nullptr);
}

void EffectShockWaveGlobal::onLastWaveEnded() {
    resetProgram(nullptr);
    // Comes last, because leaving the parent may destroy this effect.
    removeFromParent();
}

void EffectShockWaveGlobal::setWaveProgram(Node*) {
    if (!getGLProgramState())
        return;
    setupUniforms();
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        GameCandy* const piece = grid.getCandy();
        if (!piece)
            continue;
        for (Node* child : piece->getChildren()) {
            if (auto* const sprite = dynamic_cast<Sprite*>(child)) {
                piece->setUserObject(getGLProgramState()->getGLProgram());
                addSprite(sprite);
            }
        }
    }
}

void EffectShockWaveGlobal::addSprite(Sprite* sprite) {
    // All sprites share one program state, so that they are still drawn in one batch.
    sprite->setGLProgramState(getGLProgramState());
    // An earlier wave's timer would keep its callback. The destructor cancels this one.
    sprite->unschedule(radiusTimer);
    sprite->schedule(
        [this](float) { getGLProgramState()->setUniformFloat("currentRadius", getCurrentRadius()); },
        timerInterval, radiusTimer);
    sprites_.emplace_back(sprite);
}

void EffectShockWaveGlobal::resetProgram(Node*) {
    // The list is emptied as it is taken, so a second call finds nothing to reset.
    for (const engine::WeakPtr<Sprite>& sprite : std::exchange(sprites_, {})) {
        if (sprite) {
            sprite->unschedule(radiusTimer);
            sprite->setGLProgramState(nullptr);
        }
    }
}
