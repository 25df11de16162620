#include "engine/render/ContextResource.h"

#include <algorithm>
#include <vector>

namespace engine {

namespace {

// Never destroyed: resources may outlive every static object.
std::vector<ContextResource*>& liveResources() {
    static auto* const resources = new std::vector<ContextResource*>();
    return *resources;
}

}  // namespace

ContextResource::ContextResource() {
    liveResources().push_back(this);
}

ContextResource::~ContextResource() {
    // Search from the back: the newest objects are usually destroyed first.
    std::vector<ContextResource*>& resources = liveResources();
    const auto found = std::find(resources.rbegin(), resources.rend(), this);
    resources.erase(std::next(found).base());
}

void ContextResource::recreateAll() {
    const std::vector<ContextResource*> resources = liveResources();
    for (ContextResource* resource : resources)
        resource->recreate();
}

}  // namespace engine
