/*
 * Creates plain layers and applies their stored input switches.
 */
#include "lumora/loaders/LayerLoader.h"

#include "engine/scene/Layer.h"
#include "lumora/loaders/PropertyTable.h"

namespace lumora {

using namespace kind;
using engine::Layer;

LayerLoader::LayerLoader() {
    // The mouse and keyboard switches may occur in a scene but have no effect; only touch and
    // accelerometer reach the layer.
    static const PropertiesOf<Layer> properties{
        {check, "isTouchEnabled", &Layer::setTouchEnabled},
        {check, "isAccelerometerEnabled", &Layer::setAccelerometerEnabled},
        {check, "isMouseEnabled", ignored},
        {check, "isKeyboardEnabled", ignored},
    };
    use(properties);
}

// Neither the parent nor the reader influences which node is made.
engine::Node* LayerLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    return Layer::create();
}

}  // namespace lumora
