#pragma once

#include "engine_ext/oparticle/OParticleSystem.h"
#include "tests/engine/EngineTest.h"

namespace OPX {

/// Returns the setting of a number that is constant.
inline MinMaxCurveData always(float value) {
    MinMaxCurveData data;
    data.scalar = value;
    return data;
}

/// Particle systems in a scene whose frames are stepped by hand.
class ParticleSystemTest : public engine::EngineTest {
protected:
    /// Returns a system whose particles start at its node and fly to the right at 100 units per second for a
    /// second. They are in the node's space. It emits nothing until a test sets a rate or a burst.
    static OParticleSystem* makeSystem() {
        OParticleSystem* const system = OParticleSystem::create();
        system->setRandomSeed(1);
        system->setShapeModuleEnabled(false);
        system->setInitialModuleSpeed(always(0));
        system->setVelocityModuleEnabled(true);
        system->setVelocityModuleXCurve(always(100));
        system->setVelocityModuleYCurve(always(0));
        system->setVelocityModuleZCurve(always(0));
        system->setEmissionModuleRate(always(0));
        return system;
    }
    OParticleSystem* addSystem() {
        OParticleSystem* const system = makeSystem();
        scene->addChild(system);
        return system;
    }

    /// Lets the system start `count` particles at the beginning of each cycle.
    static void setBurst(OParticleSystem* system, uint16_t count) {
        system->setEmissionModuleBurstData({{{0, count}}});
    }

    /// Returns the x coordinates of the particles, in ascending order.
    static std::vector<float> placesOf(OParticleSystem* system) {
        std::vector<float> places;
        for (const engine::Vec3 position : system->GetParticles().position)
            places.push_back(position.x);
        std::sort(places.begin(), places.end());
        return places;
    }
};

}  // namespace OPX
