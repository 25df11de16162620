#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A mushroom tree. One hit makes it grow, and the next makes it throw two mushrooms onto plain pieces.
class GameCandyEggMaker : public FigureCandy {
public:
    GameCandyEggMaker();

    /// Throws two mushrooms, if the tree is grown and the goal still needs one. Returns false if it has to be
    /// tried again, because the board has too few plain pieces.
    bool makeEgg();
    /// Makes the tree go bare for the rest of the level.
    void eggMakerClose();

private:
    enum Stage { closed, small, grown };

    void initUI() override;
    std::string getIdle(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void throwEgg(GameCandy* target, const char* animation) const;
    /// Returns the name of an animation of the current stage.
    std::string getAnimation(const char* kind) const;

    Stage stage_ = small;
    /// A grown tree has two looks.
    std::string variant_;
};
