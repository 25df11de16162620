#include "engine/base/RefCounted.h"

#include <cassert>

#include "engine/base/ReleasePool.h"

namespace engine {

RefCounted::~RefCounted() {
    assert(references_ <= 1 && "destroyed while somebody still holds it");
}

void RefCounted::retain() {
    ++references_;
}

void RefCounted::release() {
    assert(references_ > 0 && "released more often than retained");
    // The last reference stays with the destructor, which may call code that holds the object for a moment.
    if (references_ == 1)
        delete this;
    else
        --references_;
}

void RefCounted::autorelease() {
    ReleasePool::instance().add(this);
}

}  // namespace engine
