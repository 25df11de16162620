/*
 * Parses command lines into options, plans batches of levels from them and compares the batches in
 * a short text form. The fixture writes one level file and builds a level book from its folder,
 * which decides what counts as hand-made.
 */
#include "bot/Plan.h"

#include <gmock/gmock.h>

#include "engine/base/Strings.h"
#include "tests/tools/LevelSources.h"

namespace {

using testing::ElementsAre;

class PlanTest : public testing::Test {
protected:
    static std::optional<bot::Options> parse(const std::string& line) {
        const content::Words words = content::splitWords(line);
        // These pointers refer to the strings in `words`, which must stay alive and unchanged
        // until the options are parsed.
        std::vector<const char*> arguments;
        for (const std::string& word : words)
            arguments.push_back(word.c_str());
        return bot::Options::parse(arguments);
    }

    /// Returns each batch as "SET: FIRST-LAST @SEED".
    std::vector<std::string> plan(const std::string& line) const {
        std::vector<std::string> texts;
        for (const bot::Batch& batch : planBatches(parse(line).value(), book)) {
            // A batch holds consecutive levels, so 58 to 60 must have 60 - 58 + 1 = 3 entries.
            EXPECT_EQ(std::ssize(batch), batch.back().level - batch[0].level + 1);
            texts.push_back(engine::format("%d: %d-%d @%u", batch[0].set, batch[0].level, batch.back().level,
                                           batch[0].seed));
        }
        return texts;
    }

    // Members are initialised in this order, so the file is written before the book is built from
    // the folder.
    const LevelSources folder;
    const std::string handMade = folder.write("some.levels", "level: 58 59 60 65 C22; goals: 4 red; ? ?");
    const content::LevelBook book{folder.path()};
};

TEST_F(PlanTest, EachTryPlaysEachLevelOnce) {
    EXPECT_THAT(plan("--levels 101-125 --seed 7 --tries 2"),
                ElementsAre("1: 101-120 @7", "1: 121-125 @7", "1: 101-120 @8", "1: 121-125 @8"));
    // The file names 58, 59, 60 and 65, and the gap before 65 starts a new batch.
    EXPECT_THAT(plan("--levels 58-66 --hand-made --tries 1"), ElementsAre("1: 58-60 @1", "1: 65-65 @1"));
}

TEST_F(PlanTest, SharedLevelsArePlayedInTheFirstSetUnlessASetIsNamed) {
    EXPECT_THAT(plan("--levels 21-23 --tries 1"), ElementsAre("1: 21-23 @1", "3: 22-22 @1"));
    EXPECT_THAT(plan("--levels 21-23 --tries 1 --set 6"), ElementsAre("6: 21-23 @1"));
}

TEST_F(PlanTest, TheCommandOfAFailureRepeatsItsProcess) {
    const bot::Options options =
        parse("--levels 1-90 --set 3 --tries 2 --batch 40 --monkey --services --sanitize").value();
    // Batches of 40 cut each try into 1-40, 41-80 and 81-90, so index 4 is 41-80 of the second
    // try, with the seed 2. The first 33 of its levels end at 73.
    const bot::Batch batch = planBatches(options, book).at(4);
    const std::string command = formatCommand(options, std::span(batch).first(33));
    const std::string arguments = command.substr(command.find(' '));
    EXPECT_THAT(plan(arguments), ElementsAre("3: 41-73 @2"));
    EXPECT_EQ(parse(arguments)->mode, bot::Mode::Monkey);
    EXPECT_TRUE(parse(arguments)->services);
    EXPECT_TRUE(parse(arguments)->sanitize);
}

TEST_F(PlanTest, MalformedOptionsAreRefused) {
    for (const char* const line : {"--levels 9-3", "--levels 1-1631", "--levels 1-2-3", "--levels", "--set 4",
                                   "--tries 0", "--fast", "--services"})
        EXPECT_FALSE(parse(line)) << line;
}

}  // namespace
