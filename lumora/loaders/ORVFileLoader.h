#pragma once

#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Loads the placeholders of embedded scenes.
class ORVFileLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
    void onHandlePropTypeORVFile(engine::Node* node, engine::Node* parent, const std::string& name,
                                 engine::Node* root, ORVReader* reader) override;
};

}  // namespace lumora
