#pragma once

#include <cstddef>
#include <cstdint>
#include <set>

#include "torvex_sdk/TorvexClass/eventlog/OrvLogEvent.h"

namespace orvlog {

/// The records in memory, in the order of their numbers.
class OrvEventQueue {
public:
    /// Adds the newest record.
    void addEvent(OrvLogEvent event) { events_.push_back(std::move(event)); }
    /// Merges records into the queue, except those that it has already.
    void addEvent(OrvEventList events);

    /// Removes every record whose number is in `numbers`.
    void clearEvents(const std::set<uint32_t>& numbers);

    /// Drops all records.
    void clearAll() { events_.clear(); }

    size_t size() const { return events_.size(); }
    /// Returns the queue itself. The reference stays valid, but its content changes with the queue.
    OrvEventList& getNowEventList() { return events_; }
    /// Hands out all records and leaves the queue empty.
    OrvEventList exportAllEvents() { return std::exchange(events_, {}); }

private:
    OrvEventList events_;
};

}  // namespace orvlog
