#pragma once

#include <vector>

#include "Classes/effects/visual/shaders/ShockWaveNode.h"
#include "engine/base/WeakPtr.h"

namespace engine {
class Sprite;
}

/// A shock wave that the board's pieces draw themselves: while it runs, the sprites that are children of a
/// piece use its program. It needs no holder. Add it to the scene, which it leaves after its last wave.
class EffectShockWaveGlobal : public ShockWaveNode {
public:
    /// Creates the effect. The wave always runs on the board, whatever node is passed here or below.
    static EffectShockWaveGlobal* createEffectShockWave(engine::Node* node);

    void startShockWave();
    void stopShockWave();

    /// Gives the wave's program to the sprites of the pieces that are on the board now.
    void setWaveProgram(engine::Node* node);
    /// Gives those sprites the default program again, even if their piece has left the board.
    void resetProgram(engine::Node* node);

    std::string getFragName() const override { return "shockwaveGlobal.frag"; }
    std::string getCachedFragKey() const override { return "shockwaveGlobal"; }

protected:
    EffectShockWaveGlobal() = default;
    /// Resets the sprites if the wave is still running.
    ~EffectShockWaveGlobal() override;

    void onLastWaveEnded() override;

private:
    void addSprite(engine::Sprite* sprite);

    std::vector<engine::WeakPtr<engine::Sprite>> sprites_;
};
