#pragma once

#include "Classes/pieces/GameCandy.h"

/// Creates pieces from the codes that levels store.
///
/// A piece of several cells has a code for each. That of its top left cell creates it, with the bottom left
/// cell as its own. The others return the piece that the top left cell already holds.
class GameCandyFactory {
public:
    /// Which cell of a piece a code stands for.
    struct Part {
        /// The type of the live piece.
        CANDY_TYPE type;
        /// The number of cells along each side of the piece, or 0 if the code stands for no piece.
        int side = 1;
        /// The cell's place within the piece, from the top left.
        int column = 0;
        int row = 0;

        bool isAnchor() const { return column == 0 && row == side - 1; }
    };
    static Part getPart(CANDY_TYPE code, int data);

    /// Returns a piece of the type's class, owned by the release pool, on which candyInit() has not been
    /// called. A type without a class of its own gives a plain piece.
    static GameCandy* newCandy(CANDY_TYPE type, CANDY_COLOR color);

    /// Returns the piece for a code at `cell`. A new piece is owned by the release pool and is not on the
    /// board yet. Returns null for a part of a large piece that is not there.
    static GameCandy* creatCandy(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data,
                                 CANDY_FAKE fake, bool deadImmediately);
    /// Works like creatCandy(), but a new piece is invisible until its playInAni().
    static GameCandy* creatCandyWithFadeIn(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data,
                                           CANDY_FAKE fake);
};
