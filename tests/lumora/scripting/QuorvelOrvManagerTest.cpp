/*
 * Drives a manager through the life of its behaviour trees: starting, updating, triggers, pausing,
 * limits and the closing of scenes, then work that trees wait for. Trees are saved as XML, started
 * by name and executed once at their start, later by frames. They leave texts in the global list
 * "written", which takeWritten() empties, while the trace records starts, steps and ends. The
 * onStep hook runs inside a step, which lets a test stop trees, send messages or destroy a scene
 * in the middle of an execution.
 */
#include "lumora/scripting/QuorvelOrvManager.h"

#include "engine/ui/Control.h"
#include "lumora/scripting/BTManger.h"
#include "lumora/scripting/BehaviacFileManager.h"
#include "lumora/scripting/waiters/AsyncWaiter.h"
#include "lumora/scripting/waiters/WaitableStateBase.h"
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using behaviour::Status;
using engine::Control;

/// The trees of these tests write texts into a list with write().
class QuorvelOrvManagerTest : public ScriptTest {
protected:
    /// Returns what was written since the last call.
    std::string takeWritten(QuorvelOrvManager* writer) {
        std::string all;
        // Swapping in an empty list hands the texts over once, so the next call returns just newer
        // ones.
        for (const std::string& text : std::exchange(writer->getGlobalVector("written"), {}))
            all += text;
        return all;
    }
    std::string takeWritten() { return takeWritten(manager.get()); }

    /// Removes the root of a scene in the middle of a tree, which destroys that scene.
    void closeWithNextStep(engine::Node* root) {
        // The hook can run again after the root is gone, so it holds a weak pointer and then does
        // nothing.
        onStep = [closing = engine::WeakPtr<engine::Node>(root)](const std::string&) {
            if (closing)
                closing->removeFromParent();
        };
    }
};

// Returns the source of a script call, to be put into a tree. The text lands between single quotes
// and must not contain one.
std::string write(const std::string& text) {
    return "globalListVarAdd('b', 'written', '" + text + "')";
}

// Each execution of this loop writes one "a", so the length of the written text counts executions.
const std::string writeForEver = "<loop><action>" + write("a") + "</action></loop>";
const std::string fail = "<condition>1 == 2</condition>";
const std::string waitForEver = "<wait seconds='1000'/>";

// ---- Trees

TEST_F(QuorvelOrvManagerTest, ExecutesATreeAtItsStartAndFromTheSecondUpdateOn) {
    EXPECT_EQ(run({writeForEver}), "tree1::1");
    EXPECT_EQ(takeWritten(), "a");
    // The start has already executed the tree, so the first update after it does not execute it
    // again.
    manager->update();
    EXPECT_EQ(takeWritten(), "");
    manager->update();
    manager->update();
    EXPECT_EQ(takeWritten(), "aa");
    step(3);
    EXPECT_EQ(takeWritten(), "aaa") << "the scene updates its manager";
}

TEST_F(QuorvelOrvManagerTest, EndedTreeIsReportedOnceAndReleased) {
    EXPECT_EQ(run({write("a"), fail, write("b")}), "tree1::1");
    // The failing condition keeps the second write from running, so there is one step. The last
    // number is the result: 2 here after a failure, 1 where a tree succeeds.
    EXPECT_EQ(takeTrace(), "start tree1::1\nstep tree1::1 b\nend tree1::1 2\n");
    step(3);
    EXPECT_EQ(takeWritten() + takeTrace(), "a");
}

TEST_F(QuorvelOrvManagerTest, UpdatesTreesInTheOrderOfTheirNames) {
    saveTree("t", {"<loop><action>globalListVarAdd('b', 'written', getFunStringVar('n'))</action></loop>"});
    for (int i = 1; i <= 10; ++i)
        manager->runBehaviacTree("t", {}, {{"n", std::to_string(i) + " "}});
    // This is the update that executes nothing after a start; the texts of the starts themselves
    // are then thrown away.
    manager->update();
    takeWritten();
    manager->update();
    // Names are compared as text, so t::10 comes between t::1 and t::2.
    EXPECT_EQ(takeWritten(), "1 10 2 3 4 5 6 7 8 9 ");
}

