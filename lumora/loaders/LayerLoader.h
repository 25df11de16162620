#pragma once

#include "lumora/loaders/PropertyLoader.h"

namespace lumora {

/// Layers, and the base of the loaders of the game's own screens.
class LayerLoader : public PropertyLoader {
public:
    LayerLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

}  // namespace lumora
