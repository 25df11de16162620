/*
 * Runs script calls against a scene manager and its behaviour tree, and compares what the scripts
 * return, what the C++ side then holds and which errors were reported. A script result arrives as
 * text, so numbers and booleans are compared as strings. Taking the errors also empties them, so
 * each check sees just what was reported since the previous one. The cases cover how far a
 * variable reaches, how text turns into numbers, lists with their index limits, and the notice
 * that asks the game to show variables again.
 */
#include "lumora/scripting/NotifyDevelopmentDelegate.h"
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using VariableOperationsTest = ScriptTest;

TEST_F(VariableOperationsTest, VariablesReachAsFarAsTheirKind) {
    QuorvelOrvManager* const panel = addSubScene("panel");
    const auto other = engine::adopt(new orv::OrvBehaviacTree(panel, "other"));
    QuorvelErrorInfo error;

    // The three setters write to different places: to the global variables, to the calling scene's
    // own manager, and to the manager of the sub scene found under the path "panel".
    call("setGlobalDataVar('b', 'world', '1')");
    call("setCustomDataVar('b', 'scene', '2')");
    call("setSubQuorvelCoderDataVar('b', 'panel', 'from outside', '3')");
    EXPECT_EQ(call("getGlobalString('world')"), "1");
    EXPECT_EQ(call("getCustomString('scene')"), "2");
    EXPECT_EQ(panel->getCoderString("from outside", error), "3");
    EXPECT_EQ(takeErrors(), "");

    // The panel does not see "scene", because that variable was stored in the calling manager.
    // This failure comes back through the error argument and does not join the errors taken below.
    // The first brackets are empty because no id has been set.
    panel->getCustomString("scene", error);
    EXPECT_EQ(error.errorDes, "[]中的没有找到[scene]变量");
    // The variable written into the panel is not readable from the calling scene. A missing string
    // reads as empty text and a missing number as 0, so the reported error is what tells "missing"
    // from a real empty value.
    EXPECT_EQ(call("getCoderString('from outside')"), "");
    EXPECT_EQ(call("getGlobalFloat('nothing')"), "0");
    call("setSubQuorvelCoderDataVar('b', 'cellar', 'x', '1')");
    // Writing calls pass 'b', which leads their error line. The reading calls pass no such name,
    // so their lines start with a blank.
    EXPECT_EQ(takeErrors(),
              " 2 []中的没有找到[from outside]变量\n"
              " 2 没有找到全局变量[nothing]\n"
              "b 2 找不到这个路径[cellar]对应的orv文件\n");
}

TEST_F(VariableOperationsTest, ReadsTheNumberATextBeginsWith) {
    // Leading blanks are skipped and reading stops at the first character that does not fit, so "
    // 7.5kg" gives 7.5. Exponents and hexadecimal are understood: "-3e2" is -300 and "0x10" is 16.
    // Text without a number gives 0, and so does 1e99, which is too large for a float. None of
    // these reports an error.
    const std::pair<const char*, const char*> cases[] = {
        {"  7.5kg", "7.5"}, {"12abc", "12"}, {"abc", "0"},  {"", "0"},
        {"-3e2", "-300"},   {"0x10", "16"},  {"1e99", "0"}, {"8", "8"},
    };
    for (const auto& [text, number] : cases) {
        manager->setCustomDataVar("v", text);
        EXPECT_EQ(call("getCustomFloat('v')"), number) << text;
    }
    EXPECT_EQ(takeErrors(), "");
}