TEST_F(QuorvelOrvManagerTest, FindsTreesDirectlyAndInTheirFolder) {
    saveTree("Quorvel_BT/inside", {write("a")});
    EXPECT_EQ(manager->runBehaviacTree("inside"), "inside::1");
    EXPECT_EQ(takeWritten(), "a");
    // An empty name means that no tree was started, whether its file is missing or has no content.
    EXPECT_EQ(manager->runBehaviacTree("nowhere"), "");
    folder.write("empty.xml", "");
    EXPECT_EQ(manager->runBehaviacTree("empty"), "");
}

TEST_F(QuorvelOrvManagerTest, ReportsErrorsAsJson) {
    struct : OrvBehaviacTreeTraceDelegate {
        void onError(const std::string& error) override { errors += error; }
        std::string errors;
    } trace;
    manager->setTreeTraceDelegate(&trace);
    call("setSubQuorvelCoderDataVar('b1', 'p', 'x', '1')");
    EXPECT_EQ(trace.errors,
              R"({"blockId": "b1", "errorDes": "找不到这个路径[p]对应的orv文件", "errorType": 2, )"
              R"("treeName": "test"})");
}

// ---- Triggers

TEST_F(QuorvelOrvManagerTest, ClickRunsTheTreesOfAllScenesAroundTheButton) {
    QuorvelOrvManager* const panel = addSubScene("panel");
    // Each enclosing scene is listed with the path from it to the button's scene. That path goes
    // before the button's name, so the same button is "ok" for panel and "panel::ok" for the outer
    // scene.
    panel->setRootManagers({{"panel", manager.get()}, {"", panel}});
    saveTree("inner", {write("inner")});
    saveTree("outer", {write("outer")});
    panel->setTriggers({{"btn", {{"ok", "inner"}}}});
    manager->setTriggers({{"btn", {{"panel::ok", "outer"}}}});
    Control* const button = addTo(panel, "ok", Control::create());

    // Pressing alone starts nothing; the trees run when the touch is lifted inside the button.
    button->sendEvent(engine::ControlEvent::touchDown);
    EXPECT_EQ(takeWritten(panel) + takeWritten(), "");
    button->sendEvent(engine::ControlEvent::touchUpInside);
    EXPECT_EQ(takeWritten(panel), "inner");
    EXPECT_EQ(takeWritten(), "outer");
}

TEST_F(QuorvelOrvManagerTest, AButtonHasOnlyTheKeyThatItGotLast) {
    saveTree("t", {write("a")});
    manager->setTriggers({{"btn", {{"ok", "t"}, {"old", "t"}}}});
    Control* const button = add("old", Control::create());
    // Both keys lead to the same tree, so a single "a" proves two things: the key "old" no longer
    // counts, and registering "ok" twice does not run its tree twice.
    for (int i = 0; i < 2; ++i)
        manager->onResolveORVControlQuorvel(manager.get(), "", "ok", button);
    button->sendEvent(engine::ControlEvent::touchUpInside);
    EXPECT_EQ(takeWritten(), "a");
}

TEST_F(QuorvelOrvManagerTest, MessageReachesAllScenesThatAreShown) {
    QuorvelOrvManager* const panel = addSubScene("panel");
    panel->parseTreeMapAndStartUpdate();
    saveTree("hear", {"globalListVarAdd('b', 'written', getFunStringVar('消息参数'))"});
    manager->setTriggers({{"msg", {{"hello", "hear"}}}});
    panel->setTriggers({{"msg", {{"hello", "hear"}}}});

    // The sender hears its own message too. "Bob" appears nowhere because no scene has a trigger
    // for "goodbye".
    panel->messageSend("hello", "Ann");
    panel->messageSend("goodbye", "Bob");
    EXPECT_EQ(takeWritten() + takeWritten(panel), "AnnAnn");

    panel->getRootNode()->removeFromParent();
    manager->messageSend("hello", "Cid");
    EXPECT_EQ(takeWritten(), "Cid");

    // The app's Java side can send a text under any name.
    std::string text = "not a message between scripts";
    // Uses the event name of the messages, once with a foreign text as data and once with none.
    // Neither may be read as a message.
    director->getEventDispatcher()->dispatchCustomEvent("__rsm_quorvelOrvManager__event__sys", &text);
    director->getEventDispatcher()->dispatchCustomEvent("__rsm_quorvelOrvManager__event__sys");
    EXPECT_EQ(takeWritten(), "");
}

