#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/texture/Texture.h"
#include "engine_ext/oparticle/ParticleQuadVertexInfo.h"
#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace engine {
class SpriteFrame;
}

namespace OPX {

class ParticleSystemParticles;

/// Animates the pictures of the particles over their lives.
class UVModule : public ParticleSystemModule {
public:
    /// The values of `mode`: the pictures are equal tiles of the texture, or sprite frames.
    enum Mode : int32_t { grid = 0, frameNames = 1 };
    /// The values of `animationType`.
    enum AnimationType : int32_t { wholeSheet = 0, singleRow = 1 };

    /// Sets how far the particles [from, to) are through the animation. Multiplied by the number of pictures,
    /// that is the index of a particle's picture. It is normally below 1, but not always.
    void Update(const ParticleSystemParticles& particles, std::vector<float>& sheetIndex, size_t from,
                size_t to) const;

    /// Fills `frames` with the sprite frames of frame-name mode, if their names have changed. They all have
    /// the same texture, which is getFramesTexture() then. Frames that are not loaded are left out. If
    /// several sprite sheets have the frames, those of `sheet` are used.
    void RefreshFrames(std::vector<OPX_PARTICLEQUAD_VERTEX_INFO>& frames, const std::string& sheet = "");
    /// Returns the texture of the frames in frame-name mode, or null if there are none.
    engine::Texture* getFramesTexture() const;

    /// Returns the columns and rows of the sheet, at least 1 each.
    void GetNumTiles(int& tilesX, int& tilesY) const;

    int32_t mode = grid;
    /// The place in the animation, from 0 to 1, over the particle's life.
    MinMaxCurve frameOverTime;
    int32_t tilesX = 1;
    int32_t tilesY = 1;
    int32_t animationType = wholeSheet;
    /// The row of a single-row animation.
    int32_t rowIndex = 0;
    /// How often the animation plays in a particle's life.
    float cycles = 1;
    /// Whether each particle has a random row instead.
    bool randomRow = true;

    /// The sprite frames are named by the prefix, a number from the start to the end index, and ".png".
    /// Whoever changes one of the three sets `framesDirty`.
    std::string frameNamePrefix;
    int32_t frameStartIndex = 0;
    int32_t frameEndIndex = 0;
    bool framesDirty = true;

private:
    std::vector<const engine::SpriteFrame*> findFrames(const std::string& sheet) const;

    engine::RefPtr<engine::Texture> framesTexture_;
};

}  // namespace OPX
