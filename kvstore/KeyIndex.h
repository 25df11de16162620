#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace kv {

/// A hash table that maps each key to the file offset of its record. It stores only the keys' hashes, so the
/// caller resolves collisions by comparing the keys in the records.
class KeyIndex {
public:
    struct Slot {
        uint64_t hash = 0;
        size_t offset = freeSlot;

        bool isFree() const { return offset == freeSlot; }
    };

    /// Returns the slot with `hash` whose offset `isWanted` accepts, or null. The pointer is valid until the
    /// next insert() or erase().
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

    /// Returns all slots, including the free ones.
    std::span<Slot> slots() { return slots_; }

private:
    static constexpr size_t freeSlot = SIZE_MAX;

    size_t mask() const { return slots_.size() - 1; }
    void place(Slot slot);

    std::vector<Slot> slots_ = std::vector<Slot>(64);  ///< size is a power of two; at most half full
    size_t count_ = 0;
};

}  // namespace kv