TEST_F(QuorvelOrvManagerTest, TreesThatStartEachOtherWithoutEndAreStopped) {
    // Both steps carry the block "b", so each tree sends two messages at each of them and the
    // number of trees would grow without bound.
    saveTree("echo", {"setCustomDataVar('b', 'x', '')", write(".")});
    manager->setTriggers({{"msg", {{"hello", "echo"}}}});
    onStep = [&](const std::string& block) {
        if (block == "b") {
            manager->messageSend("hello", "");
            manager->messageSend("hello", "");
        }
    };
    manager->messageSend("hello", "");
    // Each tree writes one dot, so the size counts the trees that got as far as writing.
    const size_t answers = takeWritten().size();
    EXPECT_GT(answers, 100u);
    EXPECT_LE(answers, 1001u);
    EXPECT_NE(log.text().find("Scripts call each other without end"), std::string::npos);
    onStep = nullptr;
    // The hook is gone, but the stop lasts for the rest of the frame, so even this harmless
    // message goes unanswered until step().
    manager->messageSend("hello", "");
    EXPECT_EQ(takeWritten(), "");
    step();
    manager->messageSend("hello", "");
    EXPECT_EQ(takeWritten(), ".") << "the next frame is free of them";
}

TEST_F(QuorvelOrvManagerTest, TreesThatStoreWithoutEndAreEnded) {
    std::string items;
    for (int i = 0; i < 1000; ++i)
        items += "<action>globalListVarAdd('b', 'l', getLocalTreeString('t'))</action>";
    // The first case doubles a text in each round, so one character would reach about 2^30 after
    // thirty. The second also uses the growing text as a variable name, and the third appends a
    // thousand entries a round.
    const std::pair<const char*, std::string> cases[] = {
        {"text", "<action>storageTemporaryVariablesString('t', stringLink('t', 't'))</action>"},
        {"name",
         "<action>storageTemporaryVariablesString('t', stringLink('t', 't'))</action>"
         "<action>addFunLocalBoolToMap(getLocalTreeString('t'), true)</action>"},
        {"list", items},
    };
    for (const auto& [what, body] : cases) {
        run({"storageTemporaryVariablesString('t', 'x')", "<loop>" + body + "</loop>"});
        for (int i = 0; i < 30; ++i)
            step();
        EXPECT_NE(log.take().find("Scripts store too much"), std::string::npos) << what;
        EXPECT_NE(takeTrace().find("end "), std::string::npos) << what;
        // The list belongs to the manager and outlives the tree that filled it, so it is emptied
        // before the next tree runs.
        manager->getGlobalVector("l").clear();
        run({write("others go on")});
        EXPECT_EQ(takeWritten(), "others go on") << what;
    }
}

TEST_F(QuorvelOrvManagerTest, TreesThatNeverEndAreNotStartedForEver) {
    saveTree("wait", {"<loop/>"});
    int running = 0;
    for (int frame = 0; frame < 10; ++frame) {
        // 3000 starts are tried over ten frames. A refused start returns an empty name and adds
        // nothing, so running counts the accepted ones.
        for (int i = 0; i < 300; ++i)
            running += !manager->runBehaviacTree("wait").empty();
        step();
    }
    EXPECT_GT(running, 1000);
    EXPECT_LT(running, 2000);
    // Stopping the trees makes room again, so the limit concerns trees that are still alive, not
    // starts in total.
    manager->stopAllBehaviacTree();
    EXPECT_NE(manager->runBehaviacTree("wait"), "");
}

