/*
 * Checks that the scripts of a scene file run, pause and end together with the scene they belong
 * to. A test writes behaviour trees as XML, ties them to a button or a function name with a scene
 * builder, reads the scene into the running one, then taps or steps through frames. The trees
 * answer through global or custom variables, a delegate or the log, which the test reads back. A
 * tree's file has to be written before anything runs that tree.
 */
#include <algorithm>

#include "behaviour/Workspace.h"
#include "engine/ui/TableView.h"
#include "lumora/scripting/BTManger.h"
#include "lumora/scripting/NotifyDevelopmentDelegate.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using namespace values;

/// Plays a scene file by touch, as the game does: the reader is gone once the scene is read. Its trees tell
/// what they do through global variables.
class ScriptedSceneTest : public SceneTest {
protected:
    // The workspace is shared by the whole process, and several tests write different trees under
    // the name "open". Unloading keeps one test from running the tree of another.
    ~ScriptedSceneTest() override { behaviour::Workspace::getInstance()->unloadTrees(); }

    /// Adds a button in the middle of the view, whose click runs `tree`.
    static void addButton(SceneBuilder& builder, const std::string& key, const std::string& tree) {
        // The same key goes to the tree's trigger and to the button's script name, and that is
        // what joins the two.
        builder.scriptTree(tree, "btn", key);
        // The button measures 100 by 50 around (320, 568), so a tap there hits it and one at (100,
        // 100) does not.
        builder.root("CCNode")
            .child("CCControlButton")
            .script("button", key)
            .set("preferedSize", size(100, 50))
            .set("position", position(320, 568));
    }
    // Drops the reader before the first step, so whatever the scripts need later has to be held by
    // the scene itself. The returned root belongs to the scene.
    engine::Node* show(const SceneBuilder& builder) {
        engine::Node* const root = read(builder);
        scene->addChild(root);
        reader = nullptr;
        step();
        return root;
    }
    // The error is thrown away because tests also ask for variables that no tree has set yet,
    // which read as an empty text.
    static std::string getGlobal(const std::string& name) {
        QuorvelErrorInfo error;
        return BTManger::getInstance()->getGlobalDataVar(name, error);
    }
};

// The wait of half a second is still on after 25 steps and over after 35. "times" goes from 1 to 2
// with the second click, so a custom variable outlives the run of the tree that set it. A number
// read as text has six decimals.
TEST_F(ScriptedSceneTest, ClickRunsATreeThatTakesTime) {
    folder.write("open.xml", R"(<sequence>
        <action>setGlobalDataVar('b1', 'door', 'opening')</action>
        <wait seconds="0.5"/>
        <action>addCustomDataVar('b2', 'times', 1)</action>
        <action>setGlobalDataVar('b3', 'door', getCustomString('times'))</action>
    </sequence>)");
    SceneBuilder builder;
    addButton(builder, "door", "open");
    show(builder);

    tap({100, 100});
    EXPECT_EQ(getGlobal("door"), "");
    tap({320, 568});
    EXPECT_EQ(getGlobal("door"), "opening");
    step(25);
    EXPECT_EQ(getGlobal("door"), "opening");
    step(10);
    EXPECT_EQ(getGlobal("door"), "1.000000");
    tap({320, 568});
    step(35);
    EXPECT_EQ(getGlobal("door"), "2.000000");
}

// The tree asks for "dor" while the button is called "door". Two taps make the same step fail
// twice, yet the log gets one line, which names the tree, the step and the missing key.
TEST_F(ScriptedSceneTest, AStepThatFindsNoNodeIsNamedOnce) {
    folder.write("open.xml", "<action>showNode('b1', 'dor')</action>");
    SceneBuilder builder;
    addButton(builder, "door", "open");
    show(builder);
    tap({320, 568});
    tap({320, 568});
    ASSERT_EQ(log.lines().size(), 1) << log.text();
    EXPECT_TRUE(log.text().starts_with("Script open, step \"b1\": ")) << log.text();
    EXPECT_TRUE(log.text().find("dor") != std::string::npos) << log.text();
}

