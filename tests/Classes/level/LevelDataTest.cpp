/*
 * Checks how levels travel between records, packed bytes and CtlLevelData. A text is parsed into
 * an s_level_cfg, the encoder appends it to a data blob and its 3-byte offset to an index blob,
 * and both are written under the file names that initLvMesById() opens. What comes out is compared
 * with what went in, and the log with the repairs made on the way. setLevelData() takes a record
 * directly, without blobs. The level type and monster mode are globals of game that belong to this
 * path too.
 */
#include <gmock/gmock.h>

#include <memory>

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/LevelDecoder.h"
#include "Classes/board/level/LevelEncoder.h"
#include "Classes/board/level/LevelExport.h"
#include "Classes/game/game.h"
#include "content/levels/LevelText.h"
#include "engine/files/FileUtils.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

using board::cellAt;
using content::parseLevel;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Bytes = std::vector<uint8_t>;

// Level 2 of a set, after three bytes that stand for level 1. It was written by hand, not by the encoder.
const Bytes handWrittenIndex = {0, 0, 0, 3, 0, 0};
// clang-format off
const Bytes handWritten = {
    0xee, 0xee, 0xee,
    0x02, 0x20,                                    // level 2, a drop level
    0xe8, 0x03, 0xd0, 0x07, 0xb8, 0x0b,            // stars at 1000, 2000 and 3000
    0xc5, 0x91,                                    // new drop: 5, 7, the first flag and the last
    1, 4, 0xee, 0x41, 0x0c,                        // doughnuts: 1 to 2, every 3 moves
    8, 1, 0, 0, 0, 0x0b, 0, 1, 0,                  // tiles: a cell, and a spawn cell with paper
    12, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2,        // one bit each; the first cell and the last are special
    20, 0, 0, 0, 0, 0xc1, 0x02, 0, 0, 1, 0, 0, 0,  // pieces: none, a blue candy, the rule without a number,
        0, 0, 0, 0x80, 0x0a, 0x06, 0, 0,           // rule 7, and a crate of three layers
    2, 0x19, 0x75,                                 // three bits each: 1, 3, 4, 2, 7, and no more
    2, 0x13, 0x54, 0x09, 0x80, 0x02,               // a hidden portal and a visible one
    2, 0x05,                                       // rule 5 is empty
       0x23, 1, 4, 0x2c, 0x01, 0, 0, 0, 0,         // rule 3: green candies, weight 300,
             11, 0, 1, 0, 6, 0, 0, 0,              // and animals of kind 6
    1, 2, 4, 0x41, 0,                              // a spawn cell in row 2, column 4: rule 1, weight 2
    25,                                            // moves
    13, 6, 0, 0, 2, 200, 0, 0,                     // goals
    6, 0xc6, 0, 0, 0, 0xee, 0xee,                  // the hat: a blue colour bomb, and two spare bytes
};
// clang-format on

class LevelDataTest : public testing::Test {
protected:
    // The files hold the raw blobs in spite of their .png names. The suffix selects the level set,
    // and an empty one means the shared set.
    void writeBlobs(const Bytes& data, const Bytes& index, const std::string& suffix = "") {
        files.write("levels_1630_v5" + suffix + ".png", std::string(data.begin(), data.end()));
        files.write("levelsIndex_1630_v5" + suffix + ".png", std::string(index.begin(), index.end()));
    }

    void writeSet(const s_level_cfg& record, const std::string& suffix = "") {
        LevelBlobs blobs;
        blobs.append(record);
        writeBlobs(blobs.data, blobs.index, suffix);
    }

    /// Loads the record from blobs, as level 1.
    int load(s_level_cfg record) {
        // A record whose number differs from its place in the index is logged, which would disturb
        // the tests that expect an empty log.
        record.level = 1;
        writeSet(record);
        return level.initLvMesById(1);
    }

