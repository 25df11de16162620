#pragma once

#include <array>
#include <vector>

#include "Classes/board/level/LevelRecord.h"
#include "Classes/game/Singleton.h"

class GameCandy;

/// A cell that starts with a random piece, and the index of the rule to draw it from.
struct s_rule_grp_cfg {
    Cell pos;
    int rule = 0;
};

/// Draws new pieces from the level's spawn rules. Once less than 70 % of the moves are left, it favours the
/// colour that helps the player most.
///
/// Where the rules can give nothing, the piece is a plain one of type 0 without a colour.
class CtlSpawnRate : public Singleton<CtlSpawnRate> {
public:
    /// Takes the spawn cells from CtlLevelData. It must be called before the level's pieces are created.
    void init();
    void exit() {}

    /// Plain pieces report when they are created and when they leave the board.
    void incNorColor(CANDY_COLOR color);
    void decNorColor(CANDY_COLOR color);

    /// Puts a piece on the board for the start of the level, and returns it. No colour is favoured and no
    /// item is limited.
    GameCandy* spawnInitCandy(const s_rule_grp_cfg& cell) const;
    /// Decides which colour the next drop favours.
    void newDropLogic();
    /// Puts a new piece into a spawn cell, and returns it.
    GameCandy* spawnDropCandy(const Cell& cell) const;

    /// These make the draws for spawnInitCandy() and spawnDropCandy() without creating the piece.
    LevelPiece drawInitCandy(int rule) const;
    LevelPiece drawDropCandy(const Cell& cell) const;

    /// Returns the colour of every entry of every spawn cell's rules, with repeats.
    std::vector<CANDY_COLOR> getInitColorArray() const;
    /// Returns the factor that the next drop applies to the weight of plain pieces of this colour.
    float getColorRatio(CANDY_COLOR color) const;

    // ---- Ways to change the factors of the next drop. Each returns whether it found its kind of colour.

    /// Favours the colour that the goals need most. Without one it tries incRatioOfCurMaxColor().
    bool incRatioOfWinCondition();
    /// Favours the most frequent colour, unless it makes up more than 40 % of the plain pieces.
    bool incRatioOfCurMaxColor();
    /// Works like incRatioOfCurMaxColor(), and also favours the second most frequent colour.
    bool incRatioOfCurMaxTwoColor();
    /// Makes a colour rarer if all plain pieces have it.
    bool decRatioOfCurMaxColor();

    // ---- The player's stored factors for the first and the second favoured colour

    /// These return at least 2 once the level's moves have run low.
    float getDropRateBalance() const;
    float getDropRateBalanceSecond() const;
    /// Adapts the first factor, or both, to the player's last ten results.
    void dropRateBalance() const;
    void dropRateBalanceTwoColor() const;

private:
    template <typename T>
    using PerColor = std::array<T, CANDY_COLOR_PINK + 1>;

    /// Returns the most frequent colour other than `except`. The higher one wins a tie.
    CANDY_COLOR getCommonestColor(int except = -1) const;
    /// Returns the colour's share of the plain pieces.
    float getShare(CANDY_COLOR color) const;
    /// Returns the factor for the favoured colour.
    float getDropRate() const;
    float raiseIfMovesAreLow(float rate) const;

    board::PerCell<std::vector<s_spawn_tile>> options_;
    PerColor<int> counts_{};
    PerColor<float> ratios_{};
    /// Set for the rest of the level once 15 % of its moves or fewer are left.
    bool lowMoves_ = false;
};
