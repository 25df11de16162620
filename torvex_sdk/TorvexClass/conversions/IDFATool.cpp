/*
 * Looks for the advertising id in the settings and hands it to the callbacks that queue in
 * `waiting_`. A request that cannot be answered at once starts a repeating check, which ends when
 * the queue is empty or too many checks have failed.
 */
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

constexpr float checkInterval = 1;
constexpr int maxFailedChecks = 30;
constexpr const char* idKey = "adsource_idfa_real";
constexpr const char* attributionIdKey = "adsource_idfa";

/// Returns the id that is stored under `key`. All devices whose player has deleted the id tell the same
/// zeros, which are none.
std::string readId(const char* key) {
    const std::string id = engine::SettingsStore::getInstance()->getStringForKey(key);
    return id.find_first_not_of("0-") != std::string::npos ? id : "";
}

}  // namespace

IDFATool* IDFATool::getInstance() {
    static auto* const instance = new IDFATool();
    return instance;
}

std::string IDFATool::getIDFAForUnity() const {
    return readId(idKey);
}

std::string IDFATool::getAttributionId() const {
    return readId(attributionIdKey);
}

void IDFATool::getIdfa(const Callback& callback) {
    waiting_.push_back(callback);
    answerWaiting();
    if (!waiting_.empty() && !engine::mainScheduler().isScheduled(&IDFATool::check, this))
        engine::mainScheduler().schedule(&IDFATool::check, this, checkInterval,
                                         engine::Scheduler::repeatForever, 0);
}

void IDFATool::answerWaiting() {
    const std::string id = getIDFAForUnity();
    if (id.empty())
        return;
    // The queue is emptied before the first call, so a callback may call getIdfa() without
    // changing the list that is being walked.
    for (const Callback& callback : std::exchange(waiting_, {}))
        callback(id);
}

void IDFATool::check(float /*dt*/) {
    answerWaiting();
    // The count is never reset. After 30 failures a later request still gets one scheduled check,
    // which raises the count to 31 and stops again.
    if (!waiting_.empty() && ++failedChecks_ < maxFailedChecks)
        return;
    engine::mainScheduler().unschedule(&IDFATool::check, this);
    // Tests the raw text, because zeros mean that the app did tell an id.
    if (!waiting_.empty() && engine::SettingsStore::getInstance()->getStringForKey(idKey).empty())
        torvex::logErrorOnce(
            "Conversions wait for the advertising id, which the app has not told with "
            "nativeSetAdvertisingIds().");
}
