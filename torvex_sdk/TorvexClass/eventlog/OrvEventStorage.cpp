/*
 * Keeps the records as one list of lines in a key-value store. persist() and readFromFile() do
 * their disk work in the background and answer through a callback, while onPausePersistAndRead()
 * and remove() work in the calling thread. All four take the mutex, so no list is written back
 * over another's change. They share uploaded_, which keeps records that were already sent from
 * being stored or read again.
 */
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/schedule/TaskPool.h"
#include "kvstore/Store.h"

namespace orvlog {
namespace {

constexpr const char* storeId = "orv.torvex.log";
constexpr const char* eventsKey = "OrvGoogleLogEventsV2";
constexpr size_t maxStoredEvents = 400;

uint32_t numberOf(const std::string& line) {
    return OrvLogEvent::makeEventFromString(line).number;
}

void runInBackground(std::function<void()> task, std::function<void()> done = {}) {
    engine::TaskPool::getInstance()->enqueue(engine::TaskPool::Queue::Other, std::move(task),
                                             std::move(done));
}

}  // namespace

kv::Store* OrvEventStorage::store() {
    // Opened by the first call. The result is kept for the whole run, even if it is null.
    static kv::Store* const store = kv::Store::open(storeId);
    return store;
}

uint32_t OrvEventStorage::newestNumber() {
    uint32_t newest = 0;
    for (const std::string& line : store()->getStrings(eventsKey))
        newest = std::max(newest, numberOf(line));
    return newest;
}

void OrvEventStorage::persist(OrvEventList events, std::function<void(const std::set<uint32_t>&)> callback) {
    if (events.empty())
        return;
    // Shared by both tasks: the first fills it in the background, the second reads it afterwards.
    const auto settled = std::make_shared<std::set<uint32_t>>();
    runInBackground(
        [this, settled, events = std::move(events)] {
            const std::lock_guard lock(mutex_);
            // After a successful write all records are settled. On a full disk, 450 records settle
            // the first 50, since i + 400 < 450 ends at i = 49; with 400 or fewer none may leave
            // the memory.
            const size_t mostInMemory = _persist(events) ? 0 : maxStoredEvents;
            for (size_t i = 0; i + mostInMemory < events.size(); i++)
                settled->insert(events[i].number);
        },
        [settled, callback = std::move(callback)] {
            if (callback)
                callback(*settled);
        });
}

OrvEventList OrvEventStorage::onPausePersistAndRead(const OrvEventList& events) {
    const std::lock_guard lock(mutex_);
    // The result can be ignored, because the caller's queue still holds whatever did not fit on
    // the disk.
    _persist(events);
    return _read();
}

void OrvEventStorage::readFromFile(std::function<void(OrvEventList)> callback) {
    const auto events = std::make_shared<OrvEventList>();
    runInBackground(
        [this, events] {
            const std::lock_guard lock(mutex_);
            *events = _read();
        },
        [events, callback = std::move(callback)] { callback(std::move(*events)); });
}

void OrvEventStorage::remove(const std::set<uint32_t>& numbers) {
    const std::lock_guard lock(mutex_);
    // Noted before the lines are erased, so a failed write or a persist() task that still holds
    // copies cannot bring these records back.
    uploaded_.insert(numbers.begin(), numbers.end());
    std::vector<std::string> lines = store()->getStrings(eventsKey);
    // A full disk may have kept some of earlier uploads.
    if (std::erase_if(lines, [&](const std::string& line) { return uploaded_.contains(numberOf(line)); }) > 0)
        store()->setStrings(eventsKey, lines);
}

/// Stores those records that are not stored yet behind the older ones. Returns false, and stores nothing, if
/// the disk is full. The caller holds the lock.
bool OrvEventStorage::_persist(const OrvEventList& events) {
    std::vector<std::string> lines = store()->getStrings(eventsKey);
    const size_t oldCount = lines.size();
    std::set<uint32_t> stored;
    for (const std::string& line : lines)
        stored.insert(numberOf(line));
    for (const OrvLogEvent& event : events) {
        // insert() refuses a number that is already there, so a record gets one line even if it is
        // handed over repeatedly.
        if (!uploaded_.contains(event.number) && stored.insert(event.number).second)
            lines.push_back(event.toString());
    }
    // Nothing new counts as success, so the queue may let go of records that the disk already has
    // or that were uploaded.
    if (lines.size() == oldCount)
        return true;
    // Cuts from the front, where the older lines are: 390 stored and 20 new ones make 410, so the
    // first 10 go.
    if (lines.size() > maxStoredEvents)
        lines.erase(lines.begin(), lines.end() - maxStoredEvents);
    return store()->setStrings(eventsKey, lines);
}

/// Returns the stored records that have not been uploaded. The caller holds the lock.
OrvEventList OrvEventStorage::_read() const {
    OrvEventList events;
    for (const std::string& line : store()->getStrings(eventsKey)) {
        if (!uploaded_.contains(numberOf(line)))
            events.push_back(OrvLogEvent::makeEventFromString(line));
    }
    return events;
}

}  // namespace orvlog