TEST_F(QuorvelOrvManagerTest, FunctionGetsItsParameters) {
    saveTree("jump", {"<condition>getFunBoolVar('high')</condition>", write("high")});
    manager->setTriggers({{"func", {{"jump", "jump"}}}});
    EXPECT_EQ(manager->runBehaviacWhitFunName("jump", {{"high", true}}, {}), "jump::1");
    // The condition fails, so this run writes nothing, yet the tree starts and takes the next
    // number.
    EXPECT_EQ(manager->runBehaviacWhitFunName("jump", {{"high", false}}, {}), "jump::2");
    EXPECT_EQ(takeWritten(), "high");
    EXPECT_EQ(manager->runBehaviacWhitFunName("fly", {}, {}), "");
}

// ---- Lifetimes

TEST_F(QuorvelOrvManagerTest, LivesAsLongAsItsRootNode) {
    engine::RefPtr<engine::Node> root = engine::Node::create();
    engine::WeakPtr<QuorvelOrvManager> weak;
    {
        // The block drops the test's own reference, which leaves the root node as the manager's
        // owner.
        const auto held = engine::adopt(new QuorvelOrvManager());
        held->setRootNode(root.get());
        weak = held.get();
    }
    step();
    ASSERT_TRUE(weak);
    // The old root stays alive on purpose: if it still held the manager after the change, the weak
    // pointer would not become empty below.
    const engine::RefPtr<engine::Node> previousRoot = std::exchange(root, engine::Node::create());
    weak->setRootNode(root.get());
    // Registers the manager's own root as a scene embedded in it. This circle must not keep the
    // manager alive.
    weak->onAssignORVQuorvelOrvManagerQuorvelName(nullptr, "", "itself", root.get());
    root = nullptr;
    step();
    EXPECT_FALSE(weak);
}

TEST_F(QuorvelOrvManagerTest, TreesPauseWhileTheirSceneIsAway) {
    const engine::RefPtr<engine::Node> root = manager->getRootNode();
    run({writeForEver});
    // Covers both ways of leaving the scene: a removal without cleanup, where the node may return
    // as it was, and one with cleanup.
    for (const bool cleanup : {false, true}) {
        root->removeFromParentAndCleanup(cleanup);
        takeWritten();
        saveTree("away", {write("b"), "<wait frames='1'/>", write("c")});
        manager->runBehaviacTree("away");
        step(5);
        // The start still executes a tree at once, but without updates even a wait of one frame
        // does not end.
        EXPECT_EQ(takeWritten(), "b");
        scene->addChild(root.get());
        step();
        // Both trees go on in the first frame after the return, and "away" sorts before "tree1",
        // hence c before a.
        EXPECT_EQ(takeWritten(), "ca");
        step(2);
        EXPECT_EQ(takeWritten(), "aa");
    }
}

TEST_F(QuorvelOrvManagerTest, ASceneThatIsNotShownKeepsNoEndedTrees) {
    saveTree("t", {write("a")});
    const auto hidden = engine::RefPtr(engine::Node::create());
    QuorvelOrvManager* const panel = addScene(hidden.get());
    for (int frame = 0; frame < 10; ++frame) {
        for (int i = 0; i < 300; ++i)
            panel->runBehaviacTree("t");
        step();
    }
    // All 3000 trees ran, more than the limit on living trees admits, so ended ones give up their
    // place even though no frame updates this scene.
    EXPECT_EQ(takeWritten(panel).size(), 3000u);
}

