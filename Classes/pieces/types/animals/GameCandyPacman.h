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
    /// Returns the point between the head and its body, in the board's layers.
    engine::Vec2 getPacManFacePos() const;
    /// Returns where a head's body lies: 1 above it, 2 below, 3 to the left and 4 to the right. Other numbers
    /// stand for no direction.
    int getDir() const { return data_ >> 1 & 7; }
    /// Sets the number of the eater among those of the level, which counts from 0. A piece that belongs to
    /// none keeps 0.
    void setGroupIndex(int group) { group_ = group; }
    /// Returns that number.
    int getGroupIndex() const { return group_; }

private:
    void initUI() override;
    std::string getIdle() const override;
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
    int group_ = 0;
    /// The figure changes its skin with each bite.
    int skin_ = 0;
};
