/*
 * Checks how a tree calls other trees, as loops, functions or receivers of messages, and how it
 * asks the game for something. A call starts the other tree, and a separate state operation makes
 * the caller wait for it, so leaving that out lets both run side by side. Most tests let each tree
 * write into a list of its scene, and the order of the texts shows who ran when. For requests, the
 * fixture itself plays the game: it records what it hears and answers at once or later through the
 * waiter.
 */
#include "lumora/scripting/NotifyDevelopmentDelegate.h"
#include "lumora/scripting/waiters/NotifyDevelopmentWaiter.h"
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

/// The trees of these tests write texts into a list of the scene with write().
class CallOperationsTest : public ScriptTest {
protected:
    // The text is an expression of the script, so a literal needs its own quotes, as in
    // write("'end'").
    static std::string write(const std::string& text) {
        return "globalListVarAdd('b', 'written', " + text + ")";
    }
    /// Returns what was written since the last call.
    std::string takeWritten(QuorvelOrvManager* writer) {
        std::string all;
        // The exchange empties the list in the scene and hands the old texts to the loop, so
        // nothing is returned twice.
        for (const std::string& text : std::exchange(writer->getGlobalVector("written"), {}))
            all += text;
        return all;
    }
    std::string takeWritten() { return takeWritten(manager.get()); }

    QuorvelOrvManager* const panel = addSubScene("panel");
};

// ---- Loops

const std::string writeRound = "globalListVarAdd('b', 'written', floatFormat(getLoopTimes(), 0))";
// In rounds other than the third the condition succeeds and the selector is done. In the third it
// fails, and the selector goes on to onLoopEnd(). The body itself continues after that.
const std::string endAfterThree =
    "<selector><condition>getLoopTimes() != 3</condition>"
    "<action>onLoopEnd()</action></selector>";
const std::string takeFrames = "<wait frames='2'/>";

// A body that takes no time is finished before the caller reaches its query, so the last '-' comes
// before "end". When the body waits for frames, the caller is already waiting, and onLoopEnd()
// wakes it at once: "end" is written before the body gets to its last '-'.
TEST_F(CallOperationsTest, LoopRunsItsBodyUntilThatEndsIt) {
    for (const bool takesTime : {false, true}) {
        saveTree("body", {writeRound, takesTime ? takeFrames : write("'.'"), endAfterThree, write("'-'")});
        run({"startLoop('body')", "getLoopState('body')", write("'end'")});
        step(30);
        EXPECT_EQ(takeWritten(), takesTime ? "1-2-3end-" : "1.-2.-3.-end");
        // The next round saves another "body" under the same name, and the workspace would go on
        // using the tree it has loaded.
        behaviour::Workspace::getInstance()->unloadTrees();
    }
}

// Each loop has its own count. The inner one starts again from 1 in every round of the outer one,
// and its onLoopEnd() does not end the outer loop.
TEST_F(CallOperationsTest, LoopsMayBeNested) {
    saveTree("inner", {writeRound, endAfterThree});
    saveTree("outer", {write("' '"), "startLoop('inner')", "getLoopState('inner')", endAfterThree});
    run({"startLoop('outer')", "getLoopState('outer')", write("' end'")});
    step(30);
    EXPECT_EQ(takeWritten(), " 123 123 123 end");
}

TEST_F(CallOperationsTest, LongLoopTakesSeveralFrames) {
    saveTree("body", {"setCustomDataVar('b', 'rounds', floatFormat(getLoopTimes(), 0))",
                      "<selector><condition>getLoopTimes() != 3000</condition>"
                      "<action>onLoopEnd()</action></selector>"});
    run({"startLoop('body')", "getLoopState('body')", write("'end'")});
    // 3000 rounds are not run in one go: the caller has not passed its query when run() returns,
    // though the body never waits. The rest is spread over the following frames.
    EXPECT_EQ(takeWritten(), "");
    step(30);
    EXPECT_EQ(takeWritten(), "end");
    EXPECT_EQ(call("getCustomString('rounds')"), "3000");
}

