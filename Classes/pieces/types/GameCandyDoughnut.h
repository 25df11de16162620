#pragma once

#include "Classes/pieces/GameCandy.h"

class QCoreLayer;

/// A goal item that falls, and that one hit of any kind clears.
class GameCandyDoughnut : public GameCandy {
public:
    GameCandyDoughnut();

    void candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data, CANDY_FAKE fake) override;
    void candyShake(const Cell& cell) override;

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override;

    engine::WeakPtr<QCoreLayer> look_;
};
