#pragma once

#include <vector>

/// One thing to reach in a level: a goal kind and how often.
struct LevelGoal {
    int kind;
    int count;
};

/// The level being played. Levels cannot be read yet: it has no goals.
class CtlLevelData {
public:
    static CtlLevelData* getInstance();

    /// Makes that level of the player's level set the one being played.
    void initLvMesById(int level);

    /// In the order of the level file.
    const std::vector<LevelGoal>& getWinCondition() const;
};
