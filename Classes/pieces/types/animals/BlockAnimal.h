#pragma once

#include <optional>
#include <string>

#include "Classes/pieces/FigureCandy.h"

/// What the animals of 2 x 2 and 3 x 3 cells share. They fall as a whole and are collected on an exit. When
/// an effect hits one, it rears up and stomps on the cells below it.
class BlockAnimal : public FigureCandy {
public:
    void setCandyZOrder() override { setLocalZOrder(frontZOrder); }
    void doDelayBeat() override;
    bool hasPendingHit() const override { return pendingHit_.has_value(); }
    void collect() override;

    /// Returns whether the animal has been hit and has not stomped yet.
    bool isRearing() const { return rearing_; }

protected:
    using FigureCandy::FigureCandy;

    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    /// Returns the name of the animation for a tap on that cell.
    std::string getTapAnimation(const Cell& cell) const;

    /// Holds the cells for `holdSeconds`, and stomps after `stompDelay`. If nothing below can be hit, it puts
    /// the hit off until the animal next lands, and returns false.
    bool rearUp(float holdSeconds, float stompDelay);
    /// Returns the place `rows` below the animal, in its column `column`.
    Cell getCellBelow(int column, int rows = 1) const { return getLogicPos() + board::cellAt(column, rows); }

private:
    bool isOnlyAboveUnhittableCells() const;
    void beatDownCandy();

    /// The terms of the hit that has been put off, if there is one.
    std::optional<HitTerms> pendingHit_;
    bool rearing_ = false;
};
