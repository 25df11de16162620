#pragma once

#include "Classes/pieces/SpecialCandy.h"

/// The colour bomb, which clears all pieces of its colour.
class GameCandyRainbow : public SpecialCandy {
public:
    GameCandyRainbow();

    void showDebutAnim() override;
    void mergeAnim(const Cell& target, EfxCandyDie* effect) override;

private:
    void initUI() override;
    void fire() override;
    /// Shows the skeleton in its resting animation, if the piece still has it.
    void showResting();
    std::string getAnimation(const char* name) const { return std::to_string(color_) + "_" + name; }

    /// Plays the entry while the other skeleton is hidden.
    engine::WeakPtr<QCoreSpine> debutSkeleton_;
};