    void expectRefused(int number, const std::string& problem) {
        // A level with pieces and a knight goal is set first, so that anything left over from it
        // would show in the checks below.
        level.setLevelData(parseLevel("goals: 1 knight; r r"));
        EXPECT_EQ(level.initLvMesById(number), -1);
        EXPECT_THAT(log.take(), AllOf(HasSubstr("level " + std::to_string(number) + " of levels_1630_v5.png"),
                                      HasSubstr(problem)));
        // The number asked for is kept even though the rest of the level is emptied.
        EXPECT_EQ(level.getLvId(), number);
        EXPECT_EQ(level.getTileAt(cellAt(0, 0)), 0u);
        EXPECT_THAT(level.getWinCondition(), IsEmpty());
        EXPECT_THAT(level.getFirstRule(), IsEmpty());
        EXPECT_FALSE(game::_isMonsterMode);
    }

    LogCapture log;
    TestAssets files;
    CtlLevelData level;
};

TEST_F(LevelDataTest, ReadsEveryFieldOfAHandWrittenRecord) {
    // The index holds 3-byte offsets, lowest byte first: level 1 starts at 0 and level 2 at 3.
    writeBlobs(handWritten, handWrittenIndex);
    ASSERT_EQ(level.initLvMesById(2), 0);

    EXPECT_EQ(level.getLvId(), 2);
    EXPECT_TRUE(level.isDropLevel());
    EXPECT_FALSE(level.isTimeLevel());
    EXPECT_THAT(level.getScoreTargets(), ElementsAre(1000, 2000, 3000));
    // Two numbers of six bits and four flags share 0xc5 0x91. The low six bits of 0xc5 are 5, its
    // top two bits and the low four of 0x91 make 3 + 4 = 7, and the remaining 1001 are the flags.
    EXPECT_EQ(level.getNewDrop(), (NewDrop{{true, false, false, true}, 5, 7}));
    // 0x0c41 is 1 + 2 * 32 + 3 * 1024: five bits for the minimum, five for the maximum and six for
    // the interval.
    EXPECT_EQ(level.getCandyMes(ITEM_KIND_DOUGHNUT), (s_candy_mes{1, 2, 3}));
    EXPECT_FALSE(level.getFilbertMes().hasLimits());

    const uint32_t special = TILE_CELL | TILE_PAPER | TILE_SPAWN | TILE_PAPER_LAYER;
    // 90 cells of one bit take 12 bytes. Bit 0 of the first byte is the first cell, and bit 1 of
    // the last byte is bit 89, the last cell at column 8, row 9.
    EXPECT_EQ(level.getTileAt(cellAt(0, 0)), special);
    EXPECT_EQ(level.getTileAt(cellAt(7, 9)), TILE_CELL);
    EXPECT_EQ(level.getTileAt(cellAt(8, 9)), special);
    // Column 9 is outside the board, and asking for it gives an empty tile.
    EXPECT_EQ(level.getTileAt(cellAt(9, 0)), 0u);
    EXPECT_EQ(paperDataOf(special), 1);

    // The palette indices come from 0x7519, three bits at a time from the low end: 1, 3, 4, 2, 7.
    // Entry 1 is 0x02c1: type 1 in six bits, colour 3 in the next three, and 1 as the data above
    // them.
    EXPECT_EQ(level.getCandyAt(cellAt(0, 0)), (LevelPiece{CANDY_TYPE_NORMAL, CANDY_COLOR_BLUE, 1}));
    EXPECT_EQ(level.getCandyAt(cellAt(1, 0)).rule, 7);
    EXPECT_EQ(level.getCandyAt(cellAt(2, 0)), (LevelPiece{CANDY_TYPE_COCO, CANDY_COLOR_NONE, 3}));
    EXPECT_TRUE(level.getCandyAt(cellAt(3, 0)).isRandom());
    EXPECT_THAT(level.getRule(level.getCandyAt(cellAt(3, 0)).rule), IsEmpty());
    EXPECT_EQ(level.getCandyAt(cellAt(4, 0)), LevelPiece()) << "the palette has no entry 7";

    // A cell is one byte with the column in the high half, so 0x13 0x54 leads from (1, 3) to (5,
    // 4). The flags follow after the cells: 0x02 makes the second portal visible.
    EXPECT_THAT(level.getPortals(), ElementsAre(s_portal{cellAt(1, 3), cellAt(5, 4), false},
                                                s_portal{cellAt(0, 9), cellAt(8, 0), true}));
    EXPECT_EQ(level.getAllRules().size(), 2u);
    // Rule 5 is stored ahead of rule 3 but is empty, and the first rule is still rule 3. Its
    // weight 300 is 0x012c.
    EXPECT_THAT(level.getFirstRule(),
                ElementsAre(s_drop_candy_mes{CANDY_TYPE_NORMAL, CANDY_COLOR_GREEN, 0, 300},
                            s_drop_candy_mes{CANDY_TYPE_FILBERT, CANDY_COLOR_NONE, 6, 1}));
    // This cell is stored with its row first. 0x41 is 1 + 2 * 32: rule 1 in five bits and the
    // weight 2 above them.
    EXPECT_THAT(level.getSpawnTiles(), ElementsAre(s_spawn_tile{cellAt(4, 2), 1, 2}));
    EXPECT_EQ(level.getMoveLimit(), 25);
    // The two unused goals between and after these have the count 0 and are dropped.
    EXPECT_THAT(level.getWinCondition(),
                ElementsAre(LevelGoal{WIN_CANDY_DOUGHNUT, 6}, LevelGoal{WIN_CANDY_BLUE, 200}));
    // The list is six bytes long but a piece takes four, so there is one piece and two bytes are
    // left over.
    EXPECT_THAT(level.getHat(), ElementsAre(LevelPiece{CANDY_TYPE_RAINBOW, CANDY_COLOR_BLUE}));
}

