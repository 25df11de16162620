/*
 * Moves the shreds of a loaded scene in straight lines. Loading collects the sprites, entering the
 * scene draws their velocities, and each update moves them on.
 */
#include "Classes/effects/clear/EfxPaperDie.h"

#include <string>

#include "Classes/game/OrvUtil.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

constexpr int shredCount = 11;

float randomSpeed() {
    constexpr int mostSteps = 30;
    constexpr int speedStep = 6;
    // Gives a multiple of 6 between -180 and 180, so 5 steps make 30 points per second.
    return static_cast<float>(OrvUtil::randomInt(-mostSteps, mostSteps) * speedStep);
}

}  // namespace

EfxPaperDie* EfxPaperDie::Layer() {
    // The cast also gives null if the scene's root is of another class.
    return dynamic_cast<EfxPaperDie*>(
        read("efx_die_Paper_1.lumora", {{"EfxPaperDie", adopt(new EfxPaperDieLoader())}}));
}

void EfxPaperDie::onNodeLoaded(Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    for (int number = 1; number <= shredCount; number++)
        shreds_.push_back({getMember<Sprite>(("b" + std::to_string(number)).c_str()), {}});
}

void EfxPaperDie::onEnter() {
    QCoreLayer::onEnter();
    for (Shred& shred : shreds_)
        shred.velocity = {randomSpeed(), randomSpeed()};
    scheduleUpdate();
}

void EfxPaperDie::update(float dt) {
    for (const Shred& shred : shreds_) {
        // Scaling by dt keeps the speed independent of the frame rate.
        if (shred.sprite)
            shred.sprite->setPosition(shred.sprite->getPosition() + shred.velocity * dt);
    }
}
