#pragma once

#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"

namespace engine {
class Node;
class Sprite;
}  // namespace engine

class EffectShockWave;
class EffectShockWaveGlobal;
class ShinyEffect;
class WaterWave;

/// Creates shader effects that are ready to use. The release pool owns those that are returned as raw
/// pointers.
class EffectFactory {
public:
    /// Returns a shine for `sprite`. Add it to the scene.
    static ShinyEffect* createShinyEffect(engine::Sprite* sprite);
    /// Returns a white, half transparent water wave, or null if it cannot be created. Add it to the scene.
    static engine::RefPtr<WaterWave> createWaterWave();

    /// Returns a shock wave to add to a CaptureNode or a LayerEffect. ShockWaveNode explains the arguments.
    static EffectShockWave* creatShockWave(const engine::Vec2& center, float maxRadius, float speed,
                                           int repeat, bool decay, const engine::Vec3& params);
    /// Returns a shock wave through the board's pieces that has already been started. Add it to the scene.
    static EffectShockWaveGlobal* creatShockWaveGlobal(engine::Node* node, const engine::Vec2& center,
                                                       float maxRadius, float speed, int repeat, bool decay,
                                                       const engine::Vec3& params);
};