TEST_F(VariableOperationsTest, AddsUpWithSixDecimals) {
    struct Case {
        const char* text;
        const char* amount;
        const char* sum;
    };
    // The sum is cut after six decimals, not rounded: 0.0000019 becomes 0.000001. 2.1 + 0.1 falls
    // just short of 2.2 in binary, so it shows as 2.199999. A tiny negative sum loses its sign,
    // nan becomes zero, and an infinity stays as it is. 16777215 lies just below 2^24, the limit
    // up to which a float holds every whole number.
    const Case cases[] = {
        {"0.1", "0.2", "0.300000"},
        {"0", "0.0000019", "0.000001"},
        {"-1.5", "0.25", "-1.250000"},
        {"0.1", "-0.1000001", "0.000000"},
        {"2.1", "0.1", "2.199999"},
        {"15.5", "0.4999", "15.999900"},
        {"15.5", "0.5", "16.000000"},
        {"1076", "1", "1077.000000"},
        {"16777214", "1", "16777215.000000"},
        {"-2000000", "0.5", "-1999999.500000"},
        {"nan", "1", "0.000000"},
        {"-inf", "1", "-inf"},
    };
    for (const Case& each : cases) {
        manager->setCustomDataVar("v", each.text);
        // The amount is pasted in without quotes, so the script passes a number, while the
        // variable itself was stored as text.
        call("addCustomDataVar('b', 'v', " + std::string(each.amount) + ")");
        EXPECT_EQ(call("getCustomString('v')"), each.sum);
    }

    // The id appears in the brackets of the error. Adding to a missing variable reports it but
    // still creates it, counting from 0, so 0 + 2.5 is stored as "2.500000".
    manager->setQuorvelId("hall");
    call("addCustomDataVar('b', 'new', 2.5)");
    EXPECT_EQ(call("getCustomString('new')"), "2.500000");
    EXPECT_EQ(takeErrors(), "b 2 [hall]中的没有找到[new]变量\n");
}

TEST_F(VariableOperationsTest, TemporariesAndParametersBelongToTheirTree) {
    call("storageTemporaryVariables('n', 4)");
    call("storageTemporaryVariablesString('t', 'four')");
    // Joining two results lets one comparison check both calls.
    EXPECT_EQ(call("getLocalTreeFloat('n')") + call("getLocalTreeString('t')"), "4four");
    tree->setFunParameters({{"high", true}}, {{"name", "Ann"}});
    EXPECT_EQ(call("getFunBoolVar('high')") + call("getFunStringVar('name')"), "trueAnn");
    EXPECT_EQ(takeErrors(), "");

    // Numbers, strings and booleans are kept apart by kind, so a name stored as one kind is
    // missing when asked for as another. The caller then gets 0, empty text or false, together
    // with an error.
    EXPECT_EQ(call("getLocalTreeFloat('t')"), "0");
    EXPECT_EQ(call("getLocalTreeString('n')"), "");
    EXPECT_EQ(call("getFunBoolVar('name')"), "false");
    EXPECT_EQ(call("getFunStringVar('high')"), "");
    EXPECT_EQ(takeErrors(),
              " 1 数字临时变量[t]没有被储存\n"
              " 1 字符串临时变量[n]没有被储存\n"
              " 1 Bool函数参数[name]没有被储存\n"
              " 1 字符串函数参数[high]没有被储存\n");
}

TEST_F(VariableOperationsTest, ArgumentsAreForgottenBeforeTheNextCall) {
    call("addFunLocalBoolToMap('high', true)");
    call("addFunLocalStringToMap('name', 'Ann')");
    // Boolean and text arguments are held separately by the tree. The sum of 0 after clearing
    // proves that both are empty, since sizes cannot be negative.
    EXPECT_EQ(tree->getBoolArguments().size() + tree->getTextArguments().size(), 2u);
    call("clearFunLocalMap()");
    EXPECT_EQ(tree->getBoolArguments().size() + tree->getTextArguments().size(), 0u);
}