TEST_F(QuorvelOrvManagerTest, ClosedSceneReleasesItsTreesAndTellsWhoWaitsForThem) {
    const engine::WeakPtr<QuorvelOrvManager> panel(addSubScene("panel"));
    saveTree("slow", {"<loop/>"});
    // The selector stays on the state of "slow" while that tree runs and moves on to its second
    // branch once the state is a failure.
    run({"orvCustomFunc('b', 'panel', 'slow')",
         "<selector><action>getSubOrvTreeState('slow')</action><action>" + write("failed") +
             "</action></selector>"});
    const engine::WeakPtr<orv::OrvBehaviacTree> slow(panel->createBehaviacTree("slow", {}, {}));
    step(3);
    EXPECT_TRUE(slow);
    EXPECT_EQ(takeWritten(), "");
    panel->getRootNode()->removeFromParent();
    step(2);
    // The manager survives the removal of its root because the embedding scene refers to it, but
    // its trees are released and new ones are refused.
    ASSERT_TRUE(panel) << "the embedding scene still has it";
    EXPECT_FALSE(slow);
    EXPECT_EQ(takeWritten(), "failed");
    EXPECT_EQ(panel->runBehaviacTree("slow"), "");
}

TEST_F(QuorvelOrvManagerTest, StepMayStopAllTrees) {
    run({waitForEver});
    run({"<wait frames='1'/>", write("a"), write("b")});
    run({"<wait frames='1'/>", write("c")});
    takeTrace();
    onStep = [&](const std::string&) { manager->stopAllBehaviacTree(); };
    step(5);
    // The hook stops everything during the first write of tree2, so its second write and the whole
    // of tree3 never run, and stopped trees leave no "end" in the trace.
    EXPECT_EQ(takeTrace(), "step tree2::2 b\n");
}

TEST_F(QuorvelOrvManagerTest, StepMayCloseTheScene) {
    // A scene of its own can be destroyed while the fixture's manager lives on. The weak pointer
    // lets the test see when that happens.
    const engine::WeakPtr<QuorvelOrvManager> closing(addScene(scene.get()));
    closing->setTreeTraceDelegate(this);
    closing->parseTreeMapAndStartUpdate();
    saveTree("t", {"<wait frames='1'/>", write("a"), write("b")});
    closing->runBehaviacTree("t");
    closing->runBehaviacTree("t");
    takeTrace();

    closeWithNextStep(closing->getRootNode());
    step(5);
    EXPECT_FALSE(closing);
    // The tree in execution completes its steps and ends with success although its scene was
    // removed at the first. The tree t::2 is dropped without a trace.
    EXPECT_EQ(takeTrace(), "step t::1 b\nstep t::1 b\nend t::1 1\n") << "the other one ends with the scene";
}

TEST_F(QuorvelOrvManagerTest, ClickMayCloseTheSceneOfItsButton) {
    const engine::WeakPtr<QuorvelOrvManager> closing(addScene(scene.get()));
    closing->setTreeTraceDelegate(this);
    closing->setRootManagers({{"panel", manager.get()}, {"", closing.get()}});
    closing->setTriggers({{"btn", {{"ok", "inner"}}}});
    manager->setTriggers({{"btn", {{"panel::ok", "outer"}}}});
    saveTree("inner", {write("inner")});
    saveTree("outer", {write("outer")});
    Control* const button = addTo(closing.get(), "ok", Control::create());

    step();

    // The scene goes away while the click is still being handed out, and the outer scene's tree
    // has to run all the same.
    closeWithNextStep(closing->getRootNode());
    button->sendEvent(engine::ControlEvent::touchUpInside);
    EXPECT_FALSE(closing);
    EXPECT_EQ(takeWritten(), "outer");
}

// ---- Waiting

/// Work that ends when the test says so.
class TestWork : public WaitableStateBase {
public:
    using WaitableStateBase::onFailureEnd;
    using WaitableStateBase::onSuccessEnd;
    using WaitableStateBase::WaitableStateBase;

    // Does nothing, so the work lasts until a test calls one of the end methods.
    void run(QuorvelErrorInfo&) override {}
    void cancel() override { ++cancelled; }

    int cancelled = 0;
};

