#pragma once

#include "engine/base/WeakPtr.h"

class PyrelParticleSystem;

/// The kinds of module. The values are the bits of a description's "moduleFlag".
enum class ParticleSystemModuleFlag { textureSheetAnimation = 2, noise = 8 };

/// An optional feature of a PyrelParticleSystem, which owns it.
class ParticleSystemModule {
public:
    explicit ParticleSystemModule(ParticleSystemModuleFlag flag) : flag(flag) {}
    virtual ~ParticleSystemModule() = default;

    /// Called once, with true, when the owner has applied its description.
    virtual void onEnable(bool /*enable*/) {}

    const ParticleSystemModuleFlag flag;
    /// Set by PyrelParticleSystem::addModule().
    engine::WeakPtr<PyrelParticleSystem> owner;
};