// One tap has to start two trees: "inner", tied to the button by the panel's own file, and
// "outer", tied by the hall through "panel::ok", the path of the embedded scene and the key within
// it.
TEST_F(ScriptedSceneTest, ButtonOfAnEmbeddedSceneRunsTreesOfBoth) {
    folder.write("inner.xml", "<action>setGlobalDataVar('b', 'inner', 'clicked')</action>");
    folder.write("outer.xml", "<action>setGlobalDataVar('b', 'outer', 'clicked')</action>");
    SceneBuilder panel;
    addButton(panel, "ok", "inner");
    save("panel.lumora", panel);
    SceneBuilder hall;
    hall.scriptTree("outer", "btn", "panel::ok");
    hall.root("CCNode").child("ORVFile").set("orvFile", orvFile("panel")).script("script", "panel");
    show(hall);

    tap({320, 568});
    EXPECT_EQ(getGlobal("inner"), "clicked");
    EXPECT_EQ(getGlobal("outer"), "clicked");
}

// Here the embedded scene is the root of the file and not a child. Each tree waits three frames
// before it writes, so it is not enough that both start: both must also be carried on from frame
// to frame.
TEST_F(ScriptedSceneTest, FileThatIsOnlyAnEmbeddedSceneRunsTheScriptsOfBoth) {
    folder.write("inner.xml", R"(<sequence><wait frames="3"/>
        <action>setGlobalDataVar('b', 'inner', 'ended')</action></sequence>)");
    folder.write("outer.xml", R"(<sequence><wait frames="3"/>
        <action>setGlobalDataVar('b', 'outer', 'ended')</action></sequence>)");
    SceneBuilder panel;
    addButton(panel, "ok", "inner");
    save("panel.lumora", panel);
    SceneBuilder file;
    file.scriptTree("outer", "btn", "panel::ok");
    file.root("ORVFile").set("orvFile", orvFile("panel")).script("script", "panel");
    show(file);

    tap({320, 568});
    step(10);
    EXPECT_EQ(getGlobal("inner"), "ended");
    EXPECT_EQ(getGlobal("outer"), "ended");
}

/// Shows a table with room for one of its three cells. Each shows a scene whose timeline moves it to and fro,
/// and whose script counts.
class ScriptedTableTest : public ScriptedSceneTest, public NotifyDevelopmentDelegate {
protected:
    // Reads the hall without showing it until the end, because the reader is still needed to get
    // at the managers of the cells.
    ScriptedTableTest() {
        folder.write("count.xml", "<loop><action>addCustomDataVar('b', 'count', 1)</action></loop>");
        folder.write("ask.xml", R"(<sequence>
            <action>storageTemporaryVariablesString('what', 'prize')</action>
            <action>notifyDevelopment('b', 'what')</action>
        </sequence>)");
        SceneBuilder cell;
        const SceneSequence move = cell.sequence("move", 1);
        // A sequence that is followed by itself repeats without end, so the node is still moving
        // whenever a test looks.
        move.then(move);
        cell.autoPlay(move);
        cell.scriptTree("count", "func", "count").scriptTree("ask", "func", "ask");
        cell.root("CCNode").child("CCNode").animate(move, "position",
                                                    {{0, position(0, 0)}, {1, position(100, 0)}});
        save("cell.lumora", cell);
        SceneBuilder hall;
        hall.scriptTree("none", "func", "none");
        hall.root("CCNode")
            .child("CCTableView")
            .set("tableviewOrvFile", tableviewOrvFile("cell"))
            .set("contentSize", size(50, 50));
        table = dynamic_cast<engine::TableView*>(read(hall)->getChildren().front());
        manager = reader->getQuorvelOrvManager();
        // The map also holds the hall's own manager, which is left out here. The test that needs a
        // certain cell looks it up by its root node and does not rely on the order.
        for (const auto& [root, ofScene] : *reader->getQuorvelOrvManagerMapPtr()) {
            if (ofScene != manager)
                cells.push_back(ofScene);
        }
        scene->addChild(manager->getRootNode());
    }

