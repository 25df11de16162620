/*
 * Builds an event from its settings, decides whether it is due, and sends it. After create(), the
 * caller asks isSendAtThisTime() and checkEventSend(), then calls sendMsgToPlatform(), which
 * counts the send, stores its time and gives a pending change its chance to take effect. The count
 * is stored under the event's name, but the time under its index, so events that share a name
 * still wait separately.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"

#include <cstdlib>
#include <string_view>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace ad::event {

std::unique_ptr<AdWorthEvent> AdWorthEvent::create(const SettingsNode& config, int index, EventKeys* keys) {
    config.checkNames({"eventName", "init", "conditions", "sendPlatform", "sendingTime",
                       "minContinuousSendingInterval", "changed", "trigger"});
    std::unique_ptr<AdWorthEvent> event(new AdWorthEvent(config, index));
    // "init" is asked once and then dropped. The event has only its index and name so far, so a
    // condition can use its send count, but its last send time still reads 0.
    if (!AWECombinedCondition(config.at("init"), keys).getResult(*event))
        return nullptr;
    event->_init(config, keys);
    return event;
}

// Without "eventName", the index serves as the name, so event 7 is counted under "7".
AdWorthEvent::AdWorthEvent(const SettingsNode& config, int index)
    : index_(index),
      name_(config.contains("eventName") ? config.getString("eventName") : std::to_string(index)) {}

void AdWorthEvent::_init(const SettingsNode& config, EventKeys* keys) {
    const SettingsNode changed = config.at("changed");
    if (!jsonObject(changed.json()).empty() && config.contains("trigger")) {
        changed.checkNames({"conditions", "sendPlatform", "sendingTime"});
        // The change may be applied long after loading, so its JSON is kept together with its
        // place, from which _checkEventChange() rebuilds a node.
        pendingChange_ = changed.json();
        changePlace_ = changed.place();
        trigger_ = std::make_unique<AWECombinedCondition>(config.at("trigger"), keys);
    }
    // Until now, nothing was read that decides about each send.
    keys->hasMistake = false;
    // The trigger may hold at once, for example because of sends in earlier runs. It is therefore
    // asked before the event's own conditions and platforms are read, which then fill only what
    // the change left open.
    _checkEventChange(keys);
    // What the change has set already stays.
    if (!conditions_ && config.require("conditions"))
        conditions_ = std::make_unique<AWECombinedCondition>(config.at("conditions"), keys);
    if (!sendPlatform_ && config.require("sendPlatform")) {
        sendPlatform_ = std::make_unique<AWESendPlatform>(config.at("sendPlatform"), keys);
        for (const auto& platform : jsonObject(config.json(), "sendPlatform"))
            sendPlatformNames_.insert(platform.first);
    }
    if (sendingTimes_.empty())
        _setSendingTime(config);
    hasMistake_ = keys->hasMistake;

    lastSendTime_ = TorvexPlatform::getIntForKey(getLastSendTimeStampKey(), 0);
    minimumInterval_ = config.getInt("minContinuousSendingInterval");
    // Without its interval or its name, the event would be sent again and again.
    if (!config.isUsable())
        sendPlatform_.reset();
}

void AdWorthEvent::_checkEventChange(EventKeys* keys) {
    if (!trigger_ || !trigger_->getResult(*this))
        return;
    const SettingsNode change(pendingChange_, changePlace_);
    if (change.contains("conditions"))
        conditions_ = std::make_unique<AWECombinedCondition>(change.at("conditions"), keys);
    if (change.contains("sendPlatform"))
        sendPlatform_ = std::make_unique<AWESendPlatform>(change.at("sendPlatform"), keys);
    _setSendingTime(change);
    // Dropping the trigger makes the change final: later calls return at the top and cannot
    // rebuild the conditions.
    trigger_.reset();
}

/// Without "sendingTime", the event is considered at every update, too.
void AdWorthEvent::_setSendingTime(const SettingsNode& config) {
    if (!config.contains("sendingTime")) {
        sendingTimes_.insert(AWESendingTime::update);
        return;
    }
    sendingTimes_.clear();
    constexpr std::string_view words[] = {"update",    "dayFirstLogin",   "gameStart",
                                          "interShow", "interShouldShow", "adShow"};
    for (const SettingsNode& name : config.at("sendingTime").elements()) {
        // The position in the list is cast to the enum, so "interShow" becomes the value 3. The
        // words must stay in the order of AWESendingTime. Unknown words give -1 and are left out.
        const int time = findWord(words, name, -1);
        if (time >= 0)
            sendingTimes_.insert(static_cast<AWESendingTime>(time));
    }
}

int AdWorthEvent::getSendCount(const std::string& name) {
    return name.empty() ? 0 : engine::SettingsStore::getInstance()->getIntegerForKey(name.c_str());
}

bool AdWorthEvent::wasSentWithin(int seconds) const {
    // If the clock was set back far behind the last time, the event does not wait for it.
    return std::abs(getTime() - lastSendTime_) < seconds;
}

bool AdWorthEvent::isSendAtThisTime(AWESendingTime time) const {
    constexpr int secondsPerHour = 3600;
    const bool mustWait = hasMistake_ && minimumInterval_ <= 0 && time == AWESendingTime::update &&
                          wasSentWithin(secondsPerHour);
    return sendingTimes_.contains(time) && !mustWait;
}

bool AdWorthEvent::checkEventSend(bool ignoreInterval) {
    // The cheap tests come first because asking the conditions may change stored worth. An
    // interval of 0 never blocks, since no distance in time is below 0.
    if (isBeingChecked_ || !conditions_ || (!ignoreInterval && wasSentWithin(minimumInterval_)))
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
    if (!sendPlatform_ || !sendPlatform_->isUsable())
        return;
    sendPlatform_->sendMsgToPlatform();
    // Counting comes before the trigger is asked below, so a trigger that depends on the number of
    // sends already sees this one.
    _updateEventStatus();
    lastSendTime_ = getTime();
    TorvexPlatform::setIntForKey(getLastSendTimeStampKey(), lastSendTime_);

    // A change may use keys that had no figures yet.
    EventKeys keys;
    // The local set receives only the keys of a change that takes effect now, so the figures of
    // other keys are not loaded again. An earlier mistake stays noted even if the change brings
    // none.
    _checkEventChange(&keys);
    hasMistake_ |= keys.hasMistake;
    AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    data->initAllWorthKey(keys.worth);
    data->initAllTimeKey(keys.time);
}

}  // namespace ad::event
