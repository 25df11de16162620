#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A 2 x 2 plant that stays where it is. Each hit takes one of its layers, which the data word counts, and
/// throws a melon onto a coloured piece. Its cells are held for as long as the board has no such piece, but
/// those of a plant without layers only for some seconds.
class GameCandyMelonBig : public FigureCandy {
public:
    GameCandyMelonBig();

    bool waitsInVain() const override;

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void onEntered() override;
    /// Throws the melon, or lets it wait and returns false.
    bool melonFly();

    /// The melon that waits for a piece to land on.
    engine::WeakPtr<Figure> melon_;
    /// The ending of the names of its animations.
    std::string variant_;
    /// The searches for one that have failed. After the first, the melon comes out and waits.
    int failedSearches_ = 0;
};
