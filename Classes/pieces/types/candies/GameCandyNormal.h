#pragma once

#include "Classes/pieces/ColoredCandy.h"

/// The plain coloured piece that fills the board. Its data word chooses the picture: 1 is the bare piece, and
/// the type of a special piece marks it as part of a group that would leave one.
class GameCandyNormal : public ColoredCandy {
public:
    void candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data, CANDY_FAKE fake) override;
    std::string getPicture() const override { return getPicName(true); }
    void removeFromParent() override;

    /// Shows the picture `kind`. A kind outside 1 to 6 shows the bare piece.
    void changeData(int kind);

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override;
    void showDeadEfxParticle();
    void showDeadEfxByMonster();
    void uncountColor();

    /// Whether CtlSpawnRate counts this piece among those of its colour.
    bool counted_ = false;
};
