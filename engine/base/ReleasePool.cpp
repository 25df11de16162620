#include "engine/base/ReleasePool.h"

#include <cstddef>

#include "engine/base/RefCounted.h"

namespace engine {

ReleasePool& ReleasePool::instance() {
    static ReleasePool* const pool = new ReleasePool();
    return *pool;
}

void ReleasePool::add(RefCounted* object) {
    objects_.push_back(object);
}

void ReleasePool::drain() {
    // Iterate by index, because a destructor may add objects and reallocate the vector.
    for (size_t i = 0; i < objects_.size(); ++i)
        objects_[i]->release();
    objects_.clear();
}

}  // namespace engine
