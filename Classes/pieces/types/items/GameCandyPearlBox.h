#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A shell that falls, and that opens or shuts with every move. A hit clears it only while it is open. Its
/// data word is 1 while it is open, and 2 while it is shut.
class GameCandyPearlBox : public FigureCandy {
public:
    GameCandyPearlBox();

    int getRealNum() const override { return isOpen() ? 1 : 0; }
    bool ignoresHits() const override { return !isOpen(); }
    void setCandyZOrder() override { setLocalZOrder(getRowZOrder() + 1); }
    /// Opens or shuts the shell, unless it is locked.
    void switchStatus();

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override { showImpact("efx_die_Candy_24_0_1"); }
    bool isOpen() const { return data_ == 1; }
};
