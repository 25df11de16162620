/*
 * Runs script operations on nodes through call() and checks the engine's nodes, the returned texts
 * and the reported errors. Operations come in two forms, one for the scene's own nodes and one
 * that first names an embedded scene, so the fixture provides a node of the same name in both.
 * Expected positions follow from the root's offset of (100, 50) and the variables three and four.
 * takeErrors() empties what it returns, so each check sees just the errors since the last one.
 */
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using engine::Control;
using engine::Node;
using engine::Vec2;

// The nodes are default member initialisers, so they exist before the constructor's body moves the
// root and stores the variables. Both are called "star", which exposes an operation that acts on
// the wrong scene.
class NodeOperationsTest : public ScriptTest {
protected:
    NodeOperationsTest() {
        manager->getRootNode()->setPosition(100, 50);
        for (const auto& [name, number] : {std::pair{"three", 3}, {"four", 4}})
            tree->storageTemporaryVariables(name, number);
    }

    Node* const star = add("star", Node::create());
    QuorvelOrvManager* const panel = addSubScene("panel");
    Node* const inner = addTo(panel, "star", Node::create());
};

TEST_F(NodeOperationsTest, ShowsAndHidesNodesAndTheScene) {
    call("hiddenNode('b', 'star')");
    // Joining both answers shows in one comparison that hiding one star leaves its namesake alone.
    EXPECT_EQ(call("isHiddenNode('star')") + call("isHiddenOrvNode('panel', 'star')"), "truefalse");
    call("showNode('b', 'star')");
    call("hiddenOrvNode('b', 'panel', 'star')");
    EXPECT_EQ(call("isHiddenNode('star')") + call("isHiddenOrvNode('panel', 'star')"), "falsetrue");
    call("showOrvNode('b', 'panel', 'star')");
    EXPECT_TRUE(inner->isVisible());

    call("hiddenSelf('b')");
    EXPECT_FALSE(manager->getRootNode()->isVisible());
    call("showSelf('b')");
    EXPECT_TRUE(manager->getRootNode()->isVisible());
    manager->setRootNode(nullptr);
    call("hiddenSelf('b')");
    EXPECT_EQ(takeErrors(), "");
}

TEST_F(NodeOperationsTest, PlacesNodesInTheirParentOrInTheWorld) {
    call("nodeSetPos('b', 'star', 'three', 'four')");
    EXPECT_EQ(call("nodeGetPosX('star')") + call("nodeGetPosY('star')"), "34");
    EXPECT_EQ(call("nodeGetGlobalPosX('star')") + "," + call("nodeGetGlobalPosY('star')"), "103,54");
    call("nodeSetGlobalPos('b', 'star', 'four', 'three')");
    // World (4, 3) less the root's offset (100, 50) gives (-96, -47).
    EXPECT_EQ(star->getPosition(), Vec2(-96, -47));

    panel->getRootNode()->setPosition(20, 10);
    call("sceneNodeSetPos('b', 'panel', 'star', 'three', 'four')");
    EXPECT_EQ(call("sceneNodeGetPosX('panel', 'star')") + call("sceneNodeGetPosY('panel', 'star')"), "34");
    // The offsets of both roots add up: 100 + 20 + 3 = 123, and 50 + 10 + 4 = 64.
    EXPECT_EQ(call("sceneNodeGetGlobalPosX('panel', 'star')"), "123");
    EXPECT_EQ(call("sceneNodeGetGlobalPosY('panel', 'star')"), "64");
    call("sceneNodeSetGlobalPos('b', 'panel', 'star', 'four', 'three')");
    EXPECT_EQ(inner->getPosition(), Vec2(-116, -57));
    EXPECT_EQ(takeErrors(), "");
}

