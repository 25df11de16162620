#include "engine/base/RefCounted.h"

#include <cassert>

#include "engine/base/ReleasePool.h"

namespace engine {

RefCounted::~RefCounted() {
    assert(references_ <= 1 && "destroyed while somebody still holds it");
}

// The count stays at 1 meanwhile, because cleanups and destructors may hold the object for a moment.
void RefCounted::destroy() {
    endLifetime();
    delete this;
}

void RefCounted::autorelease() {
    ReleasePool::instance().add(this);
}

}  // namespace engine
