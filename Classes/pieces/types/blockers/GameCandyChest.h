#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A gold box of 2 x 2 cells that never leaves. Every third hit of its colour pays three coins to the goal.
/// Its data word is the number of coins that it shows.
class GameCandyChest : public FigureCandy {
public:
    GameCandyChest();

    /// Returns whether the goal needs fewer coins than a box pays.
    static bool isCoinEnough();

    int getRealNum() const override;
    bool ignoresHits() const override { return closed_ || isCoinEnough(); }
    /// Unlike other pieces, a lower box is drawn over a higher one, because its lid opens upwards.
    void setCandyZOrder() override { setLocalZOrder(3 * static_cast<int>(getLogicPos().y) + 3); }
    /// Makes the box ignore hits for the rest of the level.
    void chestClose() { closed_ = true; }

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    std::string getNextAnimation(const std::string& ended) const;
    /// Plays the animation, in the box's colour, on the box and its overlay.
    void playBoth(const std::string& animation);
    /// Returns the ending of the names of its animations.
    const char* getAnimName() const;

    engine::WeakPtr<Figure> overlay_;
    /// The hits since the last payment.
    int hits_ = 0;
    bool closed_ = false;
};
