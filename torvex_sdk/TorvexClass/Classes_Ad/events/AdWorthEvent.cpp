#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"

#include <cstdlib>
#include <string_view>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace ad::event {

std::unique_ptr<AdWorthEvent> AdWorthEvent::create(const Json& config, int index, EventKeys* keys) {
    std::unique_ptr<AdWorthEvent> event(new AdWorthEvent(config, index));
    if (!AWECombinedCondition(jsonAt(config, "init"), keys).getResult(*event))
        return nullptr;
    event->_init(config, keys);
    return event;
}

AdWorthEvent::AdWorthEvent(const Json& config, int index)
    : index_(index),
      name_(config.contains("eventName") ? jsonString(config, "eventName") : std::to_string(index)) {}

void AdWorthEvent::_init(const Json& config, EventKeys* keys) {
    if (!jsonObject(config, "changed").empty() && config.contains("trigger")) {
        pendingChange_ = config["changed"];
        trigger_ = std::make_unique<AWECombinedCondition>(config["trigger"], keys);
        _checkEventChange(keys);
    }
    // What the change has set already stays.
    if (!conditions_ && config.contains("conditions"))
        conditions_ = std::make_unique<AWECombinedCondition>(config["conditions"], keys);
    if (!sendPlatform_ && config.contains("sendPlatform")) {
        sendPlatform_ = std::make_unique<AWESendPlatform>(config["sendPlatform"], keys);
        for (const auto& platform : jsonObject(config, "sendPlatform"))
            sendPlatformNames_.insert(platform.first);
    }
    if (sendingTimes_.empty())
        _setSendingTime(config);

    lastSendTime_ = TorvexPlatform::getIntForKey(getLastSendTimeStampKey(), 0);
    minimumInterval_ = jsonInt(config, "minContinuousSendingInterval");
}

void AdWorthEvent::_checkEventChange(EventKeys* keys) {
    if (!trigger_ || !trigger_->getResult(*this))
        return;
    if (pendingChange_.contains("conditions"))
        conditions_ = std::make_unique<AWECombinedCondition>(pendingChange_["conditions"], keys);
    if (pendingChange_.contains("sendPlatform"))
        sendPlatform_ = std::make_unique<AWESendPlatform>(pendingChange_["sendPlatform"], keys);
    _setSendingTime(pendingChange_);
    trigger_.reset();
}

/// Without "sendingTime", the event is considered at every update, too.
void AdWorthEvent::_setSendingTime(const Json& config) {
    if (!config.contains("sendingTime")) {
        sendingTimes_.insert(AWESendingTime::update);
        return;
    }
    sendingTimes_.clear();
    constexpr std::string_view words[] = {"update",    "dayFirstLogin",   "gameStart",
                                          "interShow", "interShouldShow", "adShow"};
    for (const Json& name : jsonArray(config, "sendingTime")) {
        const int time = findWord(words, jsonString(name), -1, "【AWE】字段拼写有误！");
        if (time >= 0)
            sendingTimes_.insert(static_cast<AWESendingTime>(time));
    }
}

int AdWorthEvent::getSendCount(const std::string& name) {
    return name.empty() ? 0 : engine::SettingsStore::getInstance()->getIntegerForKey(name.c_str());
}

bool AdWorthEvent::checkEventSend(bool ignoreInterval) {
    // If the clock was set back far behind the last time, the event does not wait for it.
    if (isBeingChecked_ || !conditions_ ||
        (!ignoreInterval && std::abs(getTime() - lastSendTime_) < minimumInterval_))
        return false;
    // A condition may ask for the result of another event, whose conditions may ask for this one.
    isBeingChecked_ = true;
    const bool holds = conditions_->getResult(*this);
    isBeingChecked_ = false;
    return holds;
}

void AdWorthEvent::_updateEventStatus() {
    if (!name_.empty())
        engine::SettingsStore::getInstance()->setIntegerForKey(name_.c_str(), getSendCount() + 1);
}

void AdWorthEvent::sendMsgToPlatform() {
    if (!sendPlatform_)
        return;
    sendPlatform_->sendMsgToPlatform();
    _updateEventStatus();
    lastSendTime_ = getTime();
    TorvexPlatform::setIntForKey(getLastSendTimeStampKey(), lastSendTime_);

    // A change may use keys that had no figures yet.
    EventKeys keys;
    _checkEventChange(&keys);
    AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    data->initAllWorthKey(keys.worth);
    data->initAllTimeKey(keys.time);
}

}  // namespace ad::event
