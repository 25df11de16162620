#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A hive that stays where it is. Each hit of its colour sends a bee to the goal.
class GameCandyToaster : public FigureCandy {
public:
    GameCandyToaster();

    bool ignoresHits() const override;
    /// Sends a bee to the goal, if that still needs one.
    void makeToast();
    /// Shuts the hive for the rest of the level.
    void toasterClose();

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    std::string getAnimation(const char* state) const { return "normal_" + std::to_string(color_) + state; }

    bool closed_ = false;
};
