#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventQueue.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"

namespace engine {
struct HttpResponse;
}

namespace orvlog {

/// Queues the records and decides when they are uploaded (a flush) and when they are stored. Main thread
/// only.
class OrvEventLogger : public engine::Trackable {
public:
    /// Returns the only instance. The first call starts a timer that flushes the queue every minute.
    static OrvEventLogger* getInstance();

    /// Add a new record. A long queue is flushed in the next frame.
    void trackEvent(const std::string& name, const std::map<std::string, std::string>& properties = {});
    void trackFirebaseEvent(const std::string& name, const EventProperties& properties);

    /// Uploads all records, stored ones included, or stores the queue if nothing can be sent now, also
    /// because a service has failed and is left alone. Does nothing while an upload is running.
    void forcedFlush() { _prepareToFlush(); }

    void onPause();
    void onResume();

    /// Removes records that need not be sent any more from the storage. It is meant for the thread that hears
    /// of it first; deleteEvents() must follow.
    void deleteStoredEvents(const std::set<uint32_t>& numbers) { storage_.remove(numbers); }
    /// An upload ends with one of these. The first drops such records from the queue; the second stores the
    /// queue for a later attempt.
    void deleteEvents(const std::set<uint32_t>& numbers) { queue_.clearEvents(numbers); }
    void saveEventsToFile();

    /// One of the log's services has failed, for the reason that the response tells. The first failure of a
    /// kind is logged.
    static void onServiceFailed(const std::string& url, const engine::HttpResponse& response);

    /// True from the start of a flush until the end of its upload.
    static inline bool isFlushing = false;

private:
    OrvEventLogger();

    void track(OrvLogEvent event);
    void _flushDueToListFull();
    void _flushDueToScheduler();
    void _prepareToFlush();
    void _sendCallback();
    static bool _checkIsCanSend();

    OrvEventQueue queue_;
    OrvEventStorage storage_;
};

}  // namespace orvlog
