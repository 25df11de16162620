#pragma once

#include "Classes/effects/visual/shaders/EffectNode.h"

/// Rings that spread over the picture as over water, and die down.
class Ripple : public EffectNode {
public:
    /// Creates an enabled ripple around a world point. `velocity` is in screen heights per second. The effect
    /// ends after `duration` seconds of its own time, which passes `timeScale` times as fast as the game's.
    static Ripple* createRipple(const engine::Vec2& center, float velocity, float duration, float timeScale);

    void update(float dt) override;
    void setupUniforms() override;

    std::string getFragName() const override { return "ripple.frag"; }
    std::string getVertName() const override { return "shockwave.vert"; }
    std::string getCachedFragKey() const override { return "ripple"; }

private:
    bool initRipple(const engine::Vec2& center, float velocity, float duration, float timeScale);

    float elapsed_ = 0;
    float duration_ = 0;
    float timeScale_ = 1;
};
