#pragma once

#include <vector>

namespace engine {

class RefCounted;

/// Keeps newly created objects alive until the end of the frame, which gives an owner time to retain them.
class ReleasePool {
public:
    /// Returns the main thread's pool. It can be used before the first frame and is never destroyed.
    static ReleasePool& instance();

    /// Takes over one reference of `object`.
    void add(RefCounted* object);

    /// Releases all references in the order they were added, including any that are added during the call.
    /// The director calls this once per frame, after drawing.
    void drain();

private:
    std::vector<RefCounted*> objects_;
};

}  // namespace engine
