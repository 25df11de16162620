#pragma once

namespace OPX {

/// The base of the modules that a particle system is built from. The system calls a module only while it is
/// enabled.
///
/// The modules' operations take what they need of the following arguments, in this order: the settings
/// (const ParticleSystemReadOnlyState&), the run-time state (ParticleSystemState&), the particles
/// (ParticleSystemParticles&), the range of indices [from, to) as size_t, and the length of the step in
/// seconds.
class ParticleSystemModule {
public:
    bool enabled = false;

protected:
    ParticleSystemModule() = default;
    ~ParticleSystemModule() = default;
};

}  // namespace OPX
