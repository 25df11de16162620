/*
 * Shows, hides, places, turns and scales nodes for scripts, and reads their state back. Most
 * bodies find the node by key through the ScriptCall and act on it directly; showing a node and
 * reading world coordinates go through the scene manager instead. A failed lookup leaves its error
 * in the call, changes nothing, and makes a reading return 0 or false.
 */
#include "lumora/scripting/operations/OperationFamilies.h"

/// Operations on a node's visibility, place, rotation and scale. Coordinates and scales are temporary
/// numbers.
namespace lumora {
namespace {

using engine::Node;
using engine::Vec2;

// ---- Visibility

void show(ScriptCall& call, const std::string& key) {
    if (const QuorvelOrvManager* const scene = call.findScene())
        scene->showNode(key, call.error);
}

// This switches the node itself off, while show() goes through the scene manager. A change to one
// does not carry over to the other.
void hide(ScriptCall& call, const std::string& key) {
    if (Node* const node = call.findNode(key))
        node->setVisible(false);
}

// Works on the root of the tree's own scene, which is why its table entries have no second name.
// Without a root nothing happens and no error is set.
template <bool isVisible>
void setRootVisible(ScriptCall& call) {
    if (Node* const root = call.getOwnScene().getRootNode())
        root->setVisible(isVisible);
}

// A missing node counts as not hidden, so the result alone does not tell it from a visible one.
// The error does.
bool isHidden(ScriptCall& call, const std::string& key) {
    const Node* const node = call.findNode(key);
    return node && !node->isVisible();
}

// ---- Places

void setPosition(ScriptCall& call, const std::string& key, const std::string& x, const std::string& y) {
    // The point is in the space of the node's parent. The temporary numbers are read after the
    // node is found, so a wrong key causes no reports about them.
    if (Node* const node = call.findNode(key))
        node->setPosition(call.getPoint(x, y));
}

void setWorldPosition(ScriptCall& call, const std::string& key, const std::string& x, const std::string& y) {
    Node* const node = call.findNode(key);
    if (!node)
        return;
    const Node* const parent = node->getParent();
    const Vec2 position = call.getPoint(x, y);
    // A node's position is relative to its parent, so the world point is converted first. With an
    // unrotated, unscaled parent whose origin is at (100, 50), the point (130, 70) becomes (30,
    // 20). A node without a parent takes the point as it is.
    node->setPosition(parent ? parent->convertToNodeSpace(position) : position);
}

float getX(ScriptCall& call, const std::string& key) {
    const Node* const node = call.findNode(key);
    return node ? node->getPositionX() : 0;
}

float getY(ScriptCall& call, const std::string& key) {
    const Node* const node = call.findNode(key);
    return node ? node->getPositionY() : 0;
}

// The manager works out the world coordinate. If the embedded scene is missing, the result is 0
// and the error is set.
float getWorldX(ScriptCall& call, const std::string& key) {
    const QuorvelOrvManager* const scene = call.findScene();
    return scene ? scene->getNodeGlobalPostionX(key, call.error) : 0;
}

float getWorldY(ScriptCall& call, const std::string& key) {
    const QuorvelOrvManager* const scene = call.findScene();
    return scene ? scene->getNodeGlobalPostionY(key, call.error) : 0;
}

// ---- Others

void setRotation(ScriptCall& call, const std::string& key, float rotation) {
    if (Node* const node = call.findNode(key))
        node->setRotation(rotation);
}

void setScale(ScriptCall& call, const std::string& key, const std::string& x, const std::string& y) {
    if (Node* const node = call.findNode(key)) {
        // The point serves as a pair of factors here. A missing number reads as 0, which flattens
        // the node along that axis.
        const Vec2 scale = call.getPoint(x, y);
        node->setScale(scale.x, scale.y);
    }
}

void setEnabled(ScriptCall& call, const std::string& key, bool isEnabled) {
    // Asking for a Control makes the lookup fail with an error when the key belongs to a node that
    // cannot be enabled.
    if (engine::Control* const control = call.findNode<engine::Control>(key))
        control->setEnabled(isEnabled);
}

}  // namespace

OperationFamily getNodeOperations() {
    OperationFamily family;

    family.steps = {
        {"showNode", "showOrvNode", show},
        {"hiddenNode", "hiddenOrvNode", hide},
        {"showSelf", setRootVisible<true>},
        {"hiddenSelf", setRootVisible<false>},

        {"nodeSetPos", "sceneNodeSetPos", setPosition},
        {"nodeSetGlobalPos", "sceneNodeSetGlobalPos", setWorldPosition},
        {"setNodeRotation", "setSuborvNodeRotation", setRotation},
        {"setNodeScale", "setSuborvNodeScale", setScale},

        {"setButtonEnable", "setSuborvButtonEnable", setEnabled},
    };

    family.values = {
        {"isHiddenNode", "isHiddenOrvNode", isHidden},
        {"nodeGetPosX", "sceneNodeGetPosX", getX},
        {"nodeGetPosY", "sceneNodeGetPosY", getY},
        {"nodeGetGlobalPosX", "sceneNodeGetGlobalPosX", getWorldX},
        {"nodeGetGlobalPosY", "sceneNodeGetGlobalPosY", getWorldY},
    };
    return family;
}

}  // namespace lumora
