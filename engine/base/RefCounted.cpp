#include "engine/base/RefCounted.h"

#include <cassert>

#include "engine/base/ReleasePool.h"

namespace engine {

RefCounted::~RefCounted() {
    assert(references_ <= 1 && "destroyed while somebody still holds it");
}

void RefCounted::retain() {
    assert(references_ > 0 && "retained after its last release");
    ++references_;
}

void RefCounted::release() {
    assert(references_ > 0 && "released more often than retained");
    if (--references_ == 0)
        delete this;
}

void RefCounted::autorelease() {
    ReleasePool::instance().add(this);
}

}  // namespace engine
