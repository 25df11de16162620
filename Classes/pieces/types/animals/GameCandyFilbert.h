#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// An animal that falls, and that is collected on an exit. Hits only startle it. Its data word is its kind, 1
/// to 8.
class GameCandyFilbert : public FigureCandy {
public:
    GameCandyFilbert();

    /// Returns the goal of that kind of animal, or WIN_CANDY_NONE if there is no such kind.
    static WIN_CANDY getGoalOfKind(int kind);
    /// What makes an animal call. The voice waits for the moment at which the animation opens its mouth.
    enum class Cause { Cage, Hit, Tap };
    static void playVoice(int kind, Cause cause);

    /// Animals of one kind are drawn in one batch.
    void setCandyZOrder() override { setLocalZOrder(data_); }
    void playJumpAnim() override;
    void collect() override;
    void discard() override;

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;

    /// Whether CtlCandyFilbert has taken this animal off those that are still to come.
    bool booked_ = false;
};
