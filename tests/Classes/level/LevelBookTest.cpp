/*
 * Builds a book from a folder of small text files and checks the levels it hands out. A level
 * comes either from a .levels file or from a draft, where a pattern gives the zones of the board
 * and fillings give the zones their pieces. A variant number selects among the possible drafts,
 * and a saved measurement fixes the variant, moves and stars. Each read() loads the folder again,
 * so a file written between two calls takes effect.
 */
#include "content/levels/LevelBook.h"

#include <gmock/gmock.h>

#include <set>

#include "content/levels/Tokens.h"
#include "tests/tools/LevelSources.h"

namespace {

using content::LevelBook;
using testing::HasSubstr;

class LevelBookTest : public testing::Test {
protected:
    // One source serves two slots: level 1 of the shared set and level 2 of set C.
    LevelBookTest() { folder.write("first.levels", "level: 1 C2; goals: 4 red; ? ?"); }

    LevelBook read() const { return LevelBook(folder.path()); }
    s_level_cfg make(int number, int variant = 0) const {
        return read().getDraft({"", number}, variant).record;
    }

    LevelSources folder;
};

TEST_F(LevelBookTest, ASetHasItsOwnLevelsInPlaceOfTheSharedOnes) {
    const LevelBook book = read();
    const level_format::LevelSet setC = level_format::levelSets[2];
    // Set C has no level 1 of its own, so the shared slot answers. The record in C2 gets the
    // number 2, though its text names 1 first.
    EXPECT_EQ(book.findSlot(setC, 1).getName(), "1");
    EXPECT_EQ(book.findSlot(setC, 2).getName(), "C2");
    EXPECT_EQ(book.getLevel({"C", 2}).record.level, 2);
    EXPECT_EQ(content::formatPieces(book.getLevel({"C", 2}).record), "? ?");
    EXPECT_EQ(content::formatPieces(book.getLevel({"", 2}).record), "? ? ? / C C C");
}

TEST_F(LevelBookTest, FillingsGiveTheirZonesPiecesTilesAndGoals) {
    folder.write("patterns.txt", "pattern all normal 2 bars large\n? ? ? ? ? ?\n1 2 2 2 2 1\n1 2 2 2 2 1");
    // Zone 1 has four cells, so $n is 4 there and $r is 2. Zone 2 has eight cells and $1 is the 3
    // in braces, so the nest goal is 8 / 4 * 3 = 6.
    folder.write("fillings.txt",
                 "v,~/p 1 bars goals: $r eater, $n paper\n"
                 "NEST{3} 1 large goals: [$n/4*$1] nest-bird; rule: r y b");
    const s_level_cfg level = make(2);
    EXPECT_EQ(content::formatPieces(level), "? ? ? ? ? ? / v NEST3 + NEST3 + v / ~ + + + + ~");
    EXPECT_EQ(content::formatTiles(level), ". . . . . . / p . . . . p / p . . . . p");
    EXPECT_THAT(level.goals,
                testing::ElementsAre(LevelGoal{WIN_CANDY_PACMAN, 2}, LevelGoal{WIN_CANDY_PAPER, 4},
                                     LevelGoal{WIN_CANDY_NEST, 6}, LevelGoal()));
    EXPECT_EQ(level.rules.at(0).entries.size(), 3u);
}

TEST_F(LevelBookTest, VariantsDifferButNeverHaveOneGoalTwiceOrAPieceBeforeItsTime) {
    folder.write("patterns.txt", "pattern step normal 2 wall wall\n? ? ?\n1 2 ?");
    // C and C2 share the crate goal, so one board can have just one of them and zone 2 stays
    // random. S has to wait for level 3.
    folder.write("fillings.txt",
                 "C 1 wall goals: $n crate\nC2 1 wall goals: $n crate\nS 3 wall goals: $n snow");
    std::set<std::string> boards;
    for (int variant = 0; variant < 40; variant++)
        boards.insert(content::formatPieces(make(2, variant)));
    // The pattern may also be mirrored, which puts zone 1 in the last column: two fillings times
    // two directions make four boards.
    EXPECT_THAT(boards, testing::UnorderedElementsAre("? ? ? / C ? ?", "? ? ? / C2 ? ?", "? ? ? / ? ? C",
                                                      "? ? ? / ? ? C2"));
    EXPECT_THAT(content::formatPieces(make(3)), HasSubstr("S"));
}

TEST_F(LevelBookTest, AMeasurementHoldsUntilItsLevelChanges) {
    // The fingerprint is taken from variant 3, the one that was measured. It ties the moves and
    // stars to exactly that draft.
    read().save({{{"", 2}, {3, 27, {1000, 2000, 65000}, content::fingerprintOf(make(2, 3))}}});
    s_level_cfg expected = make(2, 3);
    expected.moveLimit = 27;
    expected.scoreTargets = {1000, 2000, 65000};
    EXPECT_EQ(read().getLevel({"", 2}).record, expected);

    // Other fillings give another draft, so the stored fingerprint no longer matches. The
    // measurement is passed over, and the level falls back to variant 0 with its own moves and
    // stars.
    folder.write("fillings.txt", "C2 1 wall goals: $n crate");
    EXPECT_FALSE(read().findMeasurement({"", 2}));
    EXPECT_EQ(read().getLevel({"", 2}).record, make(2));
}

TEST_F(LevelBookTest, AMistakeIsReportedWithItsFileAndLine) {
    const struct {
        const char* file;
        const char* text;
        const char* complaint;
    } cases[] = {
        {"first.levels", "level: 1; goals: 1 red; ?\nlevel: 1; goals: 1 red; ?",
         "first.levels:2: the level's number is taken"},
        {"first.levels", "\nlevel: 1; ?", "first.levels:2: the level has no goal"},
        {"patterns.txt", "pattern row usual 2 wall", "patterns.txt:1: \"usual\" is not a kind"},
        {"patterns.txt", "pattern row normal 2 wall", "patterns.txt:1: the pattern has no rows"},
        {"patterns.txt", "pattern row normal 2 wall\n? ?\n1", "patterns.txt:3: the rows differ"},
        {"patterns.txt", "pattern row normal 2 well?\n1 1",
         "patterns.txt:1: level 2 has no filling for \"well\""},
        {"patterns.txt", "\npattern row normal 2 wall\n1 2", "patterns.txt:2: "},
        {"patterns.txt", "pattern row normal 3 wall\n1 1", "no pattern fits level 2"},
        {"fillings.txt", "\nQ 1 wall", "fillings.txt:2: \"Q\" is not a piece"},
        {"fillings.txt", "LL 1 wall", "fillings.txt:1: a large piece reaches beyond"},
        {"fillings.txt", "C 1 wall goals:", "fillings.txt:1: a goal is missing"},
        {"measured.txt", "#\n2 0 300 1 2 3 4", "measured.txt:2: "},
    };
    for (const auto& [file, text, complaint] : cases) {
        // The cases share one folder, so the old text is put back after each; otherwise a later
        // case could fail on an earlier mistake.
        const std::string before = content::readFile(folder.path(file));
        folder.write(file, text);
        // Some mistakes show up while the files are read and others, such as a pattern that fits
        // no level, when a draft is made. make() does both.
        EXPECT_THAT([this] { make(2); }, testing::ThrowsMessage<content::Error>(HasSubstr(complaint)));
        folder.write(file, before);
    }
}

}  // namespace
