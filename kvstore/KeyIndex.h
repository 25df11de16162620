#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace kv {

/// Where the record of each key begins. It keeps no keys, only their hashes: a caller tells keys with the
/// same hash apart by their records.
class KeyIndex {
public:
    struct Slot {
        uint64_t hash = 0;
        size_t offset = freeSlot;

        bool isFree() const { return offset == freeSlot; }
    };

    /// The slot with `hash` whose offset `isWanted` accepts, or null. Valid until the next insert() or
    /// erase().
    template <typename Predicate>
    Slot* find(uint64_t hash, Predicate isWanted) {
        for (size_t i = hash & mask(); !slots_[i].isFree(); i = (i + 1) & mask()) {
            if (slots_[i].hash == hash && isWanted(slots_[i].offset))
                return &slots_[i];
        }
        return nullptr;
    }

    /// Adds a key that is not in the index yet.
    void insert(uint64_t hash, size_t offset);

    void erase(Slot* slot);

    /// All slots, free ones among them.
    std::span<Slot> slots() { return slots_; }

private:
    static constexpr size_t freeSlot = SIZE_MAX;

    size_t mask() const { return slots_.size() - 1; }
    void place(Slot slot);

    std::vector<Slot> slots_ = std::vector<Slot>(64);  ///< a power of two, at most half of it taken
    size_t count_ = 0;
};

}  // namespace kv