/// A tree whose block "start" starts new work to wait for, and whose block "end" ends the current work.
class WaitingTest : public QuorvelOrvManagerTest {
protected:
    WaitingTest() {
        onStep = [this](const std::string& block) {
            if (block == "start")
                start();
            if (block == "end")
                work->onSuccessEnd();
        };
    }

    void runWaiting(const std::vector<std::string>& lines) {
        saveTree("waiting", lines);
        // The tree must be in waiting before it runs, because its first execution may reach the
        // block "start", and the hook then calls start(), which uses it.
        waiting = manager->createBehaviacTree("waiting", {}, {});
        waiting->runBehaviacTree();
    }
    void start() {
        // Forgets that the tree asked for earlier work. Otherwise the end of the new work would
        // execute a tree that has not yet reached its poll.
        waiting->clearPolled();
        QuorvelErrorInfo error;
        work = engine::adopt(new TestWork(waiting.get()));
        waiting->startWaiting(work, error);
    }

    // This reference keeps the tree alive even after the manager has stopped it, so a test that
    // needs it gone must clear it.
    engine::RefPtr<orv::OrvBehaviacTree> waiting;
    engine::RefPtr<TestWork> work;
};

const std::string startWork = "setCustomDataVar('start', 'x', '')";
const std::string endWork = "setCustomDataVar('end', 'x', '')";
const std::string poll = "getTimeLineState('')";

TEST_F(WaitingTest, EndOfWorkExecutesATreeThatHasPolled) {
    // The first poll finds work still running and holds the tree. The end of that work executes
    // the tree at once, which writes "a", starts the second work and stops at the wait.
    runWaiting({startWork, poll, write("a"), startWork, "<wait frames='1'/>", poll, write("b")});
    EXPECT_EQ(takeWritten(), "");
    work->onSuccessEnd();
    EXPECT_EQ(takeWritten(), "a");
    work->onSuccessEnd();
    EXPECT_EQ(takeWritten(), "") << "it has not polled the second work";
    step(3);
    // The second work had ended before the poll, so the tree finds its result when frames bring it
    // there.
    EXPECT_EQ(takeWritten(), "b");
    EXPECT_EQ(work->cancelled, 0);
}

TEST_F(WaitingTest, FailureStaysUntilOtherWorkStarts) {
    runWaiting({startWork, waitForEver});
    work->onFailureEnd();
    EXPECT_EQ(waiting->getWaitableState(), Status::Failure);
    // Asked twice to show that reading the state does not use up the failure.
    EXPECT_EQ(waiting->getWaitableState(), Status::Failure);
    start();
    EXPECT_EQ(waiting->getWaitableState(), Status::Running);
}

TEST_F(WaitingTest, WorkThatEndsDuringAStepDoesNotExecuteTheTreeInsideItself) {
    // The parallel branch polls, and the next one ends the work in the same execution.
    runWaiting({startWork, "<parallel><sequence><action>" + poll + "</action><action>" + write("polled") +
                               "</action></sequence><sequence><action>" + endWork + "</action><action>" +
                               write("ended ") + "</action></sequence></parallel>"});
    // "ended" comes first: the poll saw running work, and its branch goes on only in an execution
    // that follows the current one.
    EXPECT_EQ(takeWritten(), "ended polled");
}

TEST_F(WaitingTest, ReplacedWorkIsCancelledOnceBeforeOtherWorkStarts) {
    runWaiting({startWork, waitForEver});
    // start() replaces work, so the first one is kept here to be inspected.
    const engine::RefPtr<TestWork> first = work;
    start();
    EXPECT_EQ(first->cancelled, 1);
    // A late success of replaced work must not pass for the result of the current one.
    first->onSuccessEnd();
    EXPECT_EQ(waiting->getWaitableState(), Status::Running);
    manager->stopAllBehaviacTree();
    // The test's own reference goes as well, so the tree is destroyed, which cancels the current
    // work but not the first one again.
    waiting = nullptr;
    EXPECT_EQ(first->cancelled, 1);
    EXPECT_EQ(work->cancelled, 1);
    // The work outlives its tree here, and its end must cope with having no tree to tell.
    work->onSuccessEnd();
}

