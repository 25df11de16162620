#pragma once

#include <string>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/pieces/FigureCandy.h"

/// What the small and the big monster share: they show their lives, which effects and the groups beside them
/// take away.
class MonsterCandy : public FigureCandy {
public:
    /// Returns how many of the `offered` pieces the monster takes, and sets aside a life for each.
    virtual int getBeatNum(int offered);
    /// Takes away lives that have been set aside.
    virtual void beatMonster(int lives) = 0;

    int getLife() const { return life_; }
    int getRealNum() const override { return isDead() ? 1 : 0; }
    bool isDead() const { return life_ <= 0; }

protected:
    static constexpr int livesPerEffectHit = 5;

    using FigureCandy::FigureCandy;

    /// Gives the monster its figure and its lives. `size` is "small" or "big". The lives show from its
    /// entrance on.
    void showMonster(const char* size, int life);
    /// Lowers the lives, and shakes the screen.
    void loseLife(int lives);
    void showLife(bool visible) { lifeLayer_->setVisible(visible); }
    void onEntered() override;

    /// The lives that no piece in the air is about to take.
    int reserve_ = 0;

private:
    void updateLabel();

    int life_ = 0;
    /// The name of the label and of the timeline in the scene of the lives.
    std::string size_;
    engine::WeakPtr<QCoreLayer> lifeLayer_;
};
