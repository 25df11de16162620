#pragma once

#include <optional>

#include "Classes/board/LossHold.h"
#include "Classes/pieces/ColoredCandy.h"

/// A coloured piece that gives moves. Its data word is their number, which falls by one with every move; at 0
/// the clock clears itself. A tap that clears a clock costs no move.
class GameCandyClock : public ColoredCandy {
public:
    void candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data, CANDY_FAKE fake) override;
    std::string getPicture() const override { return getPicName(false); }
    void setWaitForDeadForSpe() override;
    /// Also sends the clock's moves to the move counter, whether or not it was hit. They count when they
    /// land.
    void removeSelf() override;

    /// Counts down by one, unless the clock is locked or has just come out of a hat.
    void reduceCloNum();
    /// Rings the clock at the end of a level that is lost by clocks.
    void showLoseAnim();

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override;
    void runOut();
    /// Writes the number of moves on the label of that name in `scene`.
    void showCount(const QCoreLayer& scene, const char* label) const;

    engine::WeakPtr<QCoreLayer> face_;
    bool skipsNextMove_ = false;
    /// From the hit until the clock has sent its moves off.
    std::optional<LossHold> hold_;
};
