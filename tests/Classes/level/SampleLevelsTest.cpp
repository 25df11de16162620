/*
 * Decodes the sample level sets and checks the records against rules of the game, the map and the
 * tutorials, without playing a level. Most tests go through decodeAll, which turns a set's data
 * and index files into one record per level number, and then walk its cells, tiles and drop rules.
 * Some of them look only at the first set in levelSets. Two tests also load a level into the
 * fixture's CtlLevelData, one before it reads the game mode and one to read the board that a
 * tutorial points at.
 */
#include <gmock/gmock.h>

#include <set>

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/LevelDecoder.h"
#include "Classes/board/level/LevelFormat.h"
#include "Classes/game/MapTables.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/TutorialTables.h"
#include "Classes/game/game.h"
#include "content/levels/LevelBook.h"
#include "content/levels/Tokens.h"
#include "engine/files/FileUtils.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

namespace {

class SampleLevelsTest : public testing::Test {
protected:
    // Level numbers count from 1, so level 1 lands in records[0]. A level with a problem fails the
    // test but does not stop the loop, and its record stays in the result.
    static std::vector<s_level_cfg> decodeAll(const level_format::LevelSet& set) {
        const std::vector<uint8_t> data = engine::FileUtils::getInstance()->getDataFromFile(set.dataFile());
        const std::vector<uint8_t> index = engine::FileUtils::getInstance()->getDataFromFile(set.indexFile());
        std::vector<s_level_cfg> records(game::_game_level_len);
        for (int number = 1; number <= game::_game_level_len; number++) {
            std::string problem;
            level_decode(number, data, index, &records[number - 1], &problem);
            EXPECT_EQ(problem, "") << set.dataFile() << ", level " << number;
        }
        return records;
    }

    /// Returns the names of the pieces and tile objects that the level has or drops, and "portal".
    static std::set<std::string> listThings(const s_level_cfg& record) {
        std::set<std::string> things;
        const auto add = [&things](const LevelPiece& piece) {
            const std::string token = content::pieceToken({piece.type, CANDY_COLOR_NONE, piece.data});
            const bool isSpecialCrate = piece.type == CANDY_TYPE_COCO && piece.color != CANDY_COLOR_NONE;
            // Cutting the token at its first digit makes M1 and M2 the same thing, M. A token
            // without digits stays whole, because substr accepts npos as a length.
            things.insert(token.substr(0, token.find_first_of("0123456789")) +
                          (!isSpecialCrate                     ? ""
                           : piece.color == CANDY_COLOR_SILVER ? "silver"
                                                               : "colour"));
        };
        for (int index = 0; index < board::cellCount; index++) {
            if (record.pieces[index].type > CANDY_TYPE_NORMAL)
                add(record.pieces[index]);
            // Tiles and pieces share one set of names, so a tile's C is lowered to keep it apart
            // from the piece C.
            for (const char letter : content::tileToken(record.tiles[index]))
                things.insert(std::string(1, letter == 'C' ? 'c' : letter));
        }
        for (const s_level_cfg::RuleGroup& rule : record.rules) {
            for (const s_drop_candy_mes& entry : rule.entries)
                add({entry.type, entry.color, entry.data});
        }
        if (!record.portals.empty())
            things.insert("portal");
        return things;
    }

