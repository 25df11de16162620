#pragma once

#include "Classes/effects/visual/shaders/ShockWaveNode.h"

/// A shock wave that distorts the picture of its holder. It dispatches EVENT_EFFECTNODE_EXIT after its last
/// wave.
class EffectShockWave : public ShockWaveNode {
public:
    static EffectShockWave* createEffectShockWave();
    bool init() override;

    /// Sets the shader's "vertOffset". The shader is given the centre relative to this point.
    void setVertOffset(const engine::Vec2& offset) { vertOffset_ = offset; }

    void setupUniforms() override;

    std::string getFragName() const override { return "shockwave.frag"; }
    std::string getCachedFragKey() const override { return "shockwave"; }

protected:
    void onLastWaveEnded() override { exitEffect(); }

private:
    engine::Vec2 vertOffset_;
};