TEST(LevelDecoderTest, ReadsWhatTheEncoderWroteWithEveryWidthOfIndex) {
    s_level_cfg record = parseLevel(R"(
        flags: time; stars: 1 2 65535; moves: 255; goals: 255 shell, 0 paper; hat: = Tr
        rule 7: 65535 WISP2; refill: 2047 ?7; limit W: 30..31 every 63
        portal: 0..7,0 > 1..8,1; portal hidden: 8,0 > 0,1
        ? ?7 . . . . . . . / . . . . . . . . .)");
    // 63 fills the six bits of its field, as the stars, moves, weights and limits above fill
    // theirs.
    record.newDrop = {{false, true, true, false}, 63, 1};
    LevelBlobs blobs;
    // The offsets need all three bytes.
    blobs.data.resize(70000);

    // 90 indices take 90 * bits / 8 bytes, rounded up. Two values need one bit and 12 bytes, three
    // need two bits and 23, and 33 need six bits and 68. The pairs lie on both sides of each step
    // in width.
    const std::pair<int, size_t> streamSizes[] = {{2, 12},  {3, 23},  {4, 23},  {5, 34},  {8, 34}, {9, 45},
                                                  {16, 45}, {17, 57}, {32, 57}, {33, 68}, {63, 68}};
    int number = 0;
    for (const auto& [values, streamSize] : streamSizes) {
        SCOPED_TRACE(values);
        // The remainder gives exactly as many different tiles as the case asks for, and the high
        // base sets the upper bits of each. 63 tiles of four bytes are 252, which still fits the
        // palette's size byte; 64 would not.
        for (int cell = 0; cell < board::cellCount; cell++)
            record.tiles[cell] = 0xfffffff0 - cell % values;
        blobs.append(record);
        // The header and the limit take 15 bytes, and the palette's size one.
        EXPECT_EQ(level_encode(record).at(16 + values * 4), streamSize);

        s_level_cfg decoded;
        std::string problem;
        // Each pass appends one more record, so the number rises with the index.
        EXPECT_EQ(level_decode(++number, blobs.data, blobs.index, &decoded, &problem), 0) << problem;
        EXPECT_TRUE(decoded == record);
    }
}