    /// Returns the size of the group of fixed candies at the cell, or 0 if a random piece could join it.
    size_t measureGroup(const Cell& start) const {
        const LevelPiece candy = level.getCandyAt(start);
        std::vector<Cell> group = {start};
        // The group grows while the loop walks it, as a breadth-first flood fill. The index and
        // the copied cell are needed because push_back can move the vector's storage, and the
        // count below keeps a cell from joining twice, without which the loop would not end.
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
    for (const level_format::LevelSet& set : level_format::levelSets) {
        int number = 0;
        // The records come in the order of their numbers, so the first must say 1, the second 2. A
        // mismatch ends the whole test, later sets included.
        for (const s_level_cfg& record : decodeAll(set))
            ASSERT_EQ(record.level, ++number) << set.dataFile();
    }
}

TEST_F(SampleLevelsTest, EveryLevelHasBeenMeasuredAsItIsNow) {
    const content::LevelBook book(BRISVALE_LEVELS_FOLDER);
    std::set<content::LevelSlot> slots;
    for (const level_format::LevelSet& set : level_format::levelSets) {
        for (int number = 1; number <= game::_game_level_len; number++)
            slots.insert(book.findSlot(set, number));
    }
    std::string unmeasured;
    for (const content::LevelSlot& slot : slots)
        unmeasured += book.findMeasurement(slot) ? "" : slot.getName() + " ";
    EXPECT_EQ(unmeasured, "") << "Run ./playtest --measure.";
}

TEST_F(SampleLevelsTest, EachLevelIsOfTheKindThatTheMapShows) {
    for (const s_level_cfg& record : decodeAll(level_format::levelSets[0])) {
        const auto isExit = [](uint32_t tile) { return (tile & TILE_EXIT) != 0; };
        // The level is loaded before game::_isMonsterMode is read. That mode wins over exits: such
        // a level is of kind 3 even if it has an exit.
        level.setLevelData(record);
        const bool hasExits = std::any_of(record.tiles.begin(), record.tiles.end(), isExit);
        EXPECT_EQ(game::_isMonsterMode ? 3 : hasExits ? 2 : 1, levelsType(record.level)) << record.level;
    }
}

TEST_F(SampleLevelsTest, EverythingComesFirstInALevelThatIsWrittenOut) {
    const content::LevelBook book(BRISVALE_LEVELS_FOLDER);
    for (const level_format::LevelSet& set : level_format::levelSets) {
        std::set<std::string> known;
        for (const s_level_cfg& record : decodeAll(set)) {
            for (const std::string& thing : listThings(record)) {
                // The second value is true only when the name is new to this set, so the check
                // falls on the lowest level that has the thing. If HIVE first came in level 30,
                // that level would have to be written out, and later ones with it would be free.
                if (known.insert(thing).second) {
                    EXPECT_TRUE(book.isWrittenOut(book.findSlot(set, record.level)))
                        << thing << " in " << record.level;
                }
            }
        }
        // Colour bombs are made by the player.
        EXPECT_THAT(
            known,
            testing::IsSupersetOf(content::splitWords(
                "= * T A AA AAA B C Ccolour Csilver D E F FF H J K KK L LL M MM S BELL G RABBIT W Z v BAG "
                "CAGE CANDLE CHEST GHOST WISP HIVE MAKER NEST SHELL SHROOM STAGE TREE WASHER SOAP "
                "p l c z portal")));
    }
}

TEST_F(SampleLevelsTest, APieceThatStaysForGoodBlocksNeitherACellNorAnAnimal) {
    constexpr CANDY_TYPE staying[] = {CANDY_TYPE_TOASTER, CANDY_TYPE_DOUGHNUT_MAKER, CANDY_TYPE_EGG_MAKER,
                                      CANDY_TYPE_CHEST, CANDY_TYPE_MONSTER_BIG};
    for (const s_level_cfg& record : decodeAll(level_format::levelSets[0])) {
        for (int index = 0; index < board::cellCount; index++) {
            const LevelPiece& piece = record.pieces[index];
            if (std::count(std::begin(staying), std::end(staying), piece.type) == 0 &&
                content::pieceToken(piece) != "WASHER")
                continue;
            // A piece that never leaves would hold up whatever falls towards the cell below it, so
            // that cell must not be part of the board.
            EXPECT_FALSE(record.hasCell(OrvUtil::down(board::cellAt(index)))) << record.level;
            EXPECT_EQ(record.tiles[index] & TILE_EXIT, 0u) << record.level;
        }
    }
}

TEST_F(SampleLevelsTest, EveryAnimalFallsToAnExitAndSpringsStandRightBelowTheBoard) {
    constexpr CANDY_TYPE animals[] = {CANDY_TYPE_FILBERT, CANDY_TYPE_FILBERT_BIG, CANDY_TYPE_SUPER_BIG};
    for (const level_format::LevelSet& set : level_format::levelSets) {
        for (const s_level_cfg& record : decodeAll(set)) {
            SCOPED_TRACE(testing::Message() << set.dataFile() << ", level " << record.level);
            // An animal leaps from its cage into any column.
            const bool hasCage =
                std::any_of(record.pieces.begin(), record.pieces.end(),
                            [](const LevelPiece& piece) { return piece.type == CANDY_TYPE_CAGE; });
            const uint32_t entry = TILE_ANIMAL_ENTRY | (hasCage ? TILE_SPAWN : 0);
            // Rows are numbered downwards. lowestRow is simply overwritten, which relies on cellAt
            // going through the rows in order, and highestExit starts at board::rows so that a
            // level without exits passes. With the last cell in row 6, an exit in row 5 fails and
            // one in row 6 or 7 passes.
            float lowestRow = 0;
            float highestExit = board::rows;
            for (int index = 0; index < board::cellCount; index++) {
                const Cell cell = board::cellAt(index);
                if (record.hasCell(cell))
                    lowestRow = cell.y;
                if ((record.tiles[index] & TILE_EXIT) != 0)
                    highestExit = std::min(highestExit, cell.y);
                if ((record.tiles[index] & entry) != 0 ||
                    std::count(std::begin(animals), std::end(animals), record.pieces[index].type) > 0) {
                    EXPECT_TRUE(content::leadsToExit(cell, record)) << cell.x << "," << cell.y;
                }
            }
            EXPECT_GE(highestExit, lowestRow);
        }
    }
}

TEST_F(SampleLevelsTest, NoTwoLevelsNearEachOtherLookAlike) {
    constexpr size_t near = 10;
    std::vector<std::string> looks;
    for (const s_level_cfg& record : decodeAll(level_format::levelSets[0])) {
        const std::string look = content::formatPieces(record) + content::formatTiles(record);
        // The look is stored after the comparison, so that a level never meets itself. Level 12 is
        // compared with levels 2 to 11, and level 3 only with 1 and 2, as min keeps the iterator
        // inside the vector.
        EXPECT_EQ(std::count(looks.end() - std::min(looks.size(), near), looks.end(), look), 0)
            << record.level;
        looks.push_back(look);
    }
}

TEST_F(SampleLevelsTest, TheFirstStepOfEachTutorialPointsAtExactlyOneGroup) {
    for (const auto& [type, tutorials] :
         {std::pair(1, &GAME_TUTORIAL_INFO), {3, &GAME_TUTORIAL_INFO_C}, {5, &GAME_TUTORIAL_INFO_E}}) {
        // initLvMesById gets only a level number, so the type that belongs to the table is set
        // first.
        game::_levelType = type;
        for (const s_tutorial_info& tutorial : *tutorials) {
            SCOPED_TRACE(testing::Message() << "set " << type << ", level " << tutorial.level);
            ASSERT_EQ(level.initLvMesById(tutorial.level), 0);
            const std::vector<engine::Vec4>& taps = tutorial.steps.at(0).targets;
            for (const engine::Vec4& tap : taps) {
                const Cell cell(tap.x, tap.y);
                // Three taps need a group of exactly three: a fourth matching neighbour fails, and
                // so does a possible random one, for which measureGroup returns 0.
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
