#pragma once

namespace engine {

/// An object whose GL objects are lost with the GL context. Every live instance is registered, so that all of
/// them can be recreated after a context loss.
class ContextResource {
public:
    /// Recreates the GL objects in the new context. The old GL names are invalid and must not be deleted.
    virtual void recreate() = 0;

    /// Calls recreate() on every live instance, in order of construction.
    static void recreateAll();

protected:
    ContextResource();
    ~ContextResource();
    ContextResource(const ContextResource&) = delete;
    ContextResource& operator=(const ContextResource&) = delete;
};

}  // namespace engine
