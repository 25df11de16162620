/*
 * Creates sprites and scenes that need no null check, and shows brief effects that clean up after
 * themselves. An effect is added to its layer and started, and a timer on the effect's own node
 * removes it, so the caller has nothing to keep or delete.
 */
#include "Classes/effects/BoardEffects.h"

#include "Classes/board/LevelScreen.h"
#include "Classes/effects/particles/PyrelParticleSystemQuad.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/particle/ParticleEmitter.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

void cascadeOpacity(Node* node) {
    // Opacity passes through a node only if this is enabled on it, so one node left out would keep
    // everything below it opaque. Children added later are not covered.
    node->setCascadeOpacityEnabled(true);
    for (Node* const child : node->getChildren())
        cascadeOpacity(child);
}

}  // namespace

Sprite* createSprite(const std::string& frame) {
    Sprite* const sprite = Sprite::create();
    sprite->setSpriteFrame(frame);
    return sprite;
}

QCoreLayer* createFadingScene(const std::string& file) {
    QCoreLayer* const layer = QCoreLayer::Layer(file);
    // The substitute lets callers such as TileObjPaper::initUI() add the result and play timelines
    // on it without a check.
    if (!layer)
        return create<QCoreLayer>();
    cascadeOpacity(layer);
    return layer;
}

void restartParticles(Node* node) {
    if (auto* const particles = dynamic_cast<ParticleEmitter*>(node))
        particles->resetSystem();
    for (Node* const child : node->getChildren())
        restartParticles(child);
}

void playEffectOnce(QCoreLayer* effect, const std::string& timeline, const Vec2& position, int zOrder) {
    if (!effect)
        return;
    effect->setPosition(position);
    game::_lyGame->getLyEfx()->addChild(effect, zOrder);
    // An effect from a pool may come back with its particle systems run out, and playing the
    // timeline alone need not start them again.
    restartParticles(effect);
    effect->iPlayAnim(timeline);
    // A timer, rather than the timeline's completion, so that an effect without that timeline goes too.
    effect->scheduleOnce([effect](float) { effect->removeFromParent(); }, effect->iAnimTime(timeline),
                         "GameCandyNormal_showDeadEfx");
}

void playParticles(const std::string& file, Node* layer, const Vec2& position, float rotation) {
    constexpr float lifeSeconds = 4;
    Node* const system = PyrelParticleSystemQuad::createTextured(file);
    if (!system)
        return;
    system->setPosition(position);
    system->setRotation(rotation);
    layer->addChild(system);
    system->scheduleOnce([system](float) { system->removeFromParent(); }, lifeSeconds, "tP1-remove");
}

FiniteTimeAction* createPullIn(const Vec2& start, const Vec2& end) {
    constexpr float windUpPerCell = 15;
    constexpr float windUpSeconds = 0.13f;
    constexpr float dartSeconds = 0.17f;
    // Dividing by the cell size turns the distance into cells, and the piece backs away by 15
    // units for each. From 2 cells away it first moves 30 units away from `end`. Both moves
    // together take 0.3 seconds.
    const Vec2 windUp = start + (start - end) * (windUpPerCell / board::cellSize);
    return Sequence::create(
        {MoveTo::create(windUpSeconds, windUp), EaseIn::create(MoveTo::create(dartSeconds, end), 2.5f)});
}

void playHitSound(const std::string& name, float delay) {
    constexpr int minIntervalMs = 100;
    // A delay of 0 or less plays the sound at once. The minimum interval of 100 ms goes along in
    // both cases.
    if (delay > 0)
        CtlAudioMgr::getInstance()->playEffectForDelay(name, minIntervalMs, delay);
    else
        CtlAudioMgr::getInstance()->playEffect(name, minIntervalMs);
}
