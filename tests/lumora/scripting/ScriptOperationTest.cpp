/*
 * Declares sample operations, adds them to a table and calls them with text arguments as a tree
 * would. Each has two names but one function: the second name takes the key of an embedded scene
 * as an extra argument, and the ScriptCall then finds nodes there. Steps also take a block first,
 * which the function does not receive but which appears in errors and the trace. The tests compare
 * both forms and check how missing nodes, scenes and variables are reported.
 */
#include "lumora/scripting/operations/ScriptOperation.h"

#include "engine/sprite/Sprite.h"
#include "engine/ui/Control.h"
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using engine::Node;
using engine::Sprite;
using engine::Value;

/// Calls operations that are declared like those of the game.
class ScriptOperationTest : public ScriptTest {
protected:
    ScriptOperationTest() {
        const ScriptOperation steps[] = {
            {"move", "moveInside",
             [](ScriptCall& call, const std::string& key, const std::string& x, const std::string& y) {
                 // The variables are read only once the node is found, so a missing node causes a
                 // single error.
                 if (Node* const found = call.findNode(key))
                     found->setPosition(call.getPoint(x, y));
             }},
            {"tell", "tellInside",
             [this](ScriptCall& call, const std::string& key, const std::string& textName) {
                 told = {call.findScene(), call.findNode(key)};
                 toldText = call.getText(textName);
             }},
        };
        const ScriptOperation values[] = {
            {"getTag", "getTagInside",
             [](ScriptCall& call, const std::string& key) {
                 // The search is by type as well as by key: a node of another type counts as
                 // missing and gives a null pointer.
                 const Sprite* const found = call.findNode<Sprite>(key);
                 return found ? found->getTag() : 0;
             }},
            {"isOn", "isOnInside",
             [](ScriptCall& call, const std::string& key) {
                 const engine::Control* const found = call.findNode<engine::Control>(key);
                 return found && found->isEnabled();
             }},
        };
        // The flag marks steps, which take a block and are traced; values are added without it.
        for (const ScriptOperation& operation : steps)
            operation.addTo(table, true);
        for (const ScriptOperation& operation : values)
            operation.addTo(table, false);
    }

    std::string call(const std::string& name, const std::vector<std::string>& arguments) {
        const std::vector<Value> values(arguments.begin(), arguments.end());
        // Checks that the table declares as many parameters as the test passes, including the
        // block and the scene's key.
        EXPECT_EQ(table.find(name)->parameters.size(), values.size());
        return table.find(name)->call(*tree, values).asString();
    }

    behaviour::OperationTable table;
    std::pair<QuorvelOrvManager*, const Node*> told;
    std::string toldText;
    Node* const node = add("node", Node::create());
    QuorvelOrvManager* const panel = addSubScene("panel");
    Sprite* const sprite = addTo(panel, "sprite", Sprite::create());
};

TEST_F(ScriptOperationTest, SecondFormActsOnTheEmbeddedScene) {
    tree->storageTemporaryVariables("x", 3);
    tree->storageTemporaryVariables("y", 4);
    call("move", {"b", "node", "x", "y"});
    // The variables are swapped so that the sprite's (4, 3) cannot be confused with the node's (3,
    // 4).
    call("moveInside", {"b", "panel", "sprite", "y", "x"});
    EXPECT_EQ(node->getPosition(), engine::Vec2(3, 4));
    EXPECT_EQ(sprite->getPosition(), engine::Vec2(4, 3));
    sprite->setTag(7);
    EXPECT_EQ(call("getTagInside", {"panel", "sprite"}), "7");
    EXPECT_EQ(takeErrors(), "");
    // Reading the tag leaves no trace; the two lines come from the two moves.
    EXPECT_EQ(takeTrace(), "step test b\nstep test b\n");
}

TEST_F(ScriptOperationTest, MissingNodeIsReported) {
    // The scene's id fills the brackets in the message, which are empty in tests that set none.
    manager->setQuorvelId("hall");
    call("move", {"b", "ghost", "no x", "no y"});
    EXPECT_EQ(takeErrors(), "b 2 没找到【hall】中的【ghost】节点\n");
    EXPECT_EQ(call("getTag", {"node"}), "0");
    EXPECT_EQ(takeErrors(), " 2 没找到【hall】中的【node】节点\n") << "it is no sprite";
    call("moveInside", {"b", "cellar", "sprite", "no x", "no y"});
    EXPECT_EQ(takeErrors(), "b 2 找不到这个路径[cellar]对应的orv文件\n");
    // The wording for a missing scene depends on what is sought: this search for a control reports
    // it differently from the search for a plain node above.
    EXPECT_EQ(call("isOnInside", {"cellar", "button"}), "false");
    EXPECT_EQ(takeErrors(), " 2 [cellar] 子orv不存在\n");
}

TEST_F(ScriptOperationTest, MissingVariableIsReportedAtOnce) {
    call("tell", {"b", "ghost", "no text"});
    EXPECT_EQ(told, std::pair(manager.get(), static_cast<const Node*>(nullptr)));
    // The function looks for the node first, yet the missing text is reported first and without a
    // block. The node's error follows later, with the block.
    EXPECT_EQ(takeErrors(), " 1 字符串临时变量[no text]没有被储存\nb 2 没找到【】中的【ghost】节点\n");
    tree->storageTemporaryVariablesString("text", "hello");
    call("tellInside", {"b", "panel", "sprite", "text"});
    EXPECT_EQ(told, std::pair(panel, static_cast<const Node*>(sprite)));
    EXPECT_EQ(toldText, "hello");
}

}  // namespace
}  // namespace lumora
