#pragma once

#include <algorithm>
#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A 2 x 2 flower that stays where it is. Each hit takes one of its layers, which the data word counts.
class GameCandyFlowerBig : public FigureCandy {
public:
    GameCandyFlowerBig();

    int getRealNum() const override { return data_ == 1 ? 1 : 0; }
    void setCandyZOrder() override { setLocalZOrder(startLayers_); }

private:
    void initUI() override;
    std::string getIdle() const override;
    void onEntered() override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void wither();
    int getLayers() const { return std::max(data_, 1); }
    std::string getAnimation(const char* suffix) const {
        return "init_" + std::to_string(getLayers()) + suffix;
    }

    /// There is a skeleton for each number of layers that a flower starts with. Drawing them in that order
    /// keeps equal ones in one batch.
    int startLayers_ = 0;
};
