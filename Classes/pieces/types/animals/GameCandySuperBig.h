#pragma once

#include <string>
#include <vector>

#include "Classes/pieces/types/animals/BlockAnimal.h"

/// The animal of 3 x 3 cells. It starts in five shells, and falls only when hits have broken them all. Then
/// it also crushes a column of single pieces that holds it up.
class GameCandySuperBig : public BlockAnimal {
public:
    GameCandySuperBig();

    bool canMoveBase() const override { return false; }
    /// Returns the number of shells that are left.
    int getBoxNum() const { return shells_; }
    /// Returns whether the animal could crush this piece.
    static bool isOverwhelmed(const GameCandy& candy);
    /// Returns whether all that it has started to crush is gone.
    bool canOverwhelmAgain() const { return toCrush_.empty(); }
    /// Starts to crush the pieces below, if each of their rows has only one under the animal.
    void checkOverwhelmData();

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool takesNeighborHit(const GameCandy& /*dying*/, const Cell& /*cell*/) override { return shells_ > 0; }
    void breakShell();
    /// Returns the only cell in that row below the animal that is not empty, if its piece can be crushed, and
    /// otherwise board::noCell.
    Cell findSupport(int rows) const;
    void overwhelmBelowCandy();
    /// The animations in shells are numbered from 6, for all five, down to 2.
    std::string getShellNumber() const { return std::to_string(shells_ + 1); }

    int shells_ = 5;
    /// The cells that are still to be crushed, from the top down.
    std::vector<Cell> toCrush_;
};
