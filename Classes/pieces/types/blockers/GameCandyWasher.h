#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

class GameTile;

/// The two pieces that lay paper. With the data word 1 it is the washer, which stays where it is and sends a
/// sheet to a random cell for each hit. With 2 it is the soap, which falls, and which an effect bursts into
/// paper all around it. With any other data word it looks like a washer, and lays nothing.
class GameCandyWasher : public FigureCandy {
public:
    GameCandyWasher();

    bool isSoap() const { return data_ == 2; }
    bool isWasher() const { return data_ == 1; }
    bool ignoresHits() const override;
    /// Shuts a washer for the rest of the level.
    void washerClose();

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool takesNeighborHit(const GameCandy& /*dying*/, const Cell& /*cell*/) override { return isWasher(); }
    void showDeadEfx() override { showImpact("efx_die_Candy_35_0_2"); }
    void burstSoap();
    void soapWash() const;
    void washerWash() const;
    /// Sends the picture of a sheet from this piece to the tile, and calls `land` with the tile.
    void sendSheet(GameTile* tile, float seconds, void (*land)(GameTile&)) const;

    bool closed_ = false;
};