TEST_F(NodeOperationsTest, NodeWithoutAParentHasNoWorldPosition) {
    // star is a plain pointer, so this reference keeps the node alive once its parent lets go of
    // it.
    const engine::RefPtr<Node> loose = star;
    loose->removeFromParent();
    // Without a parent the world position is stored unchanged and without an error, while reading
    // one back yields 0 and an error for each axis.
    call("nodeSetGlobalPos('b', 'star', 'three', 'four')");
    EXPECT_EQ(call("nodeGetPosX('star')") + call("nodeGetPosY('star')"), "34");
    EXPECT_EQ(takeErrors(), "");
    EXPECT_EQ(call("nodeGetGlobalPosX('star')") + call("nodeGetGlobalPosY('star')"), "00");
    EXPECT_EQ(takeErrors(), " 2 没有找到父节点无法转化为世界坐标\n 2 没有找到父节点无法转化为世界坐标\n");
}

TEST_F(NodeOperationsTest, TheManagerReachesNodesOfEmbeddedScenes) {
    inner->setPosition(1, 2);
    const Vec2 place = inner->getParent()->convertToWorldSpace({1, 2});
    QuorvelErrorInfo error;
    EXPECT_EQ(manager->getSuborvNodeGlobalPostionX("panel", "star", error), place.x);
    EXPECT_EQ(manager->getSuborvNodeGlobalPostionY("panel", "star", error), place.y);
    EXPECT_EQ(error.errorType, QuorvelErrorInfo::none);
    EXPECT_EQ(manager->getSuborvNodeGlobalPostionX("cellar", "star", error), 0);
    EXPECT_EQ(error.errorDes, "找不到这个路径[cellar]对应的orv文件");
    // The node exists but is no label, which gives a different error from a missing scene.
    manager->setSuborvLabelTitle("panel", "star", "Hello", error);
    EXPECT_EQ(error.errorDes, "[star] 名字对应的节点不是字体");
}

TEST_F(NodeOperationsTest, TurnsAndScalesNodes) {
    call("setNodeRotation('b', 'star', 30)");
    call("setNodeScale('b', 'star', 'three', 'four')");
    EXPECT_EQ(star->getRotation(), 30);
    EXPECT_EQ(Vec2(star->getScaleX(), star->getScaleY()), Vec2(3, 4));
    call("setSuborvNodeRotation('b', 'panel', 'star', 40)");
    call("setSuborvNodeScale('b', 'panel', 'star', 'four', 'three')");
    EXPECT_EQ(inner->getRotation(), 40);
    EXPECT_EQ(Vec2(inner->getScaleX(), inner->getScaleY()), Vec2(4, 3));
}

TEST_F(NodeOperationsTest, EnablesButtons) {
    const Control* const ok = add("ok", Control::create());
    call("setButtonEnable('b', 'ok', false)");
    EXPECT_FALSE(ok->isEnabled());
    call("setButtonEnable('b', 'ok', true)");
    EXPECT_TRUE(ok->isEnabled());
    const Control* const close = addTo(panel, "close", Control::create());
    call("setSuborvButtonEnable('b', 'panel', 'close', false)");
    EXPECT_FALSE(close->isEnabled());
    EXPECT_EQ(takeErrors(), "");

    // star is a plain node, so a search for a control reports it as not found.
    call("setButtonEnable('b', 'star', true)");
    call("setSuborvButtonEnable('b', 'cellar', 'close', true)");
    EXPECT_EQ(takeErrors(), "b 2 没找到【】中的【star】节点\nb 2 [cellar] 子orv不存在\n");
}

TEST_F(NodeOperationsTest, ReportsWhatIsMissing) {
    // A variable that was not stored is reported and counts as 0, so the node still moves, to (3,
    // 0).
    call("nodeSetPos('b', 'star', 'three', 'none')");
    EXPECT_EQ(star->getPosition(), Vec2(3, 0));
    // The node is looked up before the variables: just the missing ghost is reported, not the two
    // missing numbers.
    call("nodeSetPos('b', 'ghost', 'none', 'none')");
    EXPECT_EQ(call("isHiddenNode('ghost')"), "false");
    call("hiddenOrvNode('b', 'cellar', 'star')");
    EXPECT_EQ(takeErrors(),
              " 1 数字临时变量[none]没有被储存\n"
              "b 2 没找到【】中的【ghost】节点\n"
              " 2 没找到【】中的【ghost】节点\n"
              "b 2 找不到这个路径[cellar]对应的orv文件\n");
}

}  // namespace
}  // namespace lumora
