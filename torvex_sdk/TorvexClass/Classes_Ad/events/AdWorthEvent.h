#pragma once

#include <memory>
#include <set>
#include <string>

#include <nlohmann/json.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWECondition.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESendPlatform.h"

namespace ad::event {

enum class AWESendingTime;

/// A conversion event: what is reported, where, and when. How often and when it was sent last is stored.
/// Main thread only.
class AdWorthEvent {
public:
    /// Makes the event that the member `index` of "events" in "ad_worth_event.json" describes. Returns null
    /// if its condition "init" does not hold. Adds the keys that the event uses to `keys`, which must be
    /// initialised before it is considered.
    static std::unique_ptr<AdWorthEvent> create(const nlohmann::json& config, int index, EventKeys* keys);

    int getIndex() const { return index_; }
    /// Return how often the event was sent. Events of the same name are counted together.
    int getSendCount() const { return getSendCount(name_); }
    static int getSendCount(const std::string& name);
    bool isEventHasBeenSent() const { return getSendCount() > 0; }
    /// Returns seconds since 1970, or 0 if the event was never sent.
    int getLastSendTime() const { return lastSendTime_; }

    /// Returns whether the event is considered at that moment of the game.
    bool isSendAtThisTime(AWESendingTime time) const { return sendingTimes_.count(time) > 0; }
    /// Returns whether the conditions hold, and enough time has passed since the event was last sent. That
    /// time does not matter if `ignoreInterval` is set. Returns false while the conditions are being asked.
    /// Asking may change stored worth; see AWECondition.
    bool checkEventSend(bool ignoreInterval);
    /// Sends the event and counts that. Does nothing if the configuration does not say where to.
    void sendMsgToPlatform();

private:
    AdWorthEvent(const nlohmann::json& config, int index);

    void _init(const nlohmann::json& config, EventKeys* keys);
    void _checkEventChange(EventKeys* keys);
    void _setSendingTime(const nlohmann::json& config);

    const int index_;
    const std::string name_;
    int lastSendTime_ = 0;
    int minimumInterval_ = 0;  ///< in seconds
    std::unique_ptr<AWECondition> conditions_;
    std::unique_ptr<AWESendPlatform> sendPlatform_;
    std::set<AWESendingTime> sendingTimes_;
    bool isBeingChecked_ = false;

    /// Replaces some of the above once the trigger holds. There is no trigger after that.
    nlohmann::json pendingChange_;
    std::unique_ptr<AWECondition> trigger_;
};

}  // namespace ad::event
