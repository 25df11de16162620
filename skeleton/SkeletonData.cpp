/*
 * Looks up skins and animations by name with a linear scan in which the first match wins.
 */
#include "skeleton/SkeletonData.h"

namespace skeleton {

namespace {

template <typename Item>
uint16_t findName(const std::vector<Item>& items, std::string_view name) {
    for (size_t i = 0; i < items.size(); ++i) {
        if (items[i].name == name)
            return static_cast<uint16_t>(i);
    }
    // Since 0xFFFF is reserved for this result, a list can have at most 65535 findable items.
    return none;
}

}  // namespace

uint16_t SkeletonData::findSkin(std::string_view name) const {
    return findName(skins, name);
}

const Animation* SkeletonData::findAnimation(std::string_view name) const {
    const uint16_t index = findName(animations, name);
    return index == none ? nullptr : &animations[index];
}

}  // namespace skeleton
