/*
 * Keeps sounds by path and evicts the least recently used ones while those that are not pinned
 * exceed the byte budget. find() and add() stamp entries from one rising counter, which gives the
 * order of use.
 */
#include "engine/audio/SoundCache.h"

#include <utility>

namespace engine {

std::shared_ptr<const Sound> SoundCache::find(const std::string& path) {
    const auto found = entries_.find(path);
    if (found == entries_.end())
        return nullptr;
    found->second.lastUse = ++uses_;
    return found->second.sound;
}

void SoundCache::add(const std::string& path, std::shared_ptr<const Sound> sound) {
    entries_[path] = {std::move(sound), ++uses_};
    // A sound that is larger than the whole budget and not pinned is itself evicted here.
    while (evictOne()) {
    }
}

bool SoundCache::evictOne() {
    size_t bytes = 0;
    auto oldest = entries_.end();
    for (auto entry = entries_.begin(); entry != entries_.end(); ++entry) {
        if (pinned_.contains(entry->first))
            continue;
        bytes += entry->second.sound->samples.size() * sizeof(int16_t);
        if (oldest == entries_.end() || entry->second.lastUse < oldest->second.lastUse)
            oldest = entry;
    }
    // If every entry is pinned, the sum is 0 and this returns before `oldest` is erased.
    if (bytes <= budgetBytes_)
        return false;
    entries_.erase(oldest);
    return true;
}

void SoundCache::remove(const std::string& path) {
    entries_.erase(path);
    pinned_.erase(path);
}

void SoundCache::clear() {
    entries_.clear();
    pinned_.clear();
}

}  // namespace engine
