/*
 * Covers the script language: how patterns multiply a statement, which patterns are refused and
 * how lines are joined into statements that remember their place.
 */
#include "content/Script.h"

#include <gmock/gmock.h>

#include "tests/tools/TemporaryFolder.h"

namespace content {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST(ScriptTest, PatternsExpand) {
    // Later groups vary fastest, and $1 is the value of the first. Sums run from left to right
    // without precedence: for 3, [$1-1*90] is (3 - 1) * 90 = 180. An empty range such as {2..1}
    // leaves no statement at all.
    const struct {
        const char* statement;
        Words expected;
    } cases[] = {
        {"a{1..2}{,_x} $2$1", {"a1 1", "a1_x _x1", "a2 2", "a2_x _x2"}},
        {"{violet:purple,red} $1", {"violet purple", "red red"}},
        {"n{1,3} +p{2..$1}", {"n1", "n3 +p2 +p3"}},
        {"{3}-[$1-1] [$1-1*90] [$1*-2/4]", {"3-2 180 -1.5"}},
        {"none{2..1}", {}},
    };
    for (const auto& [statement, expected] : cases) {
        std::vector<Words> lines;
        for (const std::string& line : expected)
            lines.push_back(splitWords(line));
        EXPECT_EQ(expandPatterns(splitWords(statement), 0), lines) << statement;
    }
}

TEST(ScriptTest, MalformedPatternsAreRefused) {
    for (const char* statement : {"a{1..2", "a{1..x}", "a [1+]", "a [$1*2]", "a [2^3]"})
        EXPECT_THROW(expandPatterns(splitWords(statement), 0), Error) << statement;
}

TEST(ScriptTest, IndentedLinesContinueAStatement) {
    const TemporaryFolder folder;
    const auto statements = readStatements(folder.write("s.txt", "# comment\na b\n    a c\n\nd"));
    ASSERT_EQ(statements.size(), 2u);
    EXPECT_THAT(statements[0].words, ElementsAre("a", "b", "a", "c"));
    EXPECT_THAT(statements[1].place, EndsWith("s.txt:5"));
}

}  // namespace
}  // namespace content
