#pragma once

#include "Classes/effects/particles/ParticleSystemModule.h"
#include "engine/texture/SpriteFrame.h"

/// Cuts a picture into equal tiles, which become the sprite frames of its owner's particles.
class TextureSheetAnimationModule : public ParticleSystemModule {
public:
    TextureSheetAnimationModule() : ParticleSystemModule(ParticleSystemModuleFlag::textureSheetAnimation) {}

    /// Adds the tiles to the owner's frames, if the owner is a PyrelParticleSystemQuad.
    void onEnable(bool enable) override;

    /// Returns the tile that comes `index` after the first one, owned by the release pool, or null if there
    /// is no texture. Its untrimmed size is that of the whole sheet, so a tile covers only its share of a
    /// particle's size.
    engine::SpriteFrame* generateSpriteFrame(int index) const;
    /// Returns the size of a tile in points, which is zero if there is no texture or no tile.
    engine::Size getTileSize() const;

    engine::RefPtr<engine::Texture> texture;
    int tilesAcross = 0;
    int tilesDown = 0;
    int firstTile = 0;
    int tileCount = 0;
    /// Tiles are counted from left to right, starting in the top row if this is set and else in the bottom
    /// row.
    bool startsAtTop = false;
    /// If false, every particle starts with the first tile.
    bool useRandomStartFrame = false;
};
