#pragma once

#include <cstdint>

#include "engine/sprite/Sprite.h"

/// The pieces of an outline, as they lie in two pictures of 3 x 3 pieces. The island shows a region of 2 x 2
/// cells with nothing around it, and the hole shows a gap of that size in a region. Each piece is centred on
/// a corner of a cell.
enum class PALACES_POS {
    islandTopLeft,
    islandTop,
    islandTopRight,
    islandLeft,
    islandCenter,
    islandRight,
    islandBottomLeft,
    islandBottom,
    islandBottomRight,
    holeTopLeft,
    holeTop,
    holeTopRight,
    holeLeft,
    holeCenter,
    holeRight,
    holeBottomLeft,
    holeBottom,
    holeBottomRight,
};

constexpr bool isIslandPiece(PALACES_POS position) {
    return position < PALACES_POS::holeTopLeft;
}

/// One piece of an outline.
class GamePalace : public engine::Sprite {
public:
    using Id = uint64_t;

    static GamePalace* createWithTexture(engine::Texture* texture, const engine::Rect& rect);

    /// Returns a number above zero that no other piece of this process has had.
    Id id() const { return id_; }
    void setPalacePosition(PALACES_POS position) { palacePosition_ = position; }
    PALACES_POS getPalacePosition() const { return palacePosition_; }

    /// Draws the piece with the program "light" from now on. Does nothing if the piece is drawn additively or
    /// there is no such program.
    void startFlashLight();
    /// Sets how far the light has moved across all pieces, from 0 to 1.
    static void setFlashFract(float fraction) { _tFlashFract = fraction; }
    static float getFlashFract() { return _tFlashFract; }

    void update(float dt) override;

private:
    static inline Id lastId_ = 0;
    static inline float _tFlashFract = 0;

    Id id_ = ++lastId_;
    PALACES_POS palacePosition_ = PALACES_POS::islandTopLeft;
};