TEST(LevelDecoderTest, EveryListMayBeFull) {
    s_level_cfg record = parseLevel("r r");
    // These sizes are the largest the decoder takes; 21 or 51 entries are refused. The 50 pieces
    // of the hat take 200 bytes.
    record.items.resize(20);
    record.portals.resize(50, {cellAt(1, 2), cellAt(3, 4)});
    record.rules.resize(20);
    record.spawnTiles.resize(50);
    record.hat.resize(50);
    LevelBlobs blobs;
    blobs.append(record);

    s_level_cfg decoded;
    std::string problem;
    EXPECT_EQ(level_decode(1, blobs.data, blobs.index, &decoded, &problem), 0) << problem;
    EXPECT_TRUE(decoded == record);
}

TEST(LevelDecoderTest, RefusesARecordThatIsCutAnywhere) {
    // The spare bytes of the hat list are not read.
    for (size_t size = 0; size < handWritten.size() - 2; size++) {
        // The index stays whole, so the record is found but its data ends too soon.
        const Bytes cut(handWritten.begin(), handWritten.begin() + static_cast<ptrdiff_t>(size));
        s_level_cfg record;
        std::string problem;
        EXPECT_EQ(level_decode(2, cut, handWrittenIndex, &record, &problem), -1) << size;
        // Decoding is all or nothing: a failure in the last field leaves no trace of the fields
        // before it.
        EXPECT_TRUE(record == s_level_cfg());
    }
}

TEST_F(LevelDataTest, OpenFilesDecodeLikeTheirBytes) {
    const auto fileOf = [](const Bytes& bytes) {
        std::shared_ptr<std::FILE> file(std::tmpfile(), std::fclose);
        // Writing leaves the file's position at its end, so the decoder has to seek for itself.
        std::fwrite(bytes.data(), 1, bytes.size(), file.get());
        return file;
    };
    s_level_cfg fromBytes, fromFiles;
    std::string problem;
    level_decode(2, handWritten, handWrittenIndex, &fromBytes, &problem);
    EXPECT_EQ(
        level_decode(2, fileOf(handWritten).get(), fileOf(handWrittenIndex).get(), &fromFiles, &problem), 0);
    EXPECT_EQ(fromFiles, fromBytes);
}

TEST_F(LevelDataTest, ALoadedSetIsWrittenBackAsItWas) {
    const FakeDevice device;
    // The set is read from the folder of the test assets, while the encoder's output goes to the
    // writable path of the device.
    engine::FileUtils::getInstance()->setSearchPaths({files.path()});
    constexpr int written = 1600;
    LevelBlobs blobs;
    for (int number = 1; number <= written; number++)
        blobs.append(parseLevel("level: " + std::to_string(number) + "; moves: 9; goals: 5 red; r r / g ?"));
    writeBlobs(blobs.data, blobs.index);
    EXPECT_EQ(level_encode_process(), 0);
    const engine::FileUtils* const disk = engine::FileUtils::getInstance();
    EXPECT_TRUE(disk->getDataFromFile(device.writablePath() + "levels.png") == blobs.data);
    EXPECT_TRUE(disk->getDataFromFile(device.writablePath() + "levelsIndex.png") == blobs.index);

    // Three bytes for each level: without the last three, level 1600 has no entry and the whole
    // run fails.
    blobs.index.resize(3 * (written - 1));
    writeBlobs(blobs.data, blobs.index);
    EXPECT_EQ(level_encode_process(), -1);
    EXPECT_THAT(log.take(), HasSubstr("cannot encode level 1600"));
}

TEST_F(LevelDataTest, RefusesCountsBeyondTheLimitsOfTheFormat) {
    // Each offset is the place of a count byte in handWritten. At 13, for example, three bytes
    // stand before the record, then two for number and flags, six for stars and two for the new
    // drop. A map of 90 cells has no use for 91 bytes.
    const std::tuple<size_t, uint8_t, const char*> counts[] = {
        {13, 21, "21 item limits"}, {27, 91, "91 bytes in a map"}, {64, 51, "51 portals"},
        {70, 21, "21 rules"},       {89, 51, "51 spawn cells"},    {103, 201, "201 bytes in the hat list"},
    };
    for (const auto& [offset, count, problem] : counts) {
        Bytes data = handWritten;
        // The padding gives the large counts enough bytes to read, so it is the limit that stops
        // them and not the end of the data.
        data.resize(5000);
        data[offset] = count;
        writeBlobs(data, handWrittenIndex);
        expectRefused(2, problem);
    }
}

