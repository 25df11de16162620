#pragma once

#include <cstdint>

#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/ParticleSystemSubEmitterData.h"

namespace OPX {

/// Makes a system a sub-emitter of its parent system: the parent's particles start its particles.
class SubEmitterModule : public ParticleSystemModule {
public:
    /// What the particles take over from the parent's particle, as bits of `inheritProperties`.
    enum Inherit : uint32_t {
        inheritColor = 1,
        inheritSize = 2,
        inheritRotation = 4,
        inheritLifetime = 8,
        inheritDuration = 16,
    };

    bool Inherits(Inherit property) const { return (inheritProperties & property) != 0; }
    void SetInherits(Inherit property, bool inherits) {
        inheritProperties = inherits ? inheritProperties | property : inheritProperties & ~property;
    }

    /// A ParticleSystemSubType. The system never emits if it is another value.
    int32_t subEmitterType = subTypeBirth;
    uint32_t inheritProperties = 0;
};

}  // namespace OPX
