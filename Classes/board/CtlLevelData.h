#pragma once

#include <vector>

/// One goal of a level: its kind and the count to reach.
struct LevelGoal {
    int kind;
    int count;
};

/// The data of the level being played. Loading levels is not implemented yet, so there are no goals.
class CtlLevelData {
public:
    static CtlLevelData* getInstance();

    /// Makes `level`, from the player's level set, the current level. For now it only logs a message.
    void initLvMesById(int level);

    /// Returns the level's goals in the order of the level file.
    const std::vector<LevelGoal>& getWinCondition() const;
};
