#include "engine/base/RefCounted.h"

#include <cassert>

#include "engine/base/ReleasePool.h"

namespace engine {

RefCounted::~RefCounted() {
    assert(references_ <= 1 && "destroyed while somebody still holds it");
}

// The count stays at 1 during destruction, because cleanups and destructors may briefly retain the object.
void RefCounted::destroy() {
    endLifetime();
    delete this;
}

void RefCounted::autorelease() {
    ReleasePool::instance().add(this);
}

}  // namespace engine
