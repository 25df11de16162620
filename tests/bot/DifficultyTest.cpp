/*
 * Ties a level's difficulty to its place on the map: from level 11 on, a finale must fall exactly
 * where a page ends, and a pause must follow what is hard.
 */
#include "bot/Difficulty.h"

#include <gtest/gtest.h>

#include "Classes/UI/map/MapLayout.h"
#include "Classes/board/level/LevelFormat.h"

namespace {

using bot::Difficulty;

TEST(DifficultyTest, EachPageOfTheMapEndsWithAFinaleAndEachHardLevelIsFollowedByAnEasyOne) {
    // Stops before levelCount because both checks look at level + 1.
    for (int level = 11; level < level_format::levelCount; level++) {
        const Difficulty difficulty = bot::getDifficulty(level);
        EXPECT_EQ(difficulty == Difficulty::Finale,
                  map_layout::pageOfLevel(level) != map_layout::pageOfLevel(level + 1))
            << level;
        if (difficulty == Difficulty::Finale || difficulty == Difficulty::Hard) {
            EXPECT_EQ(bot::getDifficulty(level + 1), Difficulty::Easy) << level;
        }
    }
}

}  // namespace
