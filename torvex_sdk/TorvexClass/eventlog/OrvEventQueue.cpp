/*
 * Merges stored records into the queue in memory, and drops records by number once they are stored
 * or uploaded.
 */
#include "torvex_sdk/TorvexClass/eventlog/OrvEventQueue.h"

#include <algorithm>
#include <iterator>

namespace orvlog {

void OrvEventQueue::addEvent(OrvEventList events) {
    std::move(events.begin(), events.end(), std::back_inserter(events_));
    // Equal numbers become neighbours, as unique() needs: 5, 6 merged with 3, 5 gives 3, 5, 5, 6
    // and then 3, 5, 6.
    std::stable_sort(events_.begin(), events_.end(),
                     [](const OrvLogEvent& a, const OrvLogEvent& b) { return a.number < b.number; });
    const auto end =
        std::unique(events_.begin(), events_.end(),
                    [](const OrvLogEvent& a, const OrvLogEvent& b) { return a.number == b.number; });
    events_.erase(end, events_.end());
}

void OrvEventQueue::clearEvents(const std::set<uint32_t>& numbers) {
    std::erase_if(events_, [&](const OrvLogEvent& event) { return numbers.contains(event.number); });
}

}  // namespace orvlog
