/*
 * Turns a particle's age into a place in a texture animation, and looks up the sprite frames that
 * such an animation can use. Update writes fractions rather than picture numbers, so it does not
 * depend on how many frames were found. RefreshFrames collects the frames through findFrames and
 * remembers their shared texture, so it has to run before getFramesTexture can return one.
 */
#include "engine_ext/oparticle/modules/UVModule.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

namespace {

// Two offsets give the frame curve and the row separate random numbers from one particle seed.
// They come out the same at each update, so a particle keeps its row.
constexpr uint32_t frameSeedOffset = 0x13740583;
constexpr uint32_t rowSeedOffset = 0xAF502044;

/// The most frames of an animation.
constexpr int maxFrames = 10'000;

}  // namespace

void UVModule::Update(const ParticleSystemParticles& particles, std::vector<float>& sheetIndex, size_t from,
                      size_t to) const {
    const int rows = std::max(tilesY, 1);
    for (size_t i = from; i < to; i++) {
        const uint32_t seed = particles.randomSeed[i];
        const float r = ParticleRandom(seed + frameSeedOffset).nextFloat();
        const float passes = cycles * Evaluate(frameOverTime, ageOf(particles, i), r);
        // Keeps the fraction of the current pass: 2 cycles at a curve value of 0.7 make 1.4 passes
        // and a place of 0.4.
        const float place = passes - std::floor(passes);
        if (animationType == wholeSheet) {
            sheetIndex[i] = place;
        } else if (animationType == singleRow) {
            const float draw = ParticleRandom(seed + rowSeedOffset).nextFloat();
            const int row = randomRow ? engine::cutToWhole(draw * static_cast<float>(rows), rows - 1)
                                      : std::clamp(rowIndex, 0, rows - 1);
            // Squeezes the place into the row's share of the sheet: row 2 of 4 at place 0.5 gives
            // 2.5 / 4 = 0.625.
            sheetIndex[i] = (static_cast<float>(row) + place) / static_cast<float>(rows);
        }
    }
}

void UVModule::RefreshFrames(std::vector<OPX_PARTICLEQUAD_VERTEX_INFO>& frames, const std::string& sheet) {
    const bool hasNames = !frameNamePrefix.empty() && frameStartIndex >= 0 && frameStartIndex < frameEndIndex;
    if (mode != frameNames || !framesDirty || !hasNames)
        return;
    // The sheet may be a merged page, which need not have all of them.
    std::vector<const engine::SpriteFrame*> found = findFrames(sheet);
    // A tie keeps the frames of `sheet`.
    if (std::vector<const engine::SpriteFrame*> others = findFrames(""); others.size() > found.size())
        found = std::move(others);
    frames.clear();
    for (const engine::SpriteFrame* const frame : found) {
        frames.push_back(OPX_PARTICLEQUAD_VERTEX_INFO::Create(frame->getTexture(), frame->getRectInPixels(),
                                                              frame->isRotated(), frame->getOffsetInPixels(),
                                                              frame->getOriginalSizeInPixels()));
        // The geometry code measures `left` leftwards from the centre and negates it itself.
        frames.back().left *= -1;
    }
    framesTexture_ = found.empty() ? nullptr : found.front()->getTexture();
    // Cleared even if nothing was found, so a later call searches again only after `framesDirty`
    // is set.
    framesDirty = false;
}

// Returns the frames that have the same texture as the first one.
std::vector<const engine::SpriteFrame*> UVModule::findFrames(const std::string& sheet) const {
    std::vector<const engine::SpriteFrame*> found;
    // Both ends count, so 1 to 8 gives 8 names. The limit is applied before adding 1, which keeps
    // the sum from overflowing.
    const int count = std::min(frameEndIndex - frameStartIndex, maxFrames - 1) + 1;
    for (int i = 0; i < count; i++) {
        const std::string name = frameNamePrefix + std::to_string(frameStartIndex + i) + ".png";
        const engine::SpriteFrame* const frame =
            engine::SpriteFrameCache::getInstance()->findSpriteFrameByName(name, sheet);
        if (frame && (found.empty() || frame->getTexture() == found.front()->getTexture()))
            found.push_back(frame);
    }
    return found;
}

engine::Texture* UVModule::getFramesTexture() const {
    return enabled && mode == frameNames ? framesTexture_.get() : nullptr;
}

void UVModule::GetNumTiles(int& tilesX, int& tilesY) const {
    tilesX = std::max(this->tilesX, 1);
    tilesY = std::max(this->tilesY, 1);
}

}  // namespace OPX
