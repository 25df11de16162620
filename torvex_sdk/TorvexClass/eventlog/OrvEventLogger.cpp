/*
 * Moves event records from memory to the log service or to the disk. New records join the queue,
 * and the timer, a long queue, a resume or a newly arrived token lead to _prepareToFlush(). If
 * sending is possible, the stored records are merged into the queue and the queue goes to
 * OrvLogRequestHandle; otherwise it is stored. isFlushing covers that whole path, and
 * OrvLogRequestHandle clears it when the upload has ended.
 */
#include "torvex_sdk/TorvexClass/eventlog/OrvEventLogger.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/net/HttpClient.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogRequestHandle.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogTokenHandle.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

namespace orvlog {
namespace {

constexpr const char* timerKey = "orvGoogleLogSchedulerName";
constexpr float flushInterval = 60;
constexpr size_t longQueue = 20;

}  // namespace

OrvEventLogger* OrvEventLogger::getInstance() {
    static OrvEventLogger* const instance = new OrvEventLogger();
    return instance;
}

OrvEventLogger::OrvEventLogger() {
    engine::mainScheduler().schedule([this](float) { _flushDueToScheduler(); }, this, flushInterval, false,
                                     timerKey);
}

void OrvEventLogger::trackEvent(const std::string& name,
                                const std::map<std::string, std::string>& properties) {
    track(OrvLogEvent::makeEvent(name, properties));
}

void OrvEventLogger::trackFirebaseEvent(const std::string& name, const EventProperties& properties) {
    track(OrvLogEvent::makeEventFromFirebase(name, properties));
}

void OrvEventLogger::track(OrvLogEvent event) {
    queue_.addEvent(std::move(event));
    if (queue_.size() >= longQueue)
        _flushDueToListFull();
    // Checked with each record, so that a missing or ageing token is requested before a flush
    // needs it.
    OrvLogTokenHandle::updateToken();
}

void OrvEventLogger::_flushDueToListFull() {
    engine::mainScheduler().performOnMainThread([this] { _prepareToFlush(); });
}

void OrvEventLogger::_flushDueToScheduler() {
    engine::mainScheduler().performOnMainThread([this] { _prepareToFlush(); });
}

bool OrvEventLogger::_checkIsCanSend() {
    // getToken() may start a request, so it comes last and is skipped without a network or during
    // a pause. If it returns "", the records are stored, and the arrival of a token starts another
    // flush.
    return TorvexPlatform::isNetworkAvailable() && OrvLogRequestHandle::canBeAsked() &&
           !OrvLogTokenHandle::getToken().empty();
}

void OrvEventLogger::_prepareToFlush() {
    if (isFlushing)
        return;
    if (!_checkIsCanSend())
        return saveEventsToFile();
    // Set before the background read, or a second flush could start meanwhile and send the same
    // records twice.
    isFlushing = true;
    storage_.readFromFile([this](OrvEventList events) {
        queue_.addEvent(std::move(events));
        _sendCallback();
    });
}

void OrvEventLogger::_sendCallback() {
    // With nothing to send there is no answer that would clear the flag, so it is cleared here.
    if (queue_.size() > 0)
        OrvLogRequestHandle::sendEvent(queue_.getNowEventList());
    else
        isFlushing = false;
}

void OrvEventLogger::onPause() {
    if (isFlushing || !_checkIsCanSend())
        return saveEventsToFile();
    isFlushing = true;
    // Reads in this call instead of through readFromFile(), so the upload starts before onPause()
    // returns. Records that are both queued and stored are merged into one.
    queue_.addEvent(storage_.onPausePersistAndRead(queue_.getNowEventList()));
    _sendCallback();
}

void OrvEventLogger::onResume() {
    OrvLogTokenHandle::updateToken();
    _prepareToFlush();
}

void OrvEventLogger::saveEventsToFile() {
    // The storage works on a copy. Records that arrive before the callback are not among its
    // numbers and stay queued.
    storage_.persist(queue_.getNowEventList(),
                     [this](const std::set<uint32_t>& numbers) { queue_.clearEvents(numbers); });
}

void OrvEventLogger::onServiceFailed(const std::string& url, const engine::HttpResponse& response) {
    if (response.succeeded)
        torvex::logErrorOnce("The event log cannot use the answer of \"{}\" (status {}).", withoutQuery(url),
                             response.status);
    else
        torvex::logErrorOnce("The event log cannot reach \"{}\": {}", withoutQuery(url), response.error);
}

}  // namespace orvlog
