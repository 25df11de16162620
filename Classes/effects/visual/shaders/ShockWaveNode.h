#pragma once

#include "Classes/effects/visual/shaders/EffectNode.h"

/// What the two shock wave effects share: a ring that grows from a centre to a maximum radius, once or
/// several times. A new one repeats forever. Set up the wave first and call setRepeat() last.
class ShockWaveNode : public EffectNode {
public:
    /// Sets the centre, in world points.
    void setCenter(const engine::Vec2& center) { center_ = center; }
    /// Sets the speed, in points per second, of the running wave and the one that later waves start with.
    void setSpeed(float speed) { current_.speed = initial_.speed = speed; }
    /// Sets the radius at which a wave ends.
    void setMaxRadius(float radius) { maxRadius_ = radius; }
    float getCurrentRadius() const { return radius_; }
    /// Sets whether a wave slows down and weakens as it grows, which it does by default.
    void setDecay(bool decay) { decay_ = decay; }
    /// Sets the shader's "shockParams" for the running wave and those that later waves start with.
    void setShockParam(const engine::Vec3& params) { current_.params = initial_.params = params; }
    const engine::Vec3& getShockParam() const { return current_.params; }

    /// Starts over with `count` waves. A negative count repeats forever, and 0 switches the effect off.
    void setRepeat(int count);
    /// Returns whether the last wave has ended.
    bool isFinished() const { return finished_; }

    void update(float dt) override;
    void setupUniforms() override;

    std::string getVertName() const override { return "shockwave.vert"; }

protected:
    /// Is called after the last wave, when the effect is already switched off. It may destroy the effect.
    virtual void onLastWaveEnded() = 0;

    engine::Vec2 center_;

private:
    /// The values that decay.
    struct Force {
        float speed = 100;
        engine::Vec3 params;
    };

    void endWave();

    Force initial_;
    Force current_;
    float radius_ = 0;
    float maxRadius_ = 1;
    /// Negative to repeat forever.
    int wavesLeft_ = -1;
    bool finished_ = false;
    bool decay_ = true;
};
