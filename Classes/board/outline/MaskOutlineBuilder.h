#pragma once

#include <optional>
#include <string>

#include "Classes/board/outline/Game9PalacesFactory.h"
#include "Classes/board/outline/OutlineBuilder.h"

namespace engine {
class RenderTexture;
}

namespace PALACE_TALDRIN {

/// An outline that can be drawn straight into a render texture. The tutorial cuts cells out of its shade with
/// it.
class Game9PalacesConstruct : public OutlineBuilder {
public:
    using PositionFunc = std::function<engine::Vec2(const Cell& cell, const engine::Vec2& offset)>;

    /// Creates a builder that the release pool owns, or returns null if a picture cannot be loaded. Unlike in
    /// the board's outlines, `first` is the island and `second` the hole.
    static Game9PalacesConstruct* create(const std::string& first, const std::string& second, bool framed);
    /// These forget all pieces and change the pictures. A failure returns false and keeps the old pictures.
    bool init(const std::string& first, const std::string& second);
    bool init(const Game9PalacesFactory& factory);

    /// Sets where buildInRender() draws the piece that lies at `offset` from the centre of a cell. The
    /// default is that point of the board.
    void setPositionFunc(PositionFunc function) { positionFunc_ = std::move(function); }
    /// Sets how buildInRender() blends the pieces.
    void setBlendFunc(engine::BlendFunc blend) { blend_ = blend; }
    /// Adds two nodes to `parent`, which receive the first and the second picture's pieces from build().
    void setLayer(engine::Node* parent, int zOrder);

    /// Draws the outline and forgets its pieces. Call it between the texture's begin() and end().
    void buildInRender(engine::RenderTexture* texture);
    /// Forgets the pieces that touch a cell and fades them out within `duration` + `delay` seconds.
    void disappear(const Cell& cell, float duration, float delay);

private:
    using OutlineBuilder::OutlineBuilder;

    GamePalace* placePiece(const Cell& cell, PALACES_POS position, const engine::Vec2& offset) override;

    std::optional<Game9PalacesFactory> factory_;
    PositionFunc positionFunc_;
    engine::BlendFunc blend_ = engine::BlendFunc::nonPremultiplied;
    bool rendering_ = false;
    engine::WeakPtr<engine::Node> islandLayer_;
    engine::WeakPtr<engine::Node> holeLayer_;
};

}  // namespace PALACE_TALDRIN
