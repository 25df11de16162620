#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/RefPtr.h"

namespace engine {

/// A map with string keys that retains its objects and iterates in ascending key order.
template <typename T>
class RefMap {
public:
    using Storage = std::map<std::string, RefPtr<T>, std::less<>>;

    typename Storage::const_iterator begin() const { return items_.begin(); }
    typename Storage::const_iterator end() const { return items_.end(); }

    bool empty() const { return items_.empty(); }
    size_t size() const { return items_.size(); }

    /// Returns the object stored under `key`, or null if there is none.
    T* at(std::string_view key) const {
        const auto found = items_.find(key);
        return found == items_.end() ? nullptr : found->second.get();
    }

    /// Retains `object` and stores it under `key`, replacing any previous entry.
    void insert(std::string_view key, T* object) {
        items_.insert_or_assign(std::string(key), RefPtr<T>(object));
    }

    /// Removes the entry and releases its object. Does nothing if the key is absent.
    void erase(std::string_view key) {
        if (const auto found = items_.find(key); found != items_.end())
            items_.erase(found);
    }

    void clear() { Storage().swap(items_); }

private:
    Storage items_;
};

}  // namespace engine
