#include "Classes/board/outline/Game9PalacesFactory.h"

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/TextureCache.h"

namespace {

/// A block of a picture has this many pieces across and down.
constexpr int side = 3;
/// A single picture has three blocks side by side.
enum Block { islandBlock, holeBlock, topBlock, blockCount };

/// Pixels left out around a piece. A screen pixel right on its border would otherwise show the next piece.
constexpr float inset = 0.125f;

struct Cut {
    int column;
    int row;
};

Cut cutInBlock(PALACES_POS position) {
    const int index = static_cast<int>(position) % (side * side);
    return {index % side, index / side};
}

Cut cutInSinglePicture(PALACES_POS position, bool top) {
    const auto [column, row] = cutInBlock(position);
    if (top && position <= PALACES_POS::islandTopRight)
        return {topBlock * side + column, 0};
    if (top && (position == PALACES_POS::holeBottomLeft || position == PALACES_POS::holeBottomRight))
        return {topBlock * side + column, 1};
    return {(isIslandPiece(position) ? islandBlock : holeBlock) * side + column, row};
}

engine::Texture* loadPicture(const std::string& name) {
    // The cache's stand-in for a missing picture makes no outline.
    if (!engine::FileUtils::getInstance()->isFileExist(name)) {
        engine::log("The outline picture %s is missing", name.c_str());
        return nullptr;
    }
    engine::Texture* texture = engine::Director::getInstance()->getTextureCache()->addImage(name);
    // Smoothing would blend the neighbouring pieces of the picture into a piece's borders.
    if (texture)
        texture->setAliasTexParameters();
    return texture;
}

}  // namespace

std::optional<Game9PalacesFactory> Game9PalacesFactory::load(const std::string& hole,
                                                             const std::string& island) {
    Game9PalacesFactory factory;
    factory.hole_ = loadPicture(hole);
    if (!island.empty())
        factory.island_ = loadPicture(island);
    if (!factory.hole_ || (!island.empty() && !factory.island_))
        return std::nullopt;
    return factory;
}

GamePalace* Game9PalacesFactory::getPalaces(PALACES_POS position, bool top) const {
    const bool two = hasTwoPictures();
    const Cut cut = two ? cutInBlock(position) : cutInSinglePicture(position, top);
    const engine::Size picture = hole_->getContentSizeInPixels();
    const float width = picture.width / static_cast<float>(two ? side : side * blockCount);
    const float height = picture.height / side;

    GamePalace* piece = GamePalace::createWithTexture(
        (two && isIslandPiece(position) ? island_ : hole_).get(),
        {width * static_cast<float>(cut.column) + inset, height * static_cast<float>(cut.row) + inset,
         width - 2 * inset, height - 2 * inset});
    piece->setContentSize({width, height});
    piece->setPalacePosition(position);
    return piece;
}
