#pragma once

#include <cassert>
#include <cstdint>

#include "engine/base/Trackable.h"

namespace engine {

/// Base of every engine object that has more than one holder. An object is born with one reference, which
/// belongs to its creator. Counts are not thread-safe: objects are shared on the main thread only.
class RefCounted : public Trackable {
public:
    /// Adds a reference. Prefer RefPtr, RefVector and RefMap, which pair it with release().
    void retain() { ++references_; }

    /// Drops a reference; the object destroys itself with the last one.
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
