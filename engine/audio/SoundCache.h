#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/audio/Sound.h"

namespace engine {

/// Decoded sounds, by path. Those that are not pinned share a budget, and the one that was used longest ago
/// makes room. Without that, a long session would end up holding every sound of the game. It has no lock.
class SoundCache {
public:
    explicit SoundCache(size_t budgetBytes) : budgetBytes_(budgetBytes) {}

    /// Returns the sound, which then counts as just used, or null if it is not in the cache.
    std::shared_ptr<const Sound> find(const std::string& path);
    void add(const std::string& path, std::shared_ptr<const Sound> sound);
    /// Keeps the sound of this path, which may be added later, until it is removed.
    void pin(const std::string& path) { pinned_.insert(path); }

    void remove(const std::string& path);
    void clear();

private:
    struct Entry {
        std::shared_ptr<const Sound> sound;
        uint64_t lastUse;
    };

    /// Removes the oldest sound that is not pinned, and returns true, if those exceed the budget.
    bool evictOne();

    const size_t budgetBytes_;
    std::map<std::string, Entry> entries_;
    std::set<std::string> pinned_;
    uint64_t uses_ = 0;
};

}  // namespace engine
