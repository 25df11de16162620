#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A box that stays where it is, and gives its pearl to the first hit. Boxes that touch each other form a
/// group, which breaks when all of them are empty.
class GameCandyBox : public FigureCandy {
public:
    GameCandyBox();

    int getRealNum() const override { return hasDoughnut() ? 1 : 0; }
    bool ignoresHits() const override { return !full_; }
    /// Returns whether the box still has its pearl.
    bool hasDoughnut() const { return full_; }
    /// Breaks the box.
    void beatSingle();

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    /// Returns 1 if the level starts with a box in that direction, and otherwise 0.
    float countBox(const Cell& direction) const;

    bool full_ = true;
};
