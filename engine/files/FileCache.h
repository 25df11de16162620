#pragma once

#include <map>
#include <string>
#include <utility>

#include "engine/files/FileUtils.h"

namespace engine {

/// What was made of files, by the names that they were asked for with. A hot update can put another file in
/// the place of one. The entry of that name then no longer counts, and the next search removes it, so that a
/// long session does not gather all versions. Main thread only.
template <typename T>
class FileCache {
public:
    /// Returns what was added for the file, or null if that is nothing, or if the name leads to another file
    /// by now. It belongs to the cache.
    T* find(const std::string& name) {
        const auto found = entries_.find(name);
        if (found == entries_.end())
            return nullptr;
        if (found->second.fullPath == FileUtils::getInstance()->fullPathForFilename(name))
            return &found->second.content;
        entries_.erase(found);
        return nullptr;
    }
    /// Replaces what was added for the file. Returns it as it is now in the cache.
    T* add(const std::string& name, T content) {
        Entry entry{FileUtils::getInstance()->fullPathForFilename(name), std::move(content)};
        return &entries_.insert_or_assign(name, std::move(entry)).first->second.content;
    }
    void clear() { entries_.clear(); }

private:
    struct Entry {
        std::string fullPath;
        T content;
    };

    std::map<std::string, Entry> entries_;
};

}  // namespace engine