TEST_F(VariableOperationsTest, Lists) {
    // Reads the list through the manager and not through the script functions under test. The
    // items are single letters, so the joined text shows their order directly.
    const auto items = [&] {
        std::string text;
        for (const std::string& item : manager->getGlobalVector("l"))
            text += item;
        return text;
    };
    // Counting a list that was never filled gives 0 and reports nothing.
    EXPECT_EQ(call("globalListVarCount('l')"), "0");
    for (const char* const item : {"a", "b", "a"})
        call("globalListVarAdd('b', 'l', '" + std::string(item) + "')");
    EXPECT_EQ(call("globalListVarCount('l')"), "3");
    // Duplicates are kept, and a search returns the first match: "a" is at 0 and 2, and 0 is
    // returned.
    EXPECT_EQ(call("globalListVarFindValueID('l', 'a')"), "0");
    EXPECT_EQ(call("globalListVarFindValueID('l', 'b')"), "1");
    EXPECT_EQ(call("globalListVarHasValue('l', 'b')") + call("globalListVarHasValue('l', 'c')"), "truefalse");
    EXPECT_EQ(call("globalListVarIndexValue('l', 1)"), "b");
    // Indices count from 0. Inserting before 0 turns "aba" into "caba", replacing index 3 gives
    // "cabd", and deleting index 1 leaves "cbd".
    call("globalListVarInsertBefore('b', 'l', 0, 'c')");
    EXPECT_EQ(items(), "caba");
    call("globalListVarReplace('b', 'l', 3, 'd')");
    EXPECT_EQ(items(), "cabd");
    call("globalListVarDeleteOne('b', 'l', 1)");
    EXPECT_EQ(items(), "cbd");
    EXPECT_EQ(takeErrors(), "");

    // A failed search also returns 0, the same as a match at the front. Only the error tells them
    // apart, so a script should ask globalListVarHasValue first, which reports nothing for a
    // missing value.
    EXPECT_EQ(call("globalListVarFindValueID('l', 'x')"), "0");
    EXPECT_EQ(call("globalListVarIndexValue('l', 3)"), "");
    call("globalListVarDeleteOne('b', 'l', -1)");
    call("globalListVarReplace('b', 'l', 3, 'x')");
    call("globalListVarDeleteAll('b', 'l')");
    // Inserting needs an existing index, so even index 0 is refused in an empty list. Such a list
    // has to be started with globalListVarAdd.
    call("globalListVarInsertBefore('b', 'l', 0, 'x')");
    EXPECT_EQ(items(), "");
    EXPECT_EQ(takeErrors(),
              " 2 数组【l】中没有找到【x】\n"
              " 2 取值时下标【3】超出的全局数组【l】的上限【3】\n"
              "b 2 删除的下标【-1】超出的全局数组【l】的上限【3】\n"
              "b 2 替换时，下标【3】超出的全局数组【l】的上限【3】\n"
              "b 2 插入时，下标【0】超出的全局数组【l】的上限【0】\n");
}

TEST_F(VariableOperationsTest, AsksTheGameToShowVariablesAgain) {
    struct : NotifyDevelopmentDelegate {
        void onNotifyDevelopment(QuorvelOrvManager*, NotifyDevelopmentWaiter*, const std::string&,
                                 const std::string&, bool, engine::Node*) override {}
        void onUpdateSubQuorvelVariables(const VariablesNotice& notice) override {
            // Both fields are overwritten by each notice, so the checks see the latest one.
            managers = {notice.manager, notice.subSceneManager};
            name = notice.displayName;
        }
        std::vector<QuorvelOrvManager*> managers;
        std::string name;
    } game;
    // Neither a delegate nor the sub scene exists yet, but just the missing delegate is reported,
    // so the path is not complained about before a delegate is there.
    call("updateSubQuorvelVariables('b', 'panel', 'Panel')");
    EXPECT_EQ(takeErrors(), "b 1 没有找到更新子quorvel的所有程序变量的代理:displayNamePanel\n");

    QuorvelOrvManager* const panel = addSubScene("panel");
    manager->setNotifyDevelopmentDelegate4AllChildren(&game);
    call("updateSubQuorvelVariables('b', 'panel', 'Panel')");
    EXPECT_EQ(game.managers, (std::vector<QuorvelOrvManager*>{manager.get(), panel}));
    EXPECT_EQ(game.name, "Panel");
    // An unknown path is reported, yet the delegate is still told, with a null sub scene manager.
    // Implementations must expect that null.
    call("updateSubQuorvelVariables('b', 'cellar', 'Cellar')");
    EXPECT_EQ(game.managers, (std::vector<QuorvelOrvManager*>{manager.get(), nullptr}));
    EXPECT_EQ(takeErrors(), "b 2 找不到这个路径[cellar]对应的orv文件\n");
}

}  // namespace
}  // namespace lumora
