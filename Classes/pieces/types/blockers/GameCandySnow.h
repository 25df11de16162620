#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

namespace engine {
class Sprite;
}

/// A cover that stays where it is: snow, a bell in snow, grass, or a rabbit on grass. The data word says
/// which.
///
/// The bell takes two hits. So does the rabbit, but it hops over the grass in every move, and wakes up again
/// if the second hit has not come by the end of the next move. No piece moves in a hop: two of them change
/// their kinds.
class GameCandySnow : public FigureCandy {
public:
    GameCandySnow();

    enum Kind : int { snow = 0, bell = 1, grass = 8, rabbit = 9 };

    Kind getSnowType() const { return static_cast<Kind>(data_); }
    void setCandyZOrder() override { setLocalZOrder(frontZOrder); }
    /// Gives a rabbit its turn.
    void rabbitRun();

private:
    enum class Mood { Awake, Stunned, Hopping };

    void initUI() override;
    std::string getIdle(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override;
    void setSnowType(Kind kind);
    bool isGreen() const { return data_ == grass || data_ == rabbit; }
    void crackBell();
    void melt(float delay);
    /// Chooses grass beside this piece, but not that at `from`, and lets the rabbit land there after `delay`
    /// seconds. Returns the cell, or board::noCell if there is no such grass.
    Cell randomMove(int hops, const Cell& from, float delay);
    void hopTo(const Cell& cell, int hopsLeft);

    /// Of a bell that has not been hit yet.
    engine::WeakPtr<engine::Sprite> wholeBell_;
    Mood mood_ = Mood::Awake;
    /// The moves that have ended since the rabbit was stunned.
    int stunnedMoves_ = 0;
};
