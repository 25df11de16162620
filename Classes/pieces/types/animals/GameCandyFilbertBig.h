#pragma once

#include <string>

#include "Classes/pieces/types/animals/BlockAnimal.h"

/// The animal of 2 x 2 cells. Its data word is its kind, which chooses its goal and its voice.
class GameCandyFilbertBig : public BlockAnimal {
public:
    GameCandyFilbertBig();

    void playJumpAnim() override;

private:
    void initUI() override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool isMonkey() const { return data_ == 2; }
};
