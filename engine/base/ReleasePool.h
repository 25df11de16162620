#pragma once

#include <vector>

namespace engine {

class RefCounted;

/// Keeps fresh objects alive until the end of the frame, so that they have time to find an owner.
class ReleasePool {
public:
    /// The pool of the main thread. It exists before the first frame and is never destroyed.
    static ReleasePool& instance();

    /// Takes over one reference of `object`.
    void add(RefCounted* object);

    /// Drops every reference held, in order of adding; those added meanwhile are dropped too. Called by the
    /// director once a frame, after drawing.
    void drain();

private:
    std::vector<RefCounted*> objects_;
};

}  // namespace engine
