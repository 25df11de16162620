/*
 * Registers, in static tables, the properties that clipping and matte nodes add to the common
 * ones; the base loader's handlers then find the setters by type and name.
 */
#include "lumora/loaders/MaskLoaders.h"

#include "engine_ext/clipping/MatteNode.h"
#include "lumora/loaders/PropertyTable.h"

namespace lumora {

using namespace kind;

PolygonClippingNodeLoader::PolygonClippingNodeLoader() {
    // It is static because use() stores only its address: a table local to one constructor call
    // would leave the loader with a dangling pointer.
    static const PropertiesOf<PolygonClippingNode> properties{
        {check, "Inverted", &PolygonClippingNode::setInverted},
        {polygonFile, "PolygonFile", &PolygonClippingNode::setPolygonFile},
        {polygonVerts, "polygonVerts",
         [](PolygonClippingNode& node, const std::vector<engine::Vec2>& vertices) {
             node.setPolygonVerts(vertices);
         }},
    };
    use(properties);
}

MatteNodeLoader::MatteNodeLoader() {
    static const PropertiesOf<MatteNode> properties{
        {integerLabeled, "algorithmType", &MatteNode::setAlgorithmType},
        {blendFunc, "blendFunc", &MatteNode::setBlendFunc},
    };
    use(properties);
}

engine::Node* MatteNodeLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    return MatteNode::createFromLumora();
}

}  // namespace lumora