    // Notes the requested function with a blank behind it, so that three requests for "prize" read
    // "prize prize prize ".
    void onNotifyDevelopment(QuorvelOrvManager* /*asking*/, NotifyDevelopmentWaiter* /*waiter*/,
                             const std::string& function, const std::string& /*parameter*/, bool /*wait*/,
                             engine::Node* /*node*/) override {
        heard += function + " ";
    }

    engine::TableView* table;
    engine::RefPtr<QuorvelOrvManager> manager;
    std::vector<engine::RefPtr<QuorvelOrvManager>> cells;
    std::string heard;
};

// Scrolls a cell out of view and back three times. While it is hidden, its counter and its
// timeline must stand still; once shown again, both must go on from where they were.
TEST_F(ScriptedTableTest, ACellGoesOnWhenItIsShownAgain) {
    const engine::Node* const panel = table->cellAtIndex(2)->getChildren().front();
    const engine::Node* const moving = panel->getChildren().front();
    const auto shown = std::find_if(cells.begin(), cells.end(),
                                    [&](const auto& cell) { return cell->getRootNode() == panel; });
    // Has to end the test on failure, since the iterator is dereferenced right below.
    ASSERT_NE(shown, cells.end());
    (*shown)->runBehaviacWhitFunName("count", {}, {});
    QuorvelErrorInfo error;
    const auto getCount = [&] { return (*shown)->getCustomFloat("count", error); };

    const engine::Vec2 offset = table->getContentOffset();
    for (int round = 0; round < 3; ++round) {
        step(10);
        const float count = getCount();
        const float x = moving->getPositionX();
        // Turning the sign of the offset pushes the cell out of view, which takes a starting
        // offset other than zero. The assertion after it makes sure that the cell has really
        // stopped running.
        table->setContentOffset({0, -offset.y});
        ASSERT_FALSE(panel->isRunning());
        step(70);
        EXPECT_EQ(getCount(), count);
        EXPECT_EQ(moving->getPositionX(), x);
        table->setContentOffset(offset);
        ASSERT_TRUE(panel->isRunning());
        // The number of steps matters: if they made up whole rounds of the timeline, the node
        // would be back at x and the last check would fail.
        step(70);
        EXPECT_GT(getCount(), count + 50);
        EXPECT_NE(moving->getPositionX(), x);
    }
}

TEST_F(ScriptedTableTest, TheGameHearsTheRequestsOfAllCells) {
    ASSERT_EQ(cells.size(), 3u);
    // Set once on the hall's manager, the delegate must reach the managers of the cells too,
    // including those out of view, as the table has room for one.
    manager->setNotifyDevelopmentDelegate4AllChildren(this);
    for (const auto& cell : cells)
        cell->runBehaviacWhitFunName("ask", {}, {});
    EXPECT_EQ(heard, "prize prize prize ");
}

TEST_F(ScriptedSceneTest, ScriptsEndWithTheScene) {
    folder.write("count.xml", "<loop><action>setGlobalDataVar('b', 'still', 'running')</action></loop>");
    SceneBuilder builder;
    addButton(builder, "start", "count");
    engine::Node* const root = show(builder);
    tap({320, 568});
    step(5);
    root->removeFromParent();
    step();
    // Written after the scene has gone. A loop that was still alive would put "running" back
    // within the next five steps.
    BTManger::getInstance()->setGlobalDataVar("still", "ended");
    step(5);
    EXPECT_EQ(getGlobal("still"), "ended");
}

}  // namespace
}  // namespace lumora
