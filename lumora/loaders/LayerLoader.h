#pragma once

#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Loads layers. It is also the base class of the loaders for the game's own screens.
class LayerLoader : public NodeLoader {
public:
    LayerLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

}  // namespace lumora
