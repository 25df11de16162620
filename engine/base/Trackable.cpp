#include "engine/base/Trackable.h"

#include <utility>
#include <vector>

namespace engine {
namespace {

struct Cleanup {
    const void* key;
    std::function<void()> run;
};

struct Slot {
    // Incremented when an object's lifetime ends, which invalidates every id handed out for it.
    uint32_t generation = 0;
    std::vector<Cleanup> cleanups;
};

struct SlotTable {
    // Slot 0 stands for no object and is never used.
    std::vector<Slot> slots{1};
    std::vector<uint32_t> freeSlots;
};

// Never destroyed: objects with static storage still need it at exit.
SlotTable& table() {
    static auto* const instance = new SlotTable();
    return *instance;
}

uint32_t takeFreeSlot() {
    SlotTable& all = table();
    if (all.freeSlots.empty()) {
        all.slots.emplace_back();
        return static_cast<uint32_t>(all.slots.size() - 1);
    }
    const uint32_t slot = all.freeSlots.back();
    all.freeSlots.pop_back();
    return slot;
}

}  // namespace

bool LifetimeId::isAlive() const {
    return slot != 0 && table().slots[slot].generation == generation;
}

LifetimeId Trackable::getLifetimeId() const {
    if (slot_ == 0)
        slot_ = takeFreeSlot();
    return {slot_, table().slots[slot_].generation};
}

void Trackable::addCleanup(const void* key, std::function<void()> cleanup) const {
    const uint32_t slot = getLifetimeId().slot;
    table().slots[slot].cleanups.push_back({key, std::move(cleanup)});
}

void Trackable::removeCleanup(const void* key) const {
    if (slot_ != 0)
        std::erase_if(table().slots[slot_].cleanups, [key](const Cleanup& each) { return each.key == key; });
}

void Trackable::releaseSlot() {
    // A cleanup destroys callbacks, which can run arbitrary code: the table may grow, and cleanups and
    // WeakPtrs of this same object may be added or removed. So the slot is looked up again, and its
    // generation incremented, before each cleanup.
    SlotTable& all = table();
    for (;;) {
        Slot& slot = all.slots[slot_];
        slot.generation++;
        if (slot.cleanups.empty())
            break;
        const Cleanup cleanup = std::move(slot.cleanups.back());
        slot.cleanups.pop_back();
        cleanup.run();
    }
    all.freeSlots.push_back(std::exchange(slot_, 0));
}

}  // namespace engine
