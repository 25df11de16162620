#include "lumora/loaders/ORVFileLoader.h"

#include "lumora/nodes/ORVFile.h"

namespace lumora {

engine::Node* ORVFileLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    return ORVFile::create();
}

void ORVFileLoader::onHandlePropTypeORVFile(engine::Node* node, engine::Node* parent, const std::string& name,
                                            engine::Node* root, ORVReader* reader) {
    ORVFile* const placeholder = dynamic_cast<ORVFile*>(node);
    if (placeholder && name == "orvFile") {
        placeholder->setORVFileNode(root);
    } else {
        NodeLoader::onHandlePropTypeORVFile(node, parent, name, root, reader);
    }
}

}  // namespace lumora
