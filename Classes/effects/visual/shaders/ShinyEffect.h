#pragma once

#include <cstdint>

#include "Classes/effects/visual/shaders/EffectNode.h"
#include "engine/base/WeakPtr.h"

namespace engine {
class Sprite;
}

/// Sweeps a band of light across a sprite every few seconds, for as long as this node is in the scene. It
/// needs no holder. A sprite that is blended with (ONE, ONE) is left alone.
class ShinyEffect : public EffectNode {
public:
    /// Creates the effect. It does not retain `sprite`, and switches itself off once there is none.
    static ShinyEffect* create(engine::Sprite* sprite);

    /// Sets the seconds from one shine to the next, 5 by default.
    void SetDuration(float seconds) { interval_ = seconds; }
    /// Starts a shine now.
    void SetShinyState();
    /// Ends the running shine, and gives the sprite the default program.
    void SetNormalState();

    void update(float dt) override;

    std::string getFragName() const override { return "shinyEffect.fsh"; }
    std::string getVertName() const override { return "shinyEffect.vsh"; }
    std::string getCachedFragKey() const override { return "shinyEffect"; }

protected:
    explicit ShinyEffect(engine::Sprite* sprite);
    /// Ends a shine that is still running.
    ~ShinyEffect() override;

private:
    engine::GLProgramState* createShineState() const;

    engine::WeakPtr<engine::Sprite> sprite_;
    int64_t lastShineMilliseconds_;
    float interval_ = 5;
    /// Where the band is. It crosses the sprite between 0 and about 1.5.
    float offset_ = 2;
    bool shining_ = false;
};