/// Work with a callback that ends when the test says so.
class TestAsyncWork : public AsyncWaiter {
public:
    using AsyncWaiter::AsyncWaiter;
    using AsyncWaiter::onComplete;
    using AsyncWaiter::onEnd;

    void run(QuorvelErrorInfo&) override {}
    void cancel() override { ++cancelled; }

    int cancelled = 0;
};

TEST_F(WaitingTest, CallbackTreeRunsWhenTheWorkIsComplete) {
    saveTree("done", {write("done")});
    QuorvelErrorInfo error;
    std::vector<engine::RefPtr<TestAsyncWork>> works;
    for (int i = 0; i < 4; ++i) {
        works.push_back(engine::adopt(new TestAsyncWork(manager.get(), "done")));
        works.back()->start(error);
    }
    // onEnd() takes the work off the manager's list without running the callback tree;
    // onComplete() does both. Works 1 and 3 remain, in the order of their start.
    works[0]->onEnd();
    EXPECT_EQ(takeWritten(), "");
    works[2]->onComplete();
    EXPECT_EQ(takeWritten(), "done");
    ASSERT_EQ(manager->getAsyncWaiters().size(), 2u);
    EXPECT_EQ(manager->getAsyncWaiters().front(), works[1].get());
}

TEST_F(WaitingTest, EndOfTheSceneCancelsWorkWithCallbacks) {
    QuorvelErrorInfo error;
    auto closing = engine::adopt(new QuorvelOrvManager());
    const auto asyncWork = engine::adopt(new TestAsyncWork(closing.get(), "done"));
    asyncWork->start(error);
    // The work does not keep its manager alive. Destroying the manager cancels it once, and a
    // completion after that must not reach for the manager.
    closing = nullptr;
    EXPECT_EQ(asyncWork->cancelled, 1);
    asyncWork->onComplete();
}

// ---- Shared by all scenes

TEST(BTMangerTest, ServesAssetsToTheTrees) {
    const TestAssets folder;
    folder.write("trees/t.xml", "abcde");
    folder.write("trees/empty.xml", "");
    BehaviacFileManager files;
    // An empty file is refused just like a missing one, so a tree never gets a file without
    // content.
    EXPECT_FALSE(files.FileOpen("/trees/empty.xml"));
    EXPECT_FALSE(files.FileOpen("/trees/none.xml"));
    const auto file = files.FileOpen("/trees/t.xml");
    ASSERT_TRUE(file);
    EXPECT_EQ(file->GetSize(), 5u);
    // Seven dashes and the final zero: the dashes that survive show how far each read wrote.
    char bytes[8] = "-------";
    EXPECT_EQ(file->Read(bytes, 3), 1);
    EXPECT_STREQ(bytes, "abc----");
    // Asks for 8 bytes with 2 left. The result is 1 again, so it tells of success and not of a
    // byte count, and the old "c" stays behind "de".
    EXPECT_EQ(file->Read(bytes, 8), 1);
    EXPECT_STREQ(bytes, "dec----");
    // At the end of the file the result is still 1; only the call without a buffer gives 0.
    EXPECT_EQ(file->Read(bytes, 8), 1);
    EXPECT_EQ(file->Read(nullptr, 8), 0);
}

TEST_F(QuorvelOrvManagerTest, WaitNodesSeeTheEnginesTime) {
    BTManger::getInstance()->startGame();
    run({"<wait seconds='0.5'/>", write("a"), "<wait frames='3'/>", write("b")});
    // At sixty frames a second the wait lasts 30 frames: nothing may be written after 28, and "a"
    // must be there after 32.
    step(28);
    EXPECT_EQ(takeWritten(), "");
    step(4);
    EXPECT_EQ(takeWritten(), "a");
    step(4);
    EXPECT_EQ(takeWritten(), "b");
}

}  // namespace
}  // namespace lumora
