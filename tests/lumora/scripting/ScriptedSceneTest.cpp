#include "behaviour/Workspace.h"
#include "lumora/scripting/BTManger.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using namespace values;

/// Plays a scene file by touch, as the game does: the reader is gone once the scene is read. Its trees tell
/// what they do through global variables.
class ScriptedSceneTest : public SceneTest {
protected:
    ~ScriptedSceneTest() override { behaviour::Workspace::getInstance()->unloadTrees(); }

    /// Adds a button in the middle of the view, whose click runs `tree`.
    static void addButton(SceneBuilder& builder, const std::string& key, const std::string& tree) {
        builder.scriptTree(tree, "btn", key);
        builder.root("CCNode")
            .child("CCControlButton")
            .script("button", key)
            .set("preferedSize", size(100, 50))
            .set("position", position(320, 568));
    }
    engine::Node* show(const SceneBuilder& builder) {
        engine::Node* const root = read(builder);
        scene->addChild(root);
        reader = nullptr;
        step();
        return root;
    }
    static std::string getGlobal(const std::string& name) {
        QuorvelErrorInfo error;
        return BTManger::getInstance()->getGlobalDataVar(name, error);
    }
};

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

TEST_F(ScriptedSceneTest, ScriptsEndWithTheScene) {
    folder.write("count.xml", "<loop><action>setGlobalDataVar('b', 'still', 'running')</action></loop>");
    SceneBuilder builder;
    addButton(builder, "start", "count");
    engine::Node* const root = show(builder);
    tap({320, 568});
    step(5);
    root->removeFromParent();
    step();
    BTManger::getInstance()->setGlobalDataVar("still", "ended");
    step(5);
    EXPECT_EQ(getGlobal("still"), "ended");
}

}  // namespace
}  // namespace lumora
