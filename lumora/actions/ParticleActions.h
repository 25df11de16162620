#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"
#include "engine/particle/ParticleSystem.h"
#include "engine_ext/particle/PyrelEngineParticleSystem.h"

namespace lumora {

/// Accessors for a particle system setting and its variance, packed into a Vec2 as x and y.
template <auto getValue, auto getVariance, auto setValue, auto setVariance>
struct ParticleSetting {
    static engine::Vec2 get(const engine::ParticleEmitter& system) {
        return {(system.*getValue)(), (system.*getVariance)()};
    }
    static void set(engine::ParticleEmitter& system, engine::Vec2 pair) {
        (system.*setValue)(pair.x);
        (system.*setVariance)(pair.y);
    }
};

/// Accessors for a particle system setting that is a vector.
template <auto getVector, auto setVector>
struct ParticleVector {
    static engine::Vec2 get(const engine::ParticleEmitter& system) { return (system.*getVector)(); }
    static void set(engine::ParticleEmitter& system, engine::Vec2 vector) { (system.*setVector)(vector); }
};

/// Interpolates a setting of a particle system of class `System` from its current value to `end`. Does
/// nothing on other nodes.
template <typename System, typename Setting>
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
        if (System* const system = dynamic_cast<System*>(node))
            Setting::set(*system, pair);
    }

    void startWithTarget(engine::Node* target) override {
        ActionInterval::startWithTarget(target);
        if (const auto* const system = dynamic_cast<const System*>(target))
            start_ = Setting::get(*system);
    }
    void update(float progress) override { set(target_, progress == 1 ? end_ : start_.lerp(end_, progress)); }

private:
    engine::Vec2 start_;
    engine::Vec2 end_;
};

/// The settings that timelines animate.
namespace particle {

using Emitter = engine::ParticleEmitter;
using PosVar = ParticleVector<&Emitter::getPosVar, &Emitter::setPosVar>;
using Gravity = ParticleVector<&Emitter::getGravity, &Emitter::setGravity>;
using Speed =
    ParticleSetting<&Emitter::getSpeed, &Emitter::getSpeedVar, &Emitter::setSpeed, &Emitter::setSpeedVar>;
using Life =
    ParticleSetting<&Emitter::getLife, &Emitter::getLifeVar, &Emitter::setLife, &Emitter::setLifeVar>;
using StartSize = ParticleSetting<&Emitter::getStartSize, &Emitter::getStartSizeVar, &Emitter::setStartSize,
                                  &Emitter::setStartSizeVar>;
using EndSize = ParticleSetting<&Emitter::getEndSize, &Emitter::getEndSizeVar, &Emitter::setEndSize,
                                &Emitter::setEndSizeVar>;
using StartSpin = ParticleSetting<&Emitter::getStartSpin, &Emitter::getStartSpinVar, &Emitter::setStartSpin,
                                  &Emitter::setStartSpinVar>;
using EndSpin = ParticleSetting<&Emitter::getEndSpin, &Emitter::getEndSpinVar, &Emitter::setEndSpin,
                                &Emitter::setEndSpinVar>;
using Angle =
    ParticleSetting<&Emitter::getAngle, &Emitter::getAngleVar, &Emitter::setAngle, &Emitter::setAngleVar>;
using TangentialAccel = ParticleSetting<&Emitter::getTangentialAccel, &Emitter::getTangentialAccelVar,
                                        &Emitter::setTangentialAccel, &Emitter::setTangentialAccelVar>;
using RadialAccel = ParticleSetting<&Emitter::getRadialAccel, &Emitter::getRadialAccelVar,
                                    &Emitter::setRadialAccel, &Emitter::setRadialAccelVar>;
using StartRadius = ParticleSetting<&Emitter::getStartRadius, &Emitter::getStartRadiusVar,
                                    &Emitter::setStartRadius, &Emitter::setStartRadiusVar>;
using EndRadius = ParticleSetting<&Emitter::getEndRadius, &Emitter::getEndRadiusVar, &Emitter::setEndRadius,
                                  &Emitter::setEndRadiusVar>;
using RotatePerSecond = ParticleSetting<&Emitter::getRotatePerSecond, &Emitter::getRotatePerSecondVar,
                                        &Emitter::setRotatePerSecond, &Emitter::setRotatePerSecondVar>;

}  // namespace particle

using ORVParticlePosVarTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::PosVar>;
using ORVGravityTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::Gravity>;
using ORVParticleSpeedTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::Speed>;
using ORVParticleLifeTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::Life>;
using ORVParticleStartSizeTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::StartSize>;
using ORVParticleEndSizeTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::EndSize>;
using ORVParticleStartSpinTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::StartSpin>;
using ORVParticleEndSpinTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::EndSpin>;
using ORVParticleAngleTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::Angle>;
using ORVParticleTangentialAccelTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::TangentialAccel>;
using ORVParticleRadialAccelTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::RadialAccel>;
using ORVParticleStartRadiusTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::StartRadius>;
using ORVParticleEndRadiusTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::EndRadius>;
using ORVParticleRotatePerSecondTo = ParticleSettingTo<PyrelEngineParticleSystem, particle::RotatePerSecond>;

// The same for the timelines of binary scenes.
using BinParticlePosVarTo = ParticleSettingTo<engine::ParticleSystem, particle::PosVar>;
using BinGravityTo = ParticleSettingTo<engine::ParticleSystem, particle::Gravity>;
using BinParticleSpeedTo = ParticleSettingTo<engine::ParticleSystem, particle::Speed>;
using BinParticleLifeTo = ParticleSettingTo<engine::ParticleSystem, particle::Life>;
using BinParticleStartSizeTo = ParticleSettingTo<engine::ParticleSystem, particle::StartSize>;
using BinParticleEndSizeTo = ParticleSettingTo<engine::ParticleSystem, particle::EndSize>;
using BinParticleStartSpinTo = ParticleSettingTo<engine::ParticleSystem, particle::StartSpin>;
using BinParticleEndSpinTo = ParticleSettingTo<engine::ParticleSystem, particle::EndSpin>;
using BinParticleAngleTo = ParticleSettingTo<engine::ParticleSystem, particle::Angle>;
using BinParticleTangentialAccelTo = ParticleSettingTo<engine::ParticleSystem, particle::TangentialAccel>;
using BinParticleRadialAccelTo = ParticleSettingTo<engine::ParticleSystem, particle::RadialAccel>;
using BinParticleStartRadiusTo = ParticleSettingTo<engine::ParticleSystem, particle::StartRadius>;
using BinParticleEndRadiusTo = ParticleSettingTo<engine::ParticleSystem, particle::EndRadius>;
using BinParticleRotatePerSecondTo = ParticleSettingTo<engine::ParticleSystem, particle::RotatePerSecond>;

}  // namespace lumora