TEST_F(LevelDataTest, ALevelThatCannotBeFoundIsEmpty) {
    // This has to come first, while no blob has been written yet.
    expectRefused(1, "data file is missing");
    writeBlobs(handWritten, {});
    expectRefused(2, "index file is missing");
    // Level 1 points far beyond the data, and level 2 has two of its three bytes, which is no
    // entry.
    writeBlobs(handWritten, {0xff, 0xff, 0xff, 3, 0});
    expectRefused(0, "no entry");
    expectRefused(-1, "no entry");
    expectRefused(2, "no entry");
    expectRefused(1, "ends too early");
}

TEST_F(LevelDataTest, TheNumberThatWasAskedForCounts) {
    writeSet(parseLevel("level: 7; goals: 1 red; r r"));
    EXPECT_EQ(level.initLvMesById(1), 0);
    // The place in the index wins over the number in the record; the difference is just logged.
    EXPECT_EQ(level.getLvId(), 1);
    EXPECT_THAT(log.take(), HasSubstr("the record has the number 7"));
}

TEST_F(LevelDataTest, ALevelHasOnlyGoalsThatCanBeMetAndAtLeastOne) {
    // The goal of last resort asks for as many candies as there are moves, 15. Green has the most
    // weight in rule 1, which refills the board; rule 0, which fills it at the start, does not
    // decide.
    const LevelGoal spare{WIN_CANDY_GREEN, 15};
    // The stored goals are on the left and those in play on the right. A paper goal of 0 stays but
    // does not count where there is no paper, so the spare goal joins it. 10 coins become 12, the
    // next multiple of three.
    const std::pair<std::vector<LevelGoal>, std::vector<LevelGoal>> cases[] = {
        {{{WIN_CANDY{6}, 5}, {WIN_CANDY_BLUE, 9}, {WIN_CANDY{41}, 1}}, {{WIN_CANDY_BLUE, 9}}},
        {{{WIN_CANDY{20}, 5}}, {spare}},
        {{}, {spare}},
        {{{WIN_CANDY{25}, 5}, {WIN_CANDY_PAPER, 0}}, {{WIN_CANDY_PAPER, 0}, spare}},
        {{{WIN_CANDY_COIN, 10}}, {{WIN_CANDY_COIN, 12}}},
    };
    for (const auto& [stored, goals] : cases) {
        s_level_cfg record = parseLevel("moves: 15; rule: r; rule 1: D 2 g b; refill: ?1; ? ?");
        // The goals are set in the record because the parser would refuse some of them, such as 10
        // coins.
        std::copy(stored.begin(), stored.end(), record.goals.begin());
        load(record);
        EXPECT_EQ(level.getWinCondition(), goals);
        EXPECT_THAT(log.take(), HasSubstr("goal"));
    }
}

TEST_F(LevelDataTest, TheGoalOfALevelWithoutOneIsMetByItsOwnCandiesIfNoneComeIn) {
    load(parseLevel("moves: 15; refill: none; r b b b"));
    // Nothing comes in, so 15 blue candies could never be collected. The goal stays within the
    // three on the board.
    EXPECT_EQ(level.getWinCondition(), (std::vector<LevelGoal>{{WIN_CANDY_BLUE, 2}}));
}

TEST_F(LevelDataTest, PaperThatSoapWillLayIsAGoalOfItsOwn) {
    // One goal means that the paper goal is enough, two that a spare was added. Soap counts on the
    // board, in a rule that a cell draws from and in a rule that refills. In a rule that nothing
    // uses it does not.
    const std::pair<const char*, size_t> cases[] = {
        {"refill: none; SOAP r", 1},
        {"refill: none; rule 1: r SOAP; ?1 r", 1},
        {"rule 1: r SOAP; refill: ?1; r r", 1},
        {"rule 1: r SOAP; r r", 2},
        {"WASHER r", 2},
    };
    for (const auto& [text, goals] : cases) {
        load(parseLevel(std::string("goals: 0 paper; ") + text));
        EXPECT_EQ(level.getWinCondition().size(), goals) << text;
        EXPECT_EQ(log.take().empty(), goals == 1) << text;
    }
}

