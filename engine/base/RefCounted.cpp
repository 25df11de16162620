#include "engine/base/RefCounted.h"

#include <cassert>

#include "engine/base/ReleasePool.h"

namespace engine {

RefCounted::~RefCounted() {
    assert(references_ <= 1 && "destroyed while somebody still holds it");
}

void RefCounted::autorelease() {
    ReleasePool::instance().add(this);
}

}  // namespace engine
