#pragma once

#include <optional>
#include <string>

#include "Classes/board/outline/Game9PalacesFactory.h"
#include "Classes/board/outline/OutlineBuilder.h"

/// The border around a region of the board: the board itself, the snow, the boxes or the puzzle slots. Keep
/// it in a RefPtr, set its query and its layers, and build it. Then call playInAni() to show it.
class Game9PalacesConstruct : public OutlineBuilder {
public:
    /// Creates a builder that the release pool owns, or returns null if a picture cannot be loaded. `first`
    /// is the hole and `second` the island; see Game9PalacesFactory::load().
    static Game9PalacesConstruct* create(const std::string& first, const std::string& second, bool framed);
    /// Forgets all pieces and changes the pictures. Returns false, and keeps the old pictures, on failure.
    bool init(const std::string& first, const std::string& second);

    /// Sets the test for the cells that get the top variants of a single picture. Without one, none does.
    void setQueryIsTop(Query query) { isTop_ = std::move(query); }
    /// Sets the parents of the first and the second picture's pieces, which may be the same node, and the z
    /// order of the pieces. The layers are not retained.
    void setLayer(engine::Node* first, engine::Node* second, int zOrder);
    /// Sets the scale of the pieces that are made from now on.
    void setPalaceScale(float scale) { scale_ = scale; }

    /// Places all pieces and makes the layers transparent, with everything else that is on them.
    void build() override;
    /// Replaces all pieces, unless the level has been won or lost. The layers keep their opacity.
    void reBuild();
    void hiddenAllPalaces();

    /// Fades the layers in or out, for half a second from `delay` on.
    void playInAni(float delay);
    void playOutAni(float delay);

    // These fade the pieces that touch one cell. All times are in seconds.
    void palaceAppear(const Cell& cell, float fadeIn, float delay);
    void palaceDissapper(const Cell& cell, float fadeOut, float delay);
    /// Makes hidden pieces flash once.
    void palaceInOut(const Cell& cell, float fadeIn, float fadeOut, float delay);

    /// Moves the light of GamePalace::startFlashLight(). An owner that wants it calls this every frame.
    void update(float dt);

private:
    using OutlineBuilder::OutlineBuilder;

    GamePalace* placePiece(const Cell& cell, PALACES_POS position, const engine::Vec2& offset) override;
    bool usesTopVariant(const Cell& cell, PALACES_POS position) const;
    /// Returns each layer that still exists, once.
    std::vector<engine::RefPtr<engine::Node>> layers() const;

    std::optional<Game9PalacesFactory> factory_;
    Query isTop_;
    engine::WeakPtr<engine::Node> firstLayer_;
    engine::WeakPtr<engine::Node> secondLayer_;
    int zOrder_ = 1;
    float scale_ = 1;

    float flashClock_ = 0;
    /// When the light began to rest, or 0 while it moves.
    float flashStart_ = 0;
};
