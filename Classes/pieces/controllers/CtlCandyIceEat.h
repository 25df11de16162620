#pragma once

#include <utility>

#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/blockers/GameCandyIceEat.h"

/// Lets one of the eating flowers eat in every move in which none is hit.
class CtlCandyIceEat : public PieceController<CtlCandyIceEat, GameCandyIceEat> {
public:
    void init() {
        PieceController::init();
        canEat_ = true;
    }

    /// With false, no flower eats in the current move.
    void setCanEat(bool canEat) { canEat_ = canEat; }
    /// Ends the current move. Further hits belong to the next one.
    void endMove() { eatsNow_ = std::exchange(canEat_, true); }

    /// Lets a flower eat for the move that has ended. Runs once per move.
    void candyIceEatRun() {
        if (!eatsNow_)
            return;
        auto flowers = getPieces();
        while (!flowers.empty() && !OrvUtil::takeRandom(flowers)->randomMove()) {
        }
    }

private:
    bool canEat_ = true;
    bool eatsNow_ = true;
};
