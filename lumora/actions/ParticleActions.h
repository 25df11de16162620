#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"
#include "engine_ext/particle/PyrelEngineParticleSystem.h"

namespace lumora {

/// Accessors for a particle system setting and its variance, packed into a Vec2 as x and y.
template <auto getValue, auto getVariance, auto setValue, auto setVariance>
struct ParticleSetting {
    static engine::Vec2 get(const PyrelEngineParticleSystem& system) {
        return {(system.*getValue)(), (system.*getVariance)()};
    }
    static void set(PyrelEngineParticleSystem& system, engine::Vec2 pair) {
        (system.*setValue)(pair.x);
        (system.*setVariance)(pair.y);
    }
};

/// Accessors for a particle system setting that is a vector.
template <auto getVector, auto setVector>
struct ParticleVector {
    static engine::Vec2 get(const PyrelEngineParticleSystem& system) { return (system.*getVector)(); }
    static void set(PyrelEngineParticleSystem& system, engine::Vec2 vector) { (system.*setVector)(vector); }
};

/// Interpolates a particle system setting from its current value to `end`. Does nothing on other nodes.
template <typename Setting>
class ParticleSettingTo : public engine::ActionInterval {
public:
    static ParticleSettingTo* create(float duration, engine::Vec2 end) {
        return engine::createWith<ParticleSettingTo>(&ParticleSettingTo::initWithDuration, duration, end);
    }
    bool initWithDuration(float duration, engine::Vec2 end) {
        end_ = end;
        return ActionInterval::initWithDuration(duration);
    }
    ParticleSettingTo* clone() const override { return create(duration_, end_); }

    /// Applies the setting immediately, without an action.
    static void set(engine::Node* node, engine::Vec2 pair) {
        if (PyrelEngineParticleSystem* const system = dynamic_cast<PyrelEngineParticleSystem*>(node))
            Setting::set(*system, pair);
    }

    void startWithTarget(engine::Node* target) override {
        ActionInterval::startWithTarget(target);
        if (const auto* const system = dynamic_cast<const PyrelEngineParticleSystem*>(target))
            start_ = Setting::get(*system);
    }
    void update(float progress) override { set(target_, progress == 1 ? end_ : start_.lerp(end_, progress)); }

private:
    engine::Vec2 start_;
    engine::Vec2 end_;
};

using Particles = PyrelEngineParticleSystem;
using ORVParticlePosVarTo = ParticleSettingTo<ParticleVector<&Particles::getPosVar, &Particles::setPosVar>>;
using ORVGravityTo = ParticleSettingTo<ParticleVector<&Particles::getGravity, &Particles::setGravity>>;
using ORVParticleSpeedTo = ParticleSettingTo<ParticleSetting<&Particles::getSpeed, &Particles::getSpeedVar,
                                                             &Particles::setSpeed, &Particles::setSpeedVar>>;
using ORVParticleLifeTo = ParticleSettingTo<ParticleSetting<&Particles::getLife, &Particles::getLifeVar,
                                                            &Particles::setLife, &Particles::setLifeVar>>;
using ORVParticleStartSizeTo =
    ParticleSettingTo<ParticleSetting<&Particles::getStartSize, &Particles::getStartSizeVar,
                                      &Particles::setStartSize, &Particles::setStartSizeVar>>;
using ORVParticleEndSizeTo =
    ParticleSettingTo<ParticleSetting<&Particles::getEndSize, &Particles::getEndSizeVar,
                                      &Particles::setEndSize, &Particles::setEndSizeVar>>;
using ORVParticleStartSpinTo =
    ParticleSettingTo<ParticleSetting<&Particles::getStartSpin, &Particles::getStartSpinVar,
                                      &Particles::setStartSpin, &Particles::setStartSpinVar>>;
using ORVParticleEndSpinTo =
    ParticleSettingTo<ParticleSetting<&Particles::getEndSpin, &Particles::getEndSpinVar,
                                      &Particles::setEndSpin, &Particles::setEndSpinVar>>;
using ORVParticleAngleTo = ParticleSettingTo<ParticleSetting<&Particles::getAngle, &Particles::getAngleVar,
                                                             &Particles::setAngle, &Particles::setAngleVar>>;
using ORVParticleTangentialAccelTo =
    ParticleSettingTo<ParticleSetting<&Particles::getTangentialAccel, &Particles::getTangentialAccelVar,
                                      &Particles::setTangentialAccel, &Particles::setTangentialAccelVar>>;
using ORVParticleRadialAccelTo =
    ParticleSettingTo<ParticleSetting<&Particles::getRadialAccel, &Particles::getRadialAccelVar,
                                      &Particles::setRadialAccel, &Particles::setRadialAccelVar>>;
using ORVParticleStartRadiusTo =
    ParticleSettingTo<ParticleSetting<&Particles::getStartRadius, &Particles::getStartRadiusVar,
                                      &Particles::setStartRadius, &Particles::setStartRadiusVar>>;
using ORVParticleEndRadiusTo =
    ParticleSettingTo<ParticleSetting<&Particles::getEndRadius, &Particles::getEndRadiusVar,
                                      &Particles::setEndRadius, &Particles::setEndRadiusVar>>;
using ORVParticleRotatePerSecondTo =
    ParticleSettingTo<ParticleSetting<&Particles::getRotatePerSecond, &Particles::getRotatePerSecondVar,
                                      &Particles::setRotatePerSecond, &Particles::setRotatePerSecondVar>>;

}  // namespace lumora
