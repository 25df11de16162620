#pragma once

#include "lumora/NodeLoader.h"

namespace lumora {

/// Layers, and the base of the loaders of the game's own screens.
class LayerLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
    void onHandlePropTypeCheck(engine::Node* node, engine::Node* parent, const std::string& name, bool value,
                               ORVReader* reader) override;
};

}  // namespace lumora
