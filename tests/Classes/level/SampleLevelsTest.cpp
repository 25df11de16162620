#include <gmock/gmock.h>

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/LevelDecoder.h"
#include "Classes/board/level/LevelFormat.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/TutorialTables.h"
#include "Classes/game/game.h"
#include "engine/files/FileUtils.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

namespace {

class SampleLevelsTest : public testing::Test {
protected:
    /// Returns the size of the group of fixed candies at the cell, or 0 if a random piece could join it.
    size_t measureGroup(const Cell& start) const {
        const LevelPiece candy = level.getCandyAt(start);
        std::vector<Cell> group = {start};
        for (size_t i = 0; i < group.size(); i++) {
            const Cell cell = group[i];
            for (const Cell& next :
                 {OrvUtil::up(cell), OrvUtil::down(cell), OrvUtil::left(cell), OrvUtil::right(cell)}) {
                const LevelPiece other = level.getCandyAt(next);
                if (other.isRandom())
                    return 0;
                if (other == candy && std::count(group.begin(), group.end(), next) == 0)
                    group.push_back(next);
            }
        }
        return group.size();
    }

    SteppedEngine stage;
    SampleContent content;
    CtlLevelData level;
};

TEST_F(SampleLevelsTest, EverySetHasEveryLevelUnderItsOwnNumber) {
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    for (const level_format::LevelSet& set : level_format::levelSets) {
        const std::vector<uint8_t> data = files->getDataFromFile(set.dataFile());
        const std::vector<uint8_t> index = files->getDataFromFile(set.indexFile());
        for (int number = 1; number <= game::_game_level_len; number++) {
            s_level_cfg record;
            std::string problem;
            level_decode(number, data, index, &record, &problem);
            ASSERT_EQ(record.level, number) << set.dataFile() << ": " << problem;
        }
    }
}

TEST_F(SampleLevelsTest, TheFirstStepOfEachTutorialPointsAtExactlyOneGroup) {
    for (const auto& [type, tutorials] :
         {std::pair(1, &GAME_TUTORIAL_INFO), {3, &GAME_TUTORIAL_INFO_C}, {5, &GAME_TUTORIAL_INFO_E}}) {
        game::_levelType = type;
        for (const s_tutorial_info& tutorial : *tutorials) {
            SCOPED_TRACE(testing::Message() << "set " << type << ", level " << tutorial.levelId);
            ASSERT_EQ(level.initLvMesById(tutorial.levelId), 0);
            const std::vector<engine::Vec4>& taps = tutorial.steps.at(0).taps;
            for (const engine::Vec4& tap : taps) {
                const Cell cell(tap.x, tap.y);
                if (level.getCandyAt(cell).type == CANDY_TYPE_NORMAL)
                    EXPECT_EQ(measureGroup(cell), taps.size());
                else
                    EXPECT_THAT(level.getCandyAt(cell).type,
                                testing::AnyOf(CANDY_TYPE_HOR, CANDY_TYPE_VER, CANDY_TYPE_BOMB));
            }
        }
    }
}

}  // namespace
