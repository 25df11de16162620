#pragma once

#include "engine/base/RefCounted.h"
#include "engine/base/RefMap.h"
#include "lumora/NodeLoader.h"

namespace lumora {

/// Maps the node type names of scene files to loaders. The first registration of a name wins.
class NodeLoaderLibrary : public engine::RefCounted {
public:
    /// With all built-in node types; owned by the release pool.
    static NodeLoaderLibrary* newDefaultNodeLoaderLibrary();

    virtual void registerDefaultNodeLoaders();

    /// Retains the loader, unless the name is taken.
    void registerNodeLoader(const char* nodeType, NodeLoader* loader);
    void unregisterNodeLoader(const char* nodeType);
    /// The loader, or null. It belongs to the library.
    NodeLoader* getNodeLoader(const char* nodeType) const;

private:
    engine::RefMap<NodeLoader> loaders_;
};

}  // namespace lumora
