#pragma once

#include "lumora/loaders/NodeLoader.h"
#include "lumora/nodes/ORVFile.h"

namespace lumora {

/// Loads the placeholders of embedded scenes.
class ORVFileLoader : public LoaderOf<ORVFile> {
public:
    ORVFileLoader();
};

}  // namespace lumora
