#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

namespace engine {
class Sprite;
}

/// The animations of grass and of a rabbit on it.
enum RABBIT_ANI : int {
    RABBIT_ANI_NULL,
    RABBIT_ANI_DEBUT,
    /// At rest. This and RABBIT_ANI_TAP differ between grass, an awake rabbit and a stunned one.
    RABBIT_ANI_NORMAL,
    // An awake or a stunned rabbit goes under the grass, or a stunned one wakes up and stays.
    RABBIT_ANI_LEAVE,
    RABBIT_ANI_WAKE_AND_LEAVE,
    RABBIT_ANI_WAKE,
    RABBIT_ANI_MOVE_LEFT,
    RABBIT_ANI_MOVE_RIGHT,
    RABBIT_ANI_MOVE_UP,
    RABBIT_ANI_MOVE_DOWN,
    RABBIT_ANI_ARRIVE,
    RABBIT_ANI_BEAT,
    RABBIT_ANI_GRASS_BEAT,
    RABBIT_ANI_TAP,
};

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
    enum RabbitStatus : int { stunned = 0, awake = 1, hopping = 2 };

    Kind getSnowType() const { return static_cast<Kind>(data_); }
    void setCandyZOrder() override { setLocalZOrder(frontZOrder); }
    /// Turns the cover into another kind. Only grass and a rabbit can turn into each other.
    void setSnowType(Kind kind);
    /// Plays the animation once. Does nothing on snow, and where grass has no rabbit to play it.
    void playRabbitAni(RABBIT_ANI animation);
    /// Gives a rabbit its turn.
    void rabbitRun();

    RabbitStatus getRabbitStatus() const { return rabbitStatus_; }
    void setRabbitStatus(RabbitStatus status) { rabbitStatus_ = status; }
    /// Returns the moves that have ended since the rabbit was stunned. After two it acts again, and the count
    /// is 0.
    int getRabbitStep() const { return rabbitStep_; }
    void addRabbitStep() { rabbitStep_++; }

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override;
    bool isGreen() const { return data_ == grass || data_ == rabbit; }
    /// Returns its name, which depends on the kind and the rabbit's status.
    std::string getAnimation(RABBIT_ANI animation) const;
    void crackBell();
    void melt(float delay);
    /// Chooses grass beside this piece, but not that at `from`, and lets the rabbit land there after `delay`
    /// seconds. Returns the cell, or board::noCell if there is no such grass.
    Cell randomMove(int hops, const Cell& from, float delay);
    void hopTo(const Cell& cell, int hopsLeft);

    /// Of a bell that has not been hit yet.
    engine::WeakPtr<engine::Sprite> wholeBell_;
    RabbitStatus rabbitStatus_ = awake;
    /// A rabbit is about to leave for the next cell. Once its animation has ended, it is under the grass.
    bool hopPending_ = false;
    int rabbitStep_ = 0;
};
