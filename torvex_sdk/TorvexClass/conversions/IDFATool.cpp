#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"

namespace {

constexpr float checkInterval = 1;
constexpr int maxFailedChecks = 30;

}  // namespace

IDFATool* IDFATool::getInstance() {
    static auto* const instance = new IDFATool();
    return instance;
}

std::string IDFATool::getIDFAForUnity() const {
    return engine::SettingsStore::getInstance()->getStringForKey("adsource_idfa_real");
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
    for (const Callback& callback : std::exchange(waiting_, {}))
        callback(id);
}

void IDFATool::check(float /*dt*/) {
    answerWaiting();
    if (waiting_.empty() || ++failedChecks_ >= maxFailedChecks)
        engine::mainScheduler().unschedule(&IDFATool::check, this);
}