TEST_F(LevelDataTest, ValuesOutOfRangeAreLoggedAndRemoved) {
    s_level_cfg record = parseLevel("goals: 1 red, 2 blue; refill: none; r r / g g");
    // The values are written over a parsed record and still pass through the encoder, so they
    // reach the loader as stored bytes.
    record.goals[0].kind = static_cast<WIN_CANDY>(68);
    record.pieces[0].type = static_cast<CANDY_TYPE>(63);
    record.rules = {{8, {}}, {2, {{static_cast<CANDY_TYPE>(200), static_cast<CANDY_COLOR>(8), -1, 5}}}};
    // Column 9 and row 200 are off the board. Rule 31 is not defined, yet its spawn tile stays.
    record.spawnTiles = {{cellAt(9, 0), 2, 1}, {cellAt(0, 200), 2, 1}, {cellAt(1, 0), 31, 1}};
    // The first portal leads off the board, and the second starts at column 2, which is a hole in
    // a grid of two columns.
    record.portals = {{cellAt(0, 1), cellAt(15, 0)}, {cellAt(2, 1), cellAt(1, 0)}};

    EXPECT_EQ(load(record), 0);
    EXPECT_THAT(log.lines(),
                AllOf(testing::SizeIs(6), testing::Each(HasSubstr("level 1 of levels_1630_v5.png"))));
    EXPECT_THAT(level.getWinCondition(), ElementsAre(LevelGoal{WIN_CANDY_BLUE, 2}));
    EXPECT_EQ(level.getCandyAt(cellAt(0, 0)).type, CANDY_TYPE_NORMAL);
    EXPECT_EQ(level.getAllRules().size(), 1u);
    // An unknown type becomes a normal candy, an unknown colour none, and the data -1 reads back
    // as the largest value. The entry itself keeps its weight.
    EXPECT_THAT(level.getRule(2),
                ElementsAre(s_drop_candy_mes{CANDY_TYPE_NORMAL, CANDY_COLOR_NONE, LevelPiece::maxData, 5}));
    EXPECT_THAT(level.getSpawnTiles(), ElementsAre(s_spawn_tile{cellAt(1, 0), 31, 1}));
    EXPECT_THAT(level.getPortals(), IsEmpty());
}

TEST_F(LevelDataTest, PortalsCannotLeadRoundInACircle) {
    // Pieces fall down their column and go on through a portal. The bottom of column 0 leading to
    // its own top is a circle; leading to column 1 it is not, unless column 1 leads back. Then
    // dropping one of the two portals is enough.
    const struct {
        std::vector<s_portal> portals;
        size_t kept;
    } cases[] = {
        {{{cellAt(0, 1), cellAt(0, 1)}}, 0},
        {{{cellAt(0, 2), cellAt(0, 0)}}, 0},
        {{{cellAt(0, 2), cellAt(1, 0)}, {cellAt(1, 2), cellAt(0, 0)}}, 1},
        {{{cellAt(0, 2), cellAt(1, 0)}}, 1},
        // The second portal leads out of the column that the first would close.
        {{{cellAt(0, 2), cellAt(0, 0)}, {cellAt(0, 1), cellAt(1, 0)}}, 2},
    };
    for (const auto& [portals, kept] : cases) {
        s_level_cfg record = parseLevel("refill: none; r r / g . / . b");
        record.portals = portals;
        load(record);
        EXPECT_EQ(level.getPortals().size(), kept);
        // A circle is logged exactly when a portal was removed.
        EXPECT_EQ(log.take().find("circle") != std::string::npos, kept < portals.size());
    }
}

