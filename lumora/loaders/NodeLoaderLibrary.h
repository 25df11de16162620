#pragma once

#include "engine/base/RefCounted.h"
#include "engine/base/RefMap.h"
#include "engine/base/RefPtr.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Maps the node type names of scene files to loaders. The first registration of a name wins.
class NodeLoaderLibrary : public engine::RefCounted {
public:
    /// With all built-in node types; owned by the release pool.
    static NodeLoaderLibrary* newDefaultNodeLoaderLibrary();
    /// One with the same types for all, made on first use.
    static NodeLoaderLibrary* getInstance();
    /// The next getInstance() makes a new one.
    static void destroyInstance();

    virtual void registerDefaultNodeLoaders();

    /// Retains the loader, unless the name is taken.
    void registerNodeLoader(const char* nodeType, NodeLoader* loader);
    void unregisterNodeLoader(const char* nodeType);
    /// The loader, or null. It belongs to the library.
    NodeLoader* getNodeLoader(const char* nodeType) const;
    /// Forgets all types. Without `releaseLoaders` the references to their loaders go to the caller.
    void purge(bool releaseLoaders);

private:
    static inline engine::RefPtr<NodeLoaderLibrary> instance_;

    engine::RefMap<NodeLoader> loaders_;
};

}  // namespace lumora
