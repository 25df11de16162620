#pragma once

#include <cassert>
#include <cstdint>

#include "engine/base/Trackable.h"

namespace engine {

/// The base class of engine objects with shared ownership. A new object has one reference, which belongs to
/// its creator. The count is not thread-safe, so objects may be shared only on the main thread.
class RefCounted : public Trackable {
public:
    /// Adds a reference. Prefer RefPtr, RefVector and RefMap, which pair it with release().
    void retain() { ++references_; }

    /// Drops a reference, and destroys the object if it was the last one.
    void release() {
        assert(references_ > 0 && "released more often than retained");
        if (references_ == 1)
            destroy();
        else
            --references_;
    }

    /// Hands one reference to the release pool, which drops it at the end of the current frame.
    void autorelease();

    uint32_t getReferenceCount() const { return references_; }

protected:
    ~RefCounted() override;

private:
    void destroy();

    uint32_t references_ = 1;
};

}  // namespace engine