TEST_F(CallOperationsTest, LoopEndsWithTheTreeThatWaitsForIt) {
    // The caller ends after 4 frames, while the body is in the waits of its first round. That
    // round is still completed: it writes 1 before the caller ends and 0 afterwards, since
    // getLoopTimes() is 0 without a loop. No second round follows.
    saveTree("body", {takeFrames, writeRound, takeFrames, takeFrames, takeFrames, "onLoopEnd()", writeRound});
    run({"startLoop('body')", "<wait frames='4'/>"});
    step(30);
    EXPECT_EQ(takeWritten(), "10") << "the body that was running has no loop any more";
}

TEST_F(CallOperationsTest, MissingTreeIsAFailure) {
    for (const std::string start : {"startLoop('none')", "customFunc('b', 'none')"}) {
        call(start);
        // The failed start is kept as the state of the calling tree, so even a function's failure
        // can be read with getLoopState().
        EXPECT_EQ(call("getLoopState('')"), "2") << start;
    }
    call("orvCustomFunc('b', 'cellar', 'none')");
    EXPECT_EQ(takeErrors(), "b 2 找不到这个路径[cellar]对应的orv文件\n");
    EXPECT_EQ(call("getSubOrvTreeState('')"), "2");
    EXPECT_EQ(call("getLoopTimes()"), "0") << "this tree has no loop";
    call("onLoopEnd()");
}

// ---- Functions

TEST_F(CallOperationsTest, FunctionsGetArgumentsAndAreAwaited) {
    // The tree writes the name, waits, writes '!' because isKnown is true, and then fails at
    // isLate. The '?' is never reached.
    saveTree("greet",
             {write("getFunStringVar('name')"), takeFrames, "<condition>getFunBoolVar('isKnown')</condition>",
              write("'!'"), "<condition>getFunBoolVar('isLate')</condition>", write("'?'")});
    // The arguments are set once and serve both calls: the function in the panel gets the same
    // name and writes "Ann!" too.
    run({"addFunLocalStringToMap('name', 'Ann')", "addFunLocalBoolToMap('isKnown', true)",
         "addFunLocalBoolToMap('isLate', false)", "customFunc('b', 'greet')", "getSubOrvTreeState('greet')",
         write("' back '"), "orvCustomFunc('b', 'panel', 'greet')", "getTreeState()", write("'end'")});
    EXPECT_EQ(takeWritten(), "Ann");
    // The panel's trees need updates of their own, or its "greet" would not get past the wait for
    // frames.
    panel->parseTreeMapAndStartUpdate();
    step(30);
    EXPECT_EQ(takeWritten(), "! back end") << "a function's failure does not matter";
    EXPECT_EQ(takeWritten(panel), "Ann!");
}

TEST_F(CallOperationsTest, CallerNeedNotWait) {
    saveTree("slow", {takeFrames, write("'slow '")});
    run({"customFunc('b', 'slow')", "customFunc('b', 'slow')"});
    // The caller has ended before any frame has passed. Both calls of "slow" still finish, each as
    // a run of its own.
    EXPECT_NE(takeTrace().find("end tree1::1 1"), std::string::npos);
    step(30);
    EXPECT_EQ(takeWritten(), "slow slow ");
}

TEST_F(CallOperationsTest, MessagesStartTreesAtOnce) {
    saveTree("hear", {write("getFunStringVar('消息参数')")});
    // The message "hello" is bound to the tree "hear". 'who' names a variable whose value reaches
    // that tree as an argument, and "Bob" comes before '.' because the tree runs inside
    // messageSend().
    manager->setTriggers({{"msg", {{"hello", "hear"}}}});
    run({"storageTemporaryVariablesString('who', 'Bob')", "messageSend('b', 'hello', 'who')", write("'.'")});
    EXPECT_EQ(takeWritten(), "Bob.");
}

// ---- Requests to the game

class NotifyDevelopmentTest : public CallOperationsTest, public NotifyDevelopmentDelegate {
protected:
    NotifyDevelopmentTest() {
        // The same delegate serves the embedded scene.
        manager->setNotifyDevelopmentDelegate4AllChildren(this);
        tree->storageTemporaryVariablesString("what", "open");
        tree->storageTemporaryVariablesString("which", "shop");
    }
    void onNotifyDevelopment(QuorvelOrvManager* scene, NotifyDevelopmentWaiter* request,
                             const std::string& function, const std::string& parameter, bool wait,
                             engine::Node* node) override {
        // The request names the scene of the calling tree, even when the node belongs to the
        // panel.
        EXPECT_EQ(scene, manager.get());
        heard = function + "(" + parameter + ")" + (wait ? " waits" : "");
        target = node;
        waiter = request;
        // Answering in here means that the answer arrives before the tree has asked for the state
        // of its request.
        if (answersAtOnce)
            waiter->notifyDevelopmentEnd();
    }

