/*
 * Checks a whole animation once, so that playing it needs no bounds checks. The animation's own
 * check looks at the length and the draw orders first, then at each slot. For a slot it replays
 * the change bytes, in which a set bit moves on to the next entry of a list, and compares the
 * positions reached with the lists' sizes. The first failure ends the check and is logged with its
 * reason.
 */
#include "lumora/bake/BakeCheck.h"

#include <algorithm>
#include <limits>

#include "engine/base/LogOnce.h"
#include "lumora/bake/OrvAnimationBakeModel.h"

namespace {

using Slot = OrvSlotBakeModel;

/// One of a slot's lists, as the change bytes see it.
struct ListUse {
    Slot::Change change;
    size_t length;
    size_t mostEntries;  ///< the limit of the list's index in BakeFrameInfo
};

// The number of values from 0 that an index of this type can take: 256 for uint8_t, 32768 for
// int16_t.
template <typename T>
constexpr size_t countOf = size_t(std::numeric_limits<T>::max()) + 1;

/// Returns true if the frames never move on beyond the end of a list.
bool staysInLists(const Slot& slot) {
    const ListUse lists[] = {
        {Slot::changesBlendFunc, slot.getBlendFuncArray().size(),
         countOf<decltype(BakeFrameInfo::blendIndex)>},
        {Slot::changesColor, slot.getColorArray().size(), countOf<decltype(BakeFrameInfo::colorIndex)>},
        {Slot::changesAlpha, slot.getAlphaArray().size(), countOf<decltype(BakeFrameInfo::alphaIndex)>},
        {Slot::changesUvs, slot.getUvArray().size(), countOf<decltype(BakeFrameInfo::uvIndex)>},
        {Slot::changesIndices, slot.getIndicesArray().size(), countOf<decltype(BakeFrameInfo::indicesIndex)>},
        {Slot::changesPositions, slot.getPosArray().size(), countOf<decltype(BakeFrameInfo::posIndex)>},
    };
    const std::vector<uint8_t>& frames = slot.getFrameChangeArr();
    return std::all_of(std::begin(lists), std::end(lists), [&](const ListUse& list) {
        const auto changes = std::count_if(frames.begin(), frames.end(),
                                           [&](uint8_t frame) { return (frame & list.change) != 0; });
        // Every index starts at entry 0, so three changes need at least four entries, and an empty
        // list fails even without a change.
        return size_t(changes) < list.length && list.length <= list.mostEntries;
    });
}

bool isTriangleList(const Slot::Indices& indices) {
    return indices.size() % 3 == 0;
}

/// Returns true if the triangles of each frame are made of its vertices. Requires staysInLists().
bool hasItsVertices(const Slot& slot) {
    std::vector<size_t> vertexCounts;  // What each list of indices needs.
    for (const Slot::Indices& indices : slot.getIndicesArray())
        vertexCounts.push_back(
            indices.empty() ? 0 : size_t(*std::max_element(indices.begin(), indices.end())) + 1);
    // Both count the changes so far, which makes them the indices of the current entries. They
    // move before the comparison because a change already applies in its own frame.
    size_t positions = 0;
    size_t indices = 0;
    for (const uint8_t frame : slot.getFrameChangeArr()) {
        positions += (frame & Slot::changesPositions) != 0;
        indices += (frame & Slot::changesIndices) != 0;
        // Indices 0, 1, 2, 2, 3, 0 need four positions, as the largest is 3.
        if (vertexCounts[indices] > slot.getPosArray()[positions].size())
            return false;
    }
    return true;
}

bool canBePlayed(const Slot& slot, size_t frames) {
    // Extra change bytes are accepted, but the checks below cover them too.
    if (slot.getFrameChangeArr().size() < frames)
        return false;
    const std::vector<Slot::Indices>& indices = slot.getIndicesArray();
    // The order matters: hasItsVertices() uses the counted changes as indices without checking
    // them. A slot that is not to be drawn may have incomplete lists.
    return !slot.slotShoudBeDrawSlot() || (staysInLists(slot) && hasItsVertices(slot) &&
                                           std::all_of(indices.begin(), indices.end(), isTriangleList));
}

/// Returns true if each draw order has every slot once.
bool drawsAllSlots(const OrvAnimationBakeModel& animation) {
    std::vector<int> slots;
    for (const auto& [index, slot] : animation.getSlotArr())
        slots.push_back(index);
    const std::vector<std::vector<int>>& orders = animation.getDrawOrderArr();
    return std::all_of(orders.begin(), orders.end(), [&](std::vector<int> order) {
        // Sorts a copy, so the model keeps its order. A repeated or absent slot makes the lists
        // differ: 0, 0, 2 is not 0, 1, 2.
        std::sort(order.begin(), order.end());
        return order == slots;
    });
}

bool staysInDrawOrders(const OrvAnimationBakeModel& animation) {
    const std::vector<DrawOrderMD>& changes = animation.getDrawOrderArrIndex();
    const int orders = static_cast<int>(animation.getDrawOrderArr().size());
    // Without any change no draw order would apply, which is only acceptable if there are no
    // slots.
    return (!changes.empty() || animation.getSlotArr().empty()) &&
           std::all_of(changes.begin(), changes.end(), [&](const DrawOrderMD& change) {
               return change.drawOrderIndex >= 0 && change.drawOrderIndex < orders;
           });
}

}  // namespace

bool canBePlayed(const OrvAnimationBakeModel& animation) {
    const auto refuse = [&](const char* reason, const std::string& name) {
        engine::logOnce("Baked animation \"%s\" of \"%s\": %s%s", animation.getAimationName().c_str(),
                        animation.getFileName().c_str(), reason, name.c_str());
        return false;
    };
    // This must come before the conversion to size_t below, which would turn -1 into a huge
    // number.
    if (animation.getTotalBakeFrame() < 0)
        return refuse("negative length", "");
    if (!drawsAllSlots(animation) || !staysInDrawOrders(animation))
        return refuse("incomplete draw order", "");
    for (const auto& [index, slot] : animation.getSlotArr()) {
        if (!canBePlayed(*slot, size_t(animation.getTotalBakeFrame())))
            return refuse("incomplete or too much data in slot ", slot->getSlotName());
    }
    return true;
}
