#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "torvex_sdk/TorvexClass/eventlog/LogServicePause.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogEvent.h"

namespace engine {
struct HttpResponse;
}

namespace orvlog {

/// Uploads batches of records to the cloud logging service, and reports each upload as an analytics event.
/// Main thread only.
class OrvLogRequestHandle {
public:
    /// Must be called once, before sendEvent(). The configuration must name the service and the project.
    static void initInSingleThread();

    /// Returns false while the service is left alone because it has failed.
    static bool canBeAsked() { return _pause.isOver(); }

    /// Uploads all records of the queue. `queue` is the live list, which the report about the start may
    /// still lengthen. The records stay in it until the answer is there.
    static void sendEvent(const OrvEventList& queue);

private:
    static std::string _makeEventListToSendData(const OrvEventList& events);
    static void _onRequestCompleted(const engine::HttpResponse* response, const std::set<uint32_t>& numbers);

    static std::string _projectId;
    static std::string _url;
    static int32_t _requestIdx;  ///< counts the uploads of this install
    static LogServicePause _pause;
};

}  // namespace orvlog
