#pragma once

#include <string>

#include "Classes/pieces/MonsterCandy.h"

/// A monster of 2 x 2 cells, which stays on the board when it is beaten. With the data word 1 it is the
/// knight. With 2 it is the master, who twice turns some plain pieces into leaves.
class GameCandyMonsterBig : public MonsterCandy {
public:
    GameCandyMonsterBig();

    void beatMonster(int lives) override;
    bool ignoresHits() const override { return isDead(); }
    void candyShake(const Cell& cell) override;

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void onEntered() override;
    bool isKnight() const { return data_ == 1; }
    /// Returns 1, 2 or 3 as the lives fall. It is part of the names of the animations.
    std::string getStatus() const;
    /// Returns the file of a sound that the knight and the master each have their own of.
    std::string getVoice(const char* name) const;
    void showHit(int lives);
    void twitch();
    /// Starts the spell if one is due and the board has enough plain pieces. Returns whether it has.
    bool fireMagic();
    void throwCurse(GameCandy* target) const;

    /// The number of spells that the master has earned by his wounds, up to the last one that he has cast.
    int spellsCast_ = 0;
    bool casting_ = false;
    /// A beaten monster rolls over to its other side with each tap.
    bool rolledOver_ = false;
};
