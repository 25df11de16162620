#pragma once

#include "Classes/pieces/SceneCandy.h"

/// A machine that throws doughnuts onto plain pieces. With n in the low four bits of its data word, it makes
/// one for every n - 1 hits.
class GameCandyDoughnutMaker : public SceneCandy {
public:
    GameCandyDoughnutMaker();

    bool ignoresHits() const override;
    /// Throws a doughnut onto a plain piece, if the goal still needs one.
    void makeDoughnut();
    /// Shuts the machine for the rest of the level.
    void makerClose();

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void countHit();

    /// The hits since the last doughnut.
    int hits_ = 0;
    bool closed_ = false;
};
