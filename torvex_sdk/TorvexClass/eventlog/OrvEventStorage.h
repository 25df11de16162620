#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/eventlog/OrvLogEvent.h"

namespace kv {
class Store;
}

namespace orvlog {

/// The records on the disk. A stored record stays there until it was uploaded, even while the queue holds it
/// too, so a killed process loses none. Only the newest 400 are kept.
///
/// The operations run one after another in the background, unless their comment says otherwise. Call them on
/// the main thread.
class OrvEventStorage {
public:
    /// Returns the event log's key-value store, or null if it cannot be opened.
    static kv::Store* store();
    /// Returns the highest number of a stored record, or 0 if there is none.
    static uint32_t newestNumber();

    /// Stores records, the oldest first, and gives the callback the numbers of those that may leave the
    /// memory now, on the main thread. On a full disk these are only the ones before the newest 400.
    void persist(OrvEventList events, std::function<void(const std::set<uint32_t>& numbers)> callback = {});

    /// Stores a copy of the given records, and returns all stored ones. This happens at once, because the
    /// game is about to leave the screen.
    OrvEventList onPausePersistAndRead(const OrvEventList& events);

    /// Gives the callback all stored records, on the main thread.
    void readFromFile(std::function<void(OrvEventList)> callback);

    /// Removes the records with these numbers, which have been uploaded, and takes no more of them. This
    /// happens at once, so that it is done before the game leaves the screen or is killed. Any thread may
    /// call it, but the main thread would wait for the disk.
    void remove(const std::set<uint32_t>& numbers);

private:
    bool _persist(const OrvEventList& events);
    OrvEventList _read() const;

    std::mutex mutex_;  ///< held from reading the stored lines until they are written back
    /// Those that were uploaded in this run. The queue may still have them, and so may a full disk, which
    /// cannot let go of them.
    std::set<uint32_t> uploaded_;
};

}  // namespace orvlog
