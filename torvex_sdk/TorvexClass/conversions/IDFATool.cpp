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
    if (const std::string id = getIDFAForUnity(); !id.empty()) {
        callback(id);
        return;
    }
    waiting_.push_back(callback);
    if (!engine::mainScheduler().isScheduled(&IDFATool::check, this))
        engine::mainScheduler().schedule(&IDFATool::check, this, checkInterval,
                                         engine::Scheduler::repeatForever, 0);
}

void IDFATool::check(float /*dt*/) {
    const std::string id = getIDFAForUnity();
    if (id.empty() && ++failedChecks_ < maxFailedChecks)
        return;
    engine::mainScheduler().unschedule(&IDFATool::check, this);
    if (id.empty())
        return;
    for (const Callback& callback : std::exchange(waiting_, {}))
        callback(id);
}
