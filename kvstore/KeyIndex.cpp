#include "kvstore/KeyIndex.h"

#include <utility>

namespace kv {

void KeyIndex::insert(uint64_t hash, size_t offset) {
    if (++count_ * 2 > slots_.size()) {
        const std::vector<Slot> old = std::exchange(slots_, std::vector<Slot>(slots_.size() * 4));
        for (const Slot& slot : old) {
            if (!slot.isFree())
                place(slot);
        }
    }
    place({hash, offset});
}

void KeyIndex::erase(Slot* slot) {
    --count_;
    *slot = Slot();
    // Probing stops at a free slot, so the entries that follow the freed slot must be reinserted.
    size_t next = static_cast<size_t>(slot - slots_.data());
    while (!slots_[next = (next + 1) & mask()].isFree())
        place(std::exchange(slots_[next], Slot()));
}

void KeyIndex::place(Slot slot) {
    size_t i = slot.hash & mask();
    while (!slots_[i].isFree())
        i = (i + 1) & mask();
    slots_[i] = slot;
}

}  // namespace kv