    engine::Node* const star = add("star", engine::Node::create());
    engine::Node* const inner = addTo(panel, "star", engine::Node::create());

    std::string heard;
    engine::Node* target = nullptr;
    // Holds the waiter beyond the tree's interest in it, so that a test can answer late or twice.
    engine::RefPtr<NotifyDevelopmentWaiter> waiter;
    bool answersAtOnce = false;
};

TEST_F(NotifyDevelopmentTest, GameHearsTheRequest) {
    const struct {
        std::string call;
        std::string heard;
        engine::Node* node;
    } requests[] = {
        {"notifyDevelopment('b', 'what')", "open()", nullptr},
        {"notifyDevelopmentWait('b', 'what')", "open() waits", nullptr},
        {"notifyDevelopmentWithParam('b', 'what', 'which')", "open(shop)", nullptr},
        {"notifyDevelopmentWithParamWait('b', 'what', 'which')", "open(shop) waits", nullptr},
        {"notifyDevelopmentWithParamAndNode('b', 'what', 'which', 'star')", "open(shop)", star},
        {"notifyDevelopmentWithParamAndNodeWait('b', 'what', 'which', 'star')", "open(shop) waits", star},
        {"notifyDevelopmentWithParamAndSuborvNode('b', 'what', 'which', 'panel', 'star')", "open(shop)",
         inner},
        {"notifyDevelopmentWithParamAndSuborvNodeWait('b', 'what', 'which', 'panel', 'star')",
         "open(shop) waits", inner},
    };
    for (const auto& request : requests) {
        call(request.call);
        EXPECT_EQ(heard, request.heard) << request.call;
        EXPECT_EQ(target, request.node) << request.call;
    }
    EXPECT_EQ(takeErrors(), "");

    // A missing node is reported, but the game still hears the request. The last one in the table
    // left inner in target, so the null must come from this call.
    call("notifyDevelopmentWithParamAndNode('b', 'what', 'which', 'ghost')");
    EXPECT_EQ(target, nullptr);
    EXPECT_EQ(takeErrors(), "b 2 没找到【】中的【ghost】节点\n");
}

TEST_F(NotifyDevelopmentTest, TreeWaitsForTheAnswer) {
    const std::vector<std::string> lines{"storageTemporaryVariablesString('what', 'open')",
                                         "notifyDevelopmentWait('b', 'what')", write("'asked '"),
                                         "getNotifyDevelopmentState('f')", write("'end'")};
    run(lines);
    step(10);
    EXPECT_EQ(takeWritten(), "asked ");
    waiter->notifyDevelopmentEnd();
    EXPECT_EQ(takeWritten(), "end") << "it goes on at once";
    // The tree has already gone on; a second answer must change nothing.
    waiter->notifyDevelopmentEnd();

    // The answer now comes during the request itself. It has to be remembered, or the query would
    // wait forever; no step is needed to reach 'end'.
    answersAtOnce = true;
    run(lines);
    EXPECT_EQ(takeWritten(), "asked end");
}

TEST_F(NotifyDevelopmentTest, RequestThatNobodyHearsIsAFailure) {
    manager->setNotifyDevelopmentDelegate4AllChildren(nullptr);
    // Without a delegate a waiting request fails at once instead of leaving the tree waiting for
    // an answer that cannot come.
    call("notifyDevelopmentWait('b', 'what')");
    EXPECT_EQ(call("getNotifyDevelopmentState('open')"), "2");
    EXPECT_EQ(takeErrors(), "b 2 没有找到处理请求[open]的代理\n");
    call("notifyDevelopment('b', 'what')");
    EXPECT_EQ(takeErrors(), "") << "it expects no answer";
}

}  // namespace
}  // namespace lumora
