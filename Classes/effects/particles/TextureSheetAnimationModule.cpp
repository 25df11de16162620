/*
 * Cuts a tile sheet into sprite frames when the module is enabled and hands them, in tile order,
 * to the quad particle system that owns it; disabling takes none back.
 */
#include "Classes/effects/particles/TextureSheetAnimationModule.h"

#include <algorithm>

#include "Classes/effects/particles/PyrelParticleSystemQuad.h"

using namespace engine;

void TextureSheetAnimationModule::onEnable(bool enable) {
    auto* const system = dynamic_cast<PyrelParticleSystemQuad*>(owner.get());
    if (!enable || !system)
        return;
    // The system ignores frames past its limit, so none are cut beyond it.
    for (int i = 0; i < std::min(tileCount, PyrelParticleSystemQuad::maxFrames); i++)
        system->addSpriteFrame(generateSpriteFrame(i));
}

SpriteFrame* TextureSheetAnimationModule::generateSpriteFrame(int index) const {
    if (!texture)
        return nullptr;
    // With 4 tiles across, 2 down and first tile 3, index 2 is tile 5: column 1, in row 1 when
    // counting from the top and row 0 when counting from the bottom. The 64-bit sum cannot
    // overflow.
    const int64_t tile = int64_t{firstTile} + index;
    const int64_t fullRows = tilesAcross == 0 ? 0 : tile / tilesAcross;
    const int64_t column = tile - fullRows * tilesAcross;
    const int64_t row = startsAtTop ? fullRows : int64_t{tilesDown} - 1 - fullRows;
    const Size size = getTileSize();
    const Vec2 corner(size.width * static_cast<float>(column), size.height * static_cast<float>(row));
    return SpriteFrame::createWithTexture(texture.get(), {corner, size}, false, {},
                                          texture->getContentSize());
}

Size TextureSheetAnimationModule::getTileSize() const {
    if (!texture || tilesAcross == 0 || tilesDown == 0)
        return {};
    const Size sheet = texture->getContentSize();
    return {sheet.width / static_cast<float>(tilesAcross), sheet.height / static_cast<float>(tilesDown)};
}
