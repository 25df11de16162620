#pragma once

#include <string>
#include <vector>

#include "Classes/pieces/FigureCandy.h"

/// One cell of an eater: a head and a straight line of body pieces, all drawn by the head's figure. A hit on
/// any of them makes the head eat the furthest one. The head goes with the last.
///
/// Bit 0 of the data word marks the head, and the bits above it give the direction of its body.
class GameCandyPacman : public FigureCandy {
public:
    GameCandyPacman();

    bool isPacMan() const { return (data_ & 1) != 0; }
    /// Claims the body pieces that lie in front of the head and that no other head has claimed.
    void findGroupCandy();

private:
    void initUI() override;
    std::string getIdle(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void bite();
    void eatFurthest();
    void showCrumbs() const;
    void endBite();
    int getLength() const { return static_cast<int>(body_.size()) + 1; }

    /// Of a head: its body, nearest piece first.
    std::vector<engine::WeakPtr<GameCandyPacman>> body_;
    /// Of a body piece: its head, if one has claimed it.
    engine::WeakPtr<GameCandyPacman> head_;
    /// The figure changes its skin with each bite.
    int skin_ = 0;
};
