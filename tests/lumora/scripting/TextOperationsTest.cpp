/*
 * Checks the script operations that compare, join and format texts, calculate with numbers and
 * fill labels. Most of them take the names of temporary variables, so a test first stores values
 * under those names, then makes the call as text and compares the result, which is text too.
 * Unknown names and bad arguments show up in the collected errors, which are emptied whenever they
 * are read.
 */
#include "engine/sprite/Sprite.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"
#include "tests/lumora/scripting/ScriptTest.h"
#include "tests/tools/FindNodes.h"

namespace lumora {
namespace {

class TextOperationsTest : public ScriptTest {
protected:
    // Stores the texts under names that the calls use. In "candy" and "empty" the name differs
    // from the text, which shows that a call looks the variable up.
    TextOperationsTest() {
        for (const auto& [name, text] : {std::pair{"ab", "ab"}, {"b", "b"}, {"candy", "糖"}, {"empty", ""}})
            tree->storageTemporaryVariablesString(name, text);
    }

    // Stores x as a temporary variable and passes its name first. Further arguments must bring
    // their own comma: with -7 and ", 'three'" the call is numModOperator('x', 'three').
    std::string callWith(const std::string& operation, float x, const std::string& more = "") {
        tree->storageTemporaryVariables("x", x);
        return call(operation + "('x'" + more + ")");
    }
};

TEST_F(TextOperationsTest, ComparesAndJoinsTexts) {
    EXPECT_EQ(call("findSubString('ab', 'b')") + call("findSubString('b', 'ab')"), "truefalse");
    EXPECT_EQ(call("findSubString('b', 'empty')"), "true");
    EXPECT_EQ(call("stringEqual('ab', 'ab')") + call("stringEqual('ab', 'b')"), "truefalse");
    // The length counts bytes: the one character takes three in UTF-8.
    EXPECT_EQ(call("stringLen('candy')"), "3");
    EXPECT_EQ(call("stringLink('ab', 'candy')"), "ab糖");
    EXPECT_EQ(takeErrors(), "");

    // A missing variable adds nothing and the joining goes on: "ab", "b", nothing, "糖" and "ab"
    // again.
    EXPECT_EQ(call("stringLinkMoreOperator('ab', 'b', 'none', 'candy', 'ab')"), "abb糖ab");
    EXPECT_EQ(takeErrors(), " 1 字符串临时变量[none]没有被储存\n");
}

TEST_F(TextOperationsTest, FormatsNumbersWithoutRounding) {
    EXPECT_EQ(call("floatToString(1.5)"), "1.500000");
    EXPECT_EQ(call("stringToFloat('2.5 kg')"), "2.5");
    // Surplus digits are cut off, so 2.999 with one digit gives 2.9 and not 3.0. A negative count
    // of digits works like 0, a cut to zero keeps its minus sign, and infinity still gets its
    // zeros.
    const std::pair<const char*, const char*> cases[] = {
        {"2.999, 1", "2.9"},
        {"3.14159, 2", "3.14"},
        {"2.5, 0", "2"},
        {"-0.5, 0", "-0"},
        {"1, 8", "1.00000000"},
        {"2.5, -3", "2"},
        {"stringToFloat('inf'), 2", "inf.00"},
    };
    for (const auto& [arguments, text] : cases)
        EXPECT_EQ(call("floatFormat(" + std::string(arguments) + ")"), text) << arguments;
}

TEST_F(TextOperationsTest, Calculates) {
    const float x = 0.25f;
    // The index in this table is the function number passed to numberOperator. The chosen x of
    // 0.25 lies within the domain of every entry, including the arc functions and the logarithms.
    const float results[] = {x,
                             0,
                             1,
                             0.5f,
                             std::sin(x),
                             std::cos(x),
                             std::tan(x),
                             std::asin(x),
                             std::acos(x),
                             std::atan(x),
                             std::log(x),
                             std::log10(x),
                             std::exp(x),
                             std::pow(10.0f, x)};
    for (int function = 0; function < 14; function++) {
        const std::string result = callWith("numberOperator", x, ", " + std::to_string(function));
        EXPECT_NEAR(std::stof(result), results[function], 1e-5) << function;
    }
    EXPECT_EQ(takeErrors(), "");

    // Numbers just outside 0 to 13, on either side, give 0 and an error.
    EXPECT_EQ(callWith("numberOperator", 1, ", 14"), "0");
    EXPECT_EQ(callWith("numberOperator", 1, ", -1"), "0");
    EXPECT_EQ(takeErrors(), " 1 数学处理类型[14]，我不认识\n 1 数学处理类型[-1]，我不认识\n");
}

TEST_F(TextOperationsTest, FindsRemainders) {
    tree->storageTemporaryVariables("three", 3);
    // The remainder takes the sign of the dividend: -7 is -2 times 3 with -1 left. Fractions are
    // kept, so 5.5 leaves 2.5.
    EXPECT_EQ(callWith("numModOperator", -7, ", 'three'"), "-1");
    EXPECT_EQ(callWith("numModOperator", 5.5f, ", 'three'"), "2.5");
    tree->storageTemporaryVariables("zero", 0);
    // The zero divisor is the one error reported, although the dividend "none" is not stored
    // either.
    EXPECT_EQ(call("numModOperator('none', 'zero')"), "0");
    EXPECT_EQ(takeErrors(), " 1 被除数不能是0，亲\n");
}

TEST_F(TextOperationsTest, RoundsToWholeNumbers) {
    // The results are those of adding a half and cutting off the fraction: -2.7 becomes -2.2 and
    // then -2, and -1.5 gives -1. Numbers too large for a 32-bit integer end at its limits, and
    // NaN gives 0.
    const std::pair<float, const char*> cases[] = {
        {2.5f, "3"},   {2.4f, "2"},           {-2.7f, "-2"},           {-0.4f, "0"},
        {-1.5f, "-1"}, {1e20f, "2147483647"}, {-1e20f, "-2147483648"}, {std::nanf(""), "0"},
    };
    for (const auto& [number, text] : cases)
        EXPECT_EQ(callWith("numRandOperator", number), text) << number;
}

TEST_F(TextOperationsTest, DrawsBetweenTwoNumbers) {
    tree->storageTemporaryVariables("low", -1);
    std::set<std::string> drawn;
    for (int i = 0; i < 50; i++) {
        // The larger bound comes first here, so the order of the two does not matter. More than 40
        // different results out of 50 rule out whole numbers, of which the range holds just four.
        const std::string number = callWith("randOperator", 2, ", 'low'");
        EXPECT_TRUE(std::stof(number) >= -1 && std::stof(number) <= 2) << number;
        drawn.insert(number);
    }
    EXPECT_GT(drawn.size(), 40u);
    EXPECT_EQ(call("randOperator('low', 'low')"), "-1");
}

TEST_F(TextOperationsTest, LabelsShowTitlesAndFillTheirPlaceholders) {
    add("plain", engine::Label::create());
    add("pair", OrvLabel::create());
    LabelPlus* const stack = add("stack", LabelPlus::create());
    stack->addLabel(true);
    add("picture", engine::Sprite::create());
    // Collects the text of every label below the root, one per line. The three nodes with titles
    // yield five lines, so a composite label has to pass a title on to the labels inside it.
    const auto texts = [&] {
        std::string all;
        for (const engine::Label* const label : findNodes<engine::Label>(manager->getRootNode()))
            all += label->getString() + "\n";
        return all;
    };

    for (const std::string key : {"plain", "pair", "stack"})
        call("setLabelTitle('b', '" + key + "', '#!1 of #!2')");
    EXPECT_EQ(texts(), "#!1 of #!2\n#!1 of #!2\n#!1 of #!2\n#!1 of #!2\n#!1 of #!2\n");
    // The arguments name variables: "#!1" becomes the text of "b" and "#!2" that of "ab". The
    // title has no use for the last two.
    for (const std::string key : {"plain", "pair", "stack"})
        call("updateLabelPlaceHolder('b', '" + key + "', 'b', 'ab', 'empty', 'empty')");
    EXPECT_EQ(texts(), "b of ab\nb of ab\nb of ab\nb of ab\nb of ab\n");
    EXPECT_EQ(takeErrors(), "");

    call("setLabelTitle('b', 'picture', 'x')");
    // The missing variable is reported before the missing scene, so the texts are looked up first.
    call("updateSceneLabelPlaceHolder('b', 'cellar', 'plain', 'ab', 'none', 'b', 'b')");
    EXPECT_EQ(takeErrors(),
              "b 2 [picture] 名字对应的节点不是字体\n"
              " 1 字符串临时变量[none]没有被储存\n"
              "b 2 找不到这个路径[cellar]对应的orv文件\n");
}

TEST_F(TextOperationsTest, ReachesLabelsOfEmbeddedScenes) {
    // The label is known to the embedded scene's manager alone, so the call must find that manager
    // by its path.
    engine::Label* const label = addTo(addSubScene("panel"), "title", engine::Label::create());
    call("setSceneLabelTitle('b', 'panel', 'title', 'Hello')");
    EXPECT_EQ(label->getString(), "Hello");
}

}  // namespace
}  // namespace lumora
