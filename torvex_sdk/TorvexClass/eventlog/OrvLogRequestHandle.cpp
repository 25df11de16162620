/*
 * Sends the queue to the log service as one JSON request and acts on the answer. sendEvent() notes
 * the numbers of the records it sends. The status callback removes settled ones from the disk;
 * _onRequestCompleted() then drops them from the queue, or stores the queue for a later attempt.
 * It also updates the pause that canBeAsked() reads, and finally clears isFlushing so that the
 * next flush can start.
 */
#include "torvex_sdk/TorvexClass/eventlog/OrvLogRequestHandle.h"

#include <map>
#include <utility>

#include "engine/net/HttpClient.h"
#include "kvstore/Store.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventLogger.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogTokenHandle.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace orvlog {
namespace {

constexpr const char* counterKey = "orv_google_send_count";

constexpr int statusOk = 200;
constexpr int statusBadRequest = 400;
constexpr int statusUnauthorized = 401;

/// Returns whether the batch that was answered so need not be sent again. The service will never accept one
/// that it has called a bad request.
bool isSettled(int status) {
    return status == statusOk || status == statusBadRequest;
}

void report(const std::string& name, const std::map<std::string, std::string>& properties) {
    orvAnalytics::OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent(name, properties);
}

}  // namespace

std::string OrvLogRequestHandle::_projectId;
std::string OrvLogRequestHandle::_url;
int32_t OrvLogRequestHandle::_requestIdx = 0;
LogServicePause OrvLogRequestHandle::_pause;

void OrvLogRequestHandle::initInSingleThread() {
    const TorvexAppConfig& config = *TorvexAppConfig::getInstance();
    _projectId = config.getLoggingProjectId();
    _url = config.getLoggingUploadUrl() + "/v2/entries:write";
    // Continues the count of earlier runs, so that the reports of different uploads keep different
    // numbers.
    _requestIdx = OrvEventStorage::store()->getInt32(counterKey);
}

void OrvLogRequestHandle::sendEvent(const OrvEventList& queue) {
    OrvEventStorage::store()->setInt32(counterKey, ++_requestIdx);
    // The size allows for this report itself, which may join the live queue before it is sent: 20
    // records are reported as 21.
    report("OGL_SendToServer_Start",
           {{"size", std::to_string(queue.size() + 1)}, {"idx", std::to_string(_requestIdx)}});

    // Collected after the report, so that the numbers match the records in the body. Records that
    // arrive during the upload are not among them and stay in the queue.
    std::set<uint32_t> numbers;
    for (const OrvLogEvent& event : queue)
        numbers.insert(event.number);
    engine::HttpRequest request;
    request.method = engine::HttpRequest::Method::Post;
    request.url = _url;
    request.headers = {"Authorization: Bearer " + OrvLogTokenHandle::getToken(),
                       "Content-Type: application/json"};
    request.body = _makeEventListToSendData(queue);
    // The upload that a pause has started ends in the background. If the process is killed there, the next
    // one must not send the same records again.
    request.statusCallback = [numbers](int status) {
        if (isSettled(status))
            OrvEventLogger::getInstance()->deleteStoredEvents(numbers);
    };
    // Moves the set that the status callback has copied, so this must stay behind it.
    request.callback = [numbers = std::move(numbers)](const engine::HttpResponse* response) {
        _onRequestCompleted(response, numbers);
    };
    engine::HttpClient::getInstance()->send(std::move(request));
}

std::string OrvLogRequestHandle::_makeEventListToSendData(const OrvEventList& events) {
    OrderedJson entries = OrderedJson::array();
    for (const OrvLogEvent& event : events) {
        OrderedJson document;
        // Parsed again, so that the payload is sent as a JSON object and not as a quoted text.
        parseJsonText(event.document, &document);
        OrderedJson entry{{"jsonPayload", document}};
        // These two are fields of the log entry itself. A record that has them gets them there as
        // well as in its payload.
        for (const char* const name : {"timestamp", "insertId"}) {
            if (document.contains(name))
                entry[name] = document[name];
        }
        entries.push_back(std::move(entry));
    }
    return compactJsonText(OrderedJson{
        {"resource", {{"type", "generic_node"}, {"labels", {{"project_id", _projectId}}}}},
        {"entries", std::move(entries)},
        {"logName", "projects/" + _projectId + "/logs/events"},
    });
}

void OrvLogRequestHandle::_onRequestCompleted(const engine::HttpResponse* response,
                                              const std::set<uint32_t>& numbers) {
    OrvEventLogger& logger = *OrvEventLogger::getInstance();
    std::map<std::string, std::string> result{{"idx", std::to_string(_requestIdx)}};
    // Without a response the records stay in the queue and the pause is unchanged, so a later
    // flush can try them again.
    if (!response) {
        report("OGL_SendToServer_NoResponse", result);
    } else {
        const int status = response->status;
        result["code"] = std::to_string(status);
        result["size"] = std::to_string(numbers.size());
        if (isSettled(status)) {
            logger.deleteEvents(numbers);
        } else {
            // The service refused the token although its times may still look good, so a new one
            // is requested early.
            if (status == statusUnauthorized)
                OrvLogTokenHandle::replaceToken();
            // Stores the whole queue, including records that were added after the batch was sent.
            logger.saveEventsToFile();
        }
        // Settled is not the same as successful: a 400 drops the batch, but still starts the pause
        // and is reported as failed.
        if (status == statusOk) {
            _pause.onSuccess();
        } else {
            _pause.onFailure();
            OrvEventLogger::onServiceFailed(_url, *response);
        }
        report(status == statusOk ? "OGL_SendToServer_Succeed" : "OGL_SendToServer_Failed", result);
    }
    // Reached with or without a response. If the flag stayed set, _prepareToFlush() would return
    // early from then on.
    OrvEventLogger::isFlushing = false;
}

}  // namespace orvlog
