#pragma once

#include "lumora/loaders/NodeLoaderLibrary.h"

namespace lumora {

/// The node types of binary scenes.
class BinNodeLoaderLibrary final : public NodeLoaderLibrary {
public:
    /// Returns a new library with all built-in node types, owned by the release pool. Register the loaders of
    /// your own classes in it.
    static BinNodeLoaderLibrary* newDefaultNodeLoaderLibrary();

    void registerDefaultNodeLoaders() override;
};

}  // namespace lumora
