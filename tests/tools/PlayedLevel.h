#pragma once

#include <string>

#include "Classes/board/level/LevelRecord.h"
#include "tests/tools/SteppedEngine.h"

/// A level that is played on the real level screen, by touch. It needs the sample content and a player's
/// progress, but no GPU.
class PlayedLevel {
public:
    /// `stage` must outlive this object.
    explicit PlayedLevel(SteppedEngine& stage) : stage_(stage) {}

    /// Opens the level in place of whatever the scene shows, and steps one frame. The record must need no
    /// repair.
    void open(const s_level_cfg& record);
    /// Opens a level of the current level set in the same way.
    void open(int number);
    /// Steps until the goal tip has gone and the pieces have faded in.
    void skipIntro();

    /// Returns the centre of a cell on the screen.
    engine::Vec2 getWorldPoint(const Cell& cell) const;
    /// Taps a cell, and steps the frame that carries the move out.
    void tap(const Cell& cell);
    void wait(float seconds);
    /// Steps until no cell is busy or moving and no clear effect or collect flight is left. Returns false if
    /// that has not happened after a minute.
    [[nodiscard]] bool waitForRest();
    /// Returns whether the win or the loss has started, which stops the board.
    static bool hasEnded();

    /// These return the pieces and the tile objects in the text form of levels, as in "r r b / g . y".
    std::string formatPieces() const;
    std::string formatTiles() const;
    /// Returns what is wrong with a board at rest, or nothing: its cells, pieces and pictures must agree, and
    /// the goal cells must show the goals' counts.
    std::string findFault() const;
    /// Describes a piece that is shown without a cell, or faded or shrunk in its cell, or returns nothing.
    /// That is a fault only if it lasts: pieces die and make their entrances while the board is at rest.
    std::string findUnsettledPiece() const;

private:
    void close();
    void show();

    SteppedEngine& stage_;
};
