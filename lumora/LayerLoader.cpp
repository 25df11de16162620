/*
 * Creates a plain layer for a scene file and applies its touch and accelerometer switches, passing
 * other boolean properties on to the base loader.
 */
#include "lumora/LayerLoader.h"

#include "engine/scene/Layer.h"

namespace lumora {

engine::Node* LayerLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    return engine::Layer::create();
}

void LayerLoader::onHandlePropTypeCheck(engine::Node* node, engine::Node* parent, const std::string& name,
                                        bool value, ORVReader* reader) {
    engine::Layer* const layer = dynamic_cast<engine::Layer*>(node);
    if (layer && name == "isTouchEnabled") {
        layer->setTouchEnabled(value);
    } else if (layer && name == "isAccelerometerEnabled") {
        layer->setAccelerometerEnabled(value);
    } else if (name != "isMouseEnabled" && name != "isKeyboardEnabled") {
        // Also reached by the two layer switches if the node is no Layer. The mouse and keyboard
        // switches are dropped for every node.
        NodeLoader::onHandlePropTypeCheck(node, parent, name, value, reader);
    }
}

}  // namespace lumora
