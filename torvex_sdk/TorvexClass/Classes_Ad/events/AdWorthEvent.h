#pragma once

#include <memory>
#include <set>
#include <string>

#include <nlohmann/json.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWECondition.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESendPlatform.h"

class SettingsNode;

namespace ad::event {

enum class AWESendingTime;

/// A conversion event: what is reported, where, and when. How often and when it was sent last is stored.
/// Main thread only.
class AdWorthEvent {
public:
    /// Makes the event that the member `index` of "events" in "ad_worth_event.json" describes. Returns null
    /// if its condition "init" does not hold. Adds the keys that the event uses to `keys`, which must be
    /// initialised before it is considered.
    static std::unique_ptr<AdWorthEvent> create(const SettingsNode& config, int index, EventKeys* keys);

    int getIndex() const { return index_; }
    /// Return how often the event was sent. Events of the same name are counted together.
    int getSendCount() const { return getSendCount(name_); }
    static int getSendCount(const std::string& name);
    bool isEventHasBeenSent() const { return getSendCount() > 0; }
    /// Returns seconds since 1970, or 0 if the event was never sent. The time is in the future if the
    /// device's clock was set back since then.
    int getLastSendTime() const { return lastSendTime_; }

    /// Returns whether the event is considered at that moment of the game. One with a mistake in its
    /// conditions or platforms may be due all the time, so at AWESendingTime::update it must not have been
    /// sent for an hour, unless it has an interval of its own.
    bool isSendAtThisTime(AWESendingTime time) const;
    /// Returns whether the conditions hold, and enough time has passed since the event was last sent. That
    /// time does not matter if `ignoreInterval` is set. Returns false while the conditions are being asked.
    /// Asking may change stored worth; see AWECondition.
    bool checkEventSend(bool ignoreInterval);
    /// Sends the event and counts that. Does nothing if the configuration does not say where to.
    void sendMsgToPlatform();

    /// Returns the names of the platforms in the event's own "sendPlatform". They do not follow the event's
    /// "changed", and there are none if that has replaced the platforms when the event was made.
    const std::set<std::string>& getSendPlatformNames() const { return sendPlatformNames_; }
    /// Returns where the Java side keeps the time at which the event was last sent.
    std::string getLastSendTimeStampKey() const { return "tx_awe_lastsendtime_" + std::to_string(index_); }
    /// Counts the event as sent once more, but not at which time.
    void _updateEventStatus();

private:
    AdWorthEvent(const SettingsNode& config, int index);

    void _init(const SettingsNode& config, EventKeys* keys);
    void _checkEventChange(EventKeys* keys);
    void _setSendingTime(const SettingsNode& config);
    bool wasSentWithin(int seconds) const;

    const int index_;
    const std::string name_;
    int lastSendTime_ = 0;
    int minimumInterval_ = 0;  ///< in seconds
    bool hasMistake_ = false;
    std::unique_ptr<AWECondition> conditions_;
    std::unique_ptr<AWESendPlatform> sendPlatform_;
    std::set<std::string> sendPlatformNames_;
    std::set<AWESendingTime> sendingTimes_;
    bool isBeingChecked_ = false;

    /// Replaces some of the above once the trigger holds. There is no trigger after that.
    nlohmann::json pendingChange_;
    std::string changePlace_;  ///< in the settings file
    std::unique_ptr<AWECondition> trigger_;
};

}  // namespace ad::event
