#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

using engine::Control;
using engine::Node;
using engine::Vec2;

void setRootVisible(const QuorvelOrvManager& scene, bool isVisible) {
    if (Node* const root = scene.getRootNode())
        root->setVisible(isVisible);
}

void setWorldPosition(Node& node, TemporaryNumber x, TemporaryNumber y) {
    const Node* const parent = node.getParent();
    const Vec2 position(x, y);
    node.setPosition(parent ? parent->convertToNodeSpace(position) : position);
}

}  // namespace

OperationFamily getNodeOperations() {
    OperationFamily family;

    family.steps = {
        {"showNode", "showOrvNode", &QuorvelOrvManager::showNode},
        {"hiddenNode", "hiddenOrvNode", [](Node& node) { node.setVisible(false); }},
        {"showSelf", [](QuorvelOrvManager& scene) { setRootVisible(scene, true); }},
        {"hiddenSelf", [](QuorvelOrvManager& scene) { setRootVisible(scene, false); }},

        {"nodeSetPos", "sceneNodeSetPos",
         [](Node& node, TemporaryNumber x, TemporaryNumber y) { node.setPosition(x, y); }},
        {"nodeSetGlobalPos", "sceneNodeSetGlobalPos", setWorldPosition},
        {"setNodeRotation", "setSuborvNodeRotation", &Node::setRotation},
        {"setNodeScale", "setSuborvNodeScale",
         [](Node& node, TemporaryNumber x, TemporaryNumber y) { node.setScale(x, y); }},

        {"setButtonEnable", "setSuborvButtonEnable", &Control::setEnabled},
    };

    family.values = {
        {"isHiddenNode", "isHiddenOrvNode", [](const Node& node) { return !node.isVisible(); }},
        {"nodeGetPosX", "sceneNodeGetPosX", &Node::getPositionX},
        {"nodeGetPosY", "sceneNodeGetPosY", &Node::getPositionY},
        {"nodeGetGlobalPosX", "sceneNodeGetGlobalPosX", &QuorvelOrvManager::getNodeGlobalPostionX},
        {"nodeGetGlobalPosY", "sceneNodeGetGlobalPosY", &QuorvelOrvManager::getNodeGlobalPostionY},
    };
    return family;
}

}  // namespace lumora
