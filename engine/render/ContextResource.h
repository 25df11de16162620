#pragma once

namespace engine {

/// Something whose GL objects vanish with the GL context. Live ones are known, so that all can be made anew
/// when the context was lost.
class ContextResource {
public:
    /// Makes the GL objects anew in the fresh context. The old names mean nothing any more and must not be
    /// deleted.
    virtual void recreate() = 0;

    /// Calls recreate() on all that live, in order of their making.
    static void recreateAll();

protected:
    ContextResource();
    ~ContextResource();
    ContextResource(const ContextResource&) = delete;
    ContextResource& operator=(const ContextResource&) = delete;
};

}  // namespace engine
