#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A melon that falls. Each hit takes one of its layers, which the data word counts.
class GameCandyMelon : public FigureCandy {
public:
    GameCandyMelon();

    int getRealNum() const override { return data_ == 1 ? 1 : 0; }

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override { showImpact("efx_die_Candy_17", "impact_" + std::to_string(data_)); }
};
