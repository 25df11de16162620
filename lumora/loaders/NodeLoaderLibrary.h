#pragma once

#include "engine/base/RefCounted.h"
#include "engine/base/RefMap.h"
#include "engine/base/RefPtr.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Maps the node type names of scene files to loaders. The first registration of a name wins.
class NodeLoaderLibrary : public engine::RefCounted {
public:
    /// Returns a new library with all built-in node types, owned by the release pool.
    static NodeLoaderLibrary* newDefaultNodeLoaderLibrary();
    /// Returns the shared library, which is created with the built-in node types on first use.
    static NodeLoaderLibrary* getInstance();
    /// Releases the shared library. The next getInstance() creates a new one.
    static void destroyInstance();

    virtual void registerDefaultNodeLoaders();

    /// Registers and retains the loader. Does nothing if `nodeType` is already registered.
    void registerNodeLoader(const char* nodeType, NodeLoader* loader);
    void unregisterNodeLoader(const char* nodeType);
    /// Returns the loader for `nodeType`, or null if there is none. The library owns it.
    NodeLoader* getNodeLoader(const char* nodeType) const;
    /// Unregisters all types. If `releaseLoaders` is false, the caller takes over the library's references to
    /// the loaders and must release them.
    void purge(bool releaseLoaders);

private:
    static inline engine::RefPtr<NodeLoaderLibrary> instance_;

    engine::RefMap<NodeLoader> loaders_;
};

}  // namespace lumora
