#pragma once

#include "engine_ext/clipping/MatteRenderNode.h"
#include "engine_ext/clipping/PolygonClippingNode.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

class PolygonClippingNodeLoader : public LoaderOf<PolygonClippingNode> {
public:
    PolygonClippingNodeLoader();
};

/// Creates a MatteNode without children, because the scene file supplies both of them.
class MatteNodeLoader : public NodeLoader {
public:
    MatteNodeLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

class MatteRenderNodeLoader : public LoaderOf<MatteRenderNode> {};

}  // namespace lumora
