#pragma once

#include <string>

#include "Classes/pieces/MonsterCandy.h"

/// A knight of one cell. When he is beaten, he goes in a blast: the fire knight, whose data word is 1, around
/// his cell, and the second knight along his column. The second knight rests behind his shield for four moves
/// once his lives run low.
class GameCandyMonster : public MonsterCandy {
public:
    GameCandyMonster();

    int getBeatNum(int offered) override;
    void beatMonster(int lives) override;
    bool ignoresHits() const override { return isResting(); }
    /// Counts a move of the rest, if the knight is resting.
    void passRestingMove() { setStepNum(restMoves_ - 1); }
    /// Sets the moves for which a resting knight still rests. At 0 he takes hits again.
    void setStepNum(int moves);

    /// Returns those moves, or 0 if the knight is not resting.
    int getStepNum() const { return restMoves_; }
    /// The first three numbers are part of the names of his animations.
    enum Status : int { fresh = 1, wounded = 2, low = 3, defeated = 4 };
    Status getMonsterStatus() const { return status_; }
    /// Returns whether a monster may hit pieces of this type.
    static bool canBeatByMonster(CANDY_TYPE type);

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool isResting() const { return restMoves_ > 0; }
    void changeStatus();
    void defeat();

    Status status_ = fresh;
    /// Whether the knight will still raise his shield.
    bool hasShield_ = false;
    int restMoves_ = 0;
    /// Hits do not interrupt the animation from one status to the next.
    bool changing_ = false;
};