TEST_F(LevelDataTest, TheLevelTypeChoosesTheSet) {
    const std::pair<int, const char*> sets[] = {{1, ""}, {2, "_B"}, {3, "_C"}, {5, "_E"}, {6, "_F"}};
    // The moves carry the type's number, so they tell which set was read.
    for (const auto& [type, suffix] : sets)
        writeSet(parseLevel("r r; moves: " + std::to_string(type)), suffix);
    // Type 4 has no set here and falls back to the shared one, with its 1 move.
    for (const auto& [type, moves] : {std::pair(1, 1), {2, 2}, {3, 3}, {4, 1}, {5, 5}, {6, 6}}) {
        game::_levelType = type;
        level.initLvMesById(1);
        EXPECT_EQ(level.getMoveLimit(), moves);
    }
}

TEST_F(LevelDataTest, ScoreTargetsRise) {
    // A target that is not above the one before it becomes that one plus 2000: after 5000, 4000
    // turns into 7000 and 0 into 9000. Three zeros get default targets, but a first target of 0
    // stays when others follow.
    const std::pair<std::string, std::array<float, 3>> cases[] = {
        {"0 0 0", {10000, 30000, 50000}},
        {"5000 4000 0", {5000, 7000, 9000}},
        {"0 3000 3000", {0, 3000, 5000}},
    };
    for (const auto& [stored, targets] : cases) {
        level.setLevelData(parseLevel("stars: " + stored));
        EXPECT_EQ(level.getScoreTargets(), targets);
    }
}

TEST_F(LevelDataTest, GoalsAreJoinedAndDecideMonsterMode) {
    // Ghosts and wisps are one kind, so 10 and 5 make 15. A count of 0 removes a goal unless it is
    // paper, and the knight removed that way does not switch monster mode on.
    const std::tuple<std::string, std::vector<LevelGoal>, bool> cases[] = {
        {"10 ghost, 5 wisp, 0 red, 0 paper", {{WIN_CANDY_PIGGY, 15}, {WIN_CANDY_PAPER, 0}}, false},
        {"1 big-knight", {{WIN_CANDY_MONSTER_BIG_1, 1}}, true},
        {"5 wisp, 20 blue", {{WIN_CANDY_BLUE, 20}, {WIN_CANDY_PIGGY, 5}}, false},
        {"1 knight2", {{WIN_CANDY_MONSTER_2, 1}}, true},
        {"2 bag, 9 red, 3 bag", {{WIN_CANDY_GIFT, 5}, {WIN_CANDY_RED, 9}}, false},
        {"0 knight, 1 giant", {{WIN_CANDY_DROP_BIG_3, 1}}, false},
    };
    for (const auto& [stored, goals, monsterMode] : cases) {
        level.setLevelData(parseLevel("goals: " + stored));
        EXPECT_EQ(level.getWinCondition(), goals) << stored;
        EXPECT_EQ(game::_isMonsterMode, monsterMode) << stored;
    }
}

TEST_F(LevelDataTest, TheFirstRuleAndTheLastLimitOfAKindCount) {
    s_level_cfg record = parseLevel("rule: g; limit D: 1; limit D: 2; r r");
    // A second rule 0 that is empty would leave no entries if the later one counted.
    record.rules.push_back({0, {}});
    load(record);
    EXPECT_EQ(level.getRule(0).size(), 1u);
    EXPECT_EQ(level.getCandyMes(ITEM_KIND_DOUGHNUT).maximum, 2);
}

TEST_F(LevelDataTest, TilesBelowVisibleEntrancesAreInFront) {
    // Columns 0 and 2 have visible entrances, column 1 a hidden one. Of the cells below them, (2,
    // 1) is a hole, which leaves just (0, 1) in front.
    level.setLevelData(parseLevel("portal: 0,0 2,0 > 3,0 4,0; portal hidden: 1,0 > 5,0; . . . . . . / . ."));
    EXPECT_TRUE(level.hasPortals());
    EXPECT_TRUE(level.getTileInCandyFront(cellAt(0, 1)));
    for (const Cell& cell : {cellAt(0, 0), cellAt(1, 1), cellAt(2, 1)})
        EXPECT_FALSE(level.getTileInCandyFront(cell));

    level.setLevelData(parseLevel("portal hidden: 0,0 > 1,0; . ."));
    // Hidden portals alone do not count as portals here.
    EXPECT_FALSE(level.hasPortals());
}

}  // namespace
