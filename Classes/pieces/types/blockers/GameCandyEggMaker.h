#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A mushroom tree. One hit makes it grow, and the next makes it throw two mushrooms onto plain pieces.
class GameCandyEggMaker : public FigureCandy {
public:
    GameCandyEggMaker();

    bool ignoresHits() const override;
    /// Makes a grown tree throw two mushrooms as soon as the board has enough plain pieces, unless the goal
    /// needs none by then.
    void makeEgg();
    /// Makes the tree go bare for the rest of the level.
    void eggMakerClose();

private:
    enum Stage { closed, small, grown };

    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    /// Returns false if it has to be tried again, because the board has too few plain pieces.
    bool throwEggs();
    void throwEgg(GameCandy* target, const char* animation) const;
    /// Returns the name of an animation of the current stage.
    std::string getAnimation(const char* kind) const;

    Stage stage_ = small;
    /// A grown tree has two looks.
    std::string variant_;
};
