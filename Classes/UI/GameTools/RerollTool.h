#pragma once

#include "Classes/UI/GameTools/GameTool.h"

/// Reshuffles the board, wherever it is fired.
class RerollTool : public GameTool {
public:
    void onProcess(const Cell& cell) override;

private:
    std::vector<Cell> findCells(const Cell& /*cell*/) const override { return {}; }
};
