/*
 * Builds effects and sets their starting values, so that callers need not know the setters. Both
 * kinds of shock wave pass through setUp(), which works on their common base ShockWaveNode; only
 * the global one is also started here.
 */
#include "Classes/effects/visual/shaders/EffectFactory.h"

#include "Classes/effects/visual/shaders/EffectShockWave.h"
#include "Classes/effects/visual/shaders/EffectShockWaveGlobal.h"
#include "Classes/effects/visual/shaders/ShinyEffect.h"
#include "Classes/effects/visual/shaders/WaterWave.h"

using engine::Vec2;
using engine::Vec3;

namespace {

// Takes a reference, so the wave must exist before the call.
void setUp(ShockWaveNode& wave, const Vec2& center, float maxRadius, float speed, int repeat, bool decay,
           const Vec3& params) {
    wave.setShockParam(params);
    wave.setMaxRadius(maxRadius);
    wave.setSpeed(speed);
    wave.setCenter(center);
    wave.setDecay(decay);
    wave.setRepeat(repeat);
}

}  // namespace

ShinyEffect* EffectFactory::createShinyEffect(engine::Sprite* sprite) {
    return ShinyEffect::create(sprite);
}

engine::RefPtr<WaterWave> EffectFactory::createWaterWave() {
    engine::RefPtr<WaterWave> wave = WaterWave::createWaterWave();
    // The wave may be null, in which case the null pointer is passed on to the caller. An alpha of
    // 0.5 makes it half transparent.
    if (wave)
        wave->setColor(engine::Color4F{1, 1, 1, 0.5f});
    return wave;
}

EffectShockWave* EffectFactory::creatShockWave(const Vec2& center, float maxRadius, float speed, int repeat,
                                               bool decay, const Vec3& params) {
    EffectShockWave* const wave = EffectShockWave::createEffectShockWave();
    setUp(*wave, center, maxRadius, speed, repeat, decay, params);
    return wave;
}

EffectShockWaveGlobal* EffectFactory::creatShockWaveGlobal(engine::Node* node, const Vec2& center,
                                                           float maxRadius, float speed, int repeat,
                                                           bool decay, const Vec3& params) {
    EffectShockWaveGlobal* const wave = EffectShockWaveGlobal::createEffectShockWave(node);
    setUp(*wave, center, maxRadius, speed, repeat, decay, params);
    // Comes last, so that the wave starts with its centre, speed and other values already set.
    wave->startShockWave();
    return wave;
}
