#pragma once

#include <optional>
#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "engine/sprite/Sprite.h"

namespace engine {
class RenderTexture;
}

/// The shade of one tutorial step. It covers the level screen, except for some cells of the board and an
/// optional opening. Positions are in the level screen's coordinates, and it belongs at that screen's origin.
class TutorialMask : public engine::Sprite {
public:
    struct Opening {
        engine::Vec2 center;
        engine::Size size;
    };

    /// Returns a mask that the release pool owns, or null if its texture cannot be made. A level must be
    /// open.
    static TutorialMask* create(const std::vector<Cell>& litCells, const std::optional<Opening>& opening);

    /// Caches the pictures of all masks, so that the first one appears at once.
    static void preload();

    /// Returns the point at `offset`, in the board's points, from the centre of a cell.
    static engine::Vec2 getScreenPoint(const Cell& cell, const engine::Vec2& offset = {});

private:
    TutorialMask(std::vector<Cell> litCells, const std::optional<Opening>& opening);
    ~TutorialMask() override;

    bool init() override;
    bool isLit(const Cell& cell) const;
    void paint();
    void paintOutline() const;
    void paintDiagonals() const;

    const std::vector<Cell> litCells_;
    const std::optional<Opening> opening_;
    engine::RefPtr<engine::RenderTexture> canvas_;
};
