#pragma once

#include "Classes/pieces/SceneCandy.h"

/// A wrapped box that falls. Each hit takes one of its layers, which the data word counts, and the last one
/// opens it into a piece from the level's hat list.
class GameCandyHat : public SceneCandy {
public:
    GameCandyHat();

    void candyShake(const Cell& /*cell*/) override {}

private:
    void initUI() override { showScene("Candy_Init_7_0_3"); }
    void beatSelf(bool delayed) override;
    void unwrap();
    void open();

    /// A layer is coming off.
    bool unwrapping_ = false;
};
