#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "torvex_sdk/TorvexClass/eventlog/OrvLogEvent.h"

namespace engine {
struct HttpResponse;
}

namespace orvlog {

/// Uploads batches of records to the cloud logging service, and reports each upload as an analytics event.
/// Main thread only.
class OrvLogRequestHandle {
public:
    /// Must be called once, before sendEvent().
    static void initInSingleThread();

    /// Uploads all records of the queue. `queue` is the live list, which the report about the start may
    /// still lengthen. The records stay in it until the answer is there. Without a project in the
    /// configuration nothing is sent, and the flush never ends.
    static void sendEvent(const OrvEventList& queue);

private:
    static std::string _makeEventListToSendData(const OrvEventList& events);
    static void _onRequestCompleted(const engine::HttpResponse* response, const std::set<uint32_t>& numbers);

    static std::string _projectId;
    static int32_t _requestIdx;  ///< counts the uploads of this install
};

}  // namespace orvlog
