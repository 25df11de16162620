#pragma once

#include <memory>
#include <set>
#include <string>

#include <nlohmann/json.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWECondition.h"

namespace ad::event {

class AWESendPlatform;
enum class AWESendingTime;

/// A conversion event: what is reported, where, and when. How often and when it was sent last is stored.
/// Main thread only.
class AdWorthEvent {
public:
    /// Makes the event that a member of "events" in "ad_worth_event.json" describes. Returns null if its
    /// condition "init" does not hold.
    static std::unique_ptr<AdWorthEvent> create(const nlohmann::json& config, int index);
    ~AdWorthEvent();

    int getIndex() const { return index_; }
    int getSendCount() const { return sendCount_; }
    /// Returns seconds since 1970, or 0 if the event was never sent.
    int getLastSendTime() const { return lastSendTime_; }
    bool isEventHasBeenSent() const { return !name_.empty() && sendCount_ > 0; }
    /// Returns the names of the services that the event is sent to.
    const std::set<std::string>& getSendPlatformNames() const { return sendPlatformNames_; }

    /// Returns whether the event is considered at that moment of the game.
    bool isSendAtThisTime(AWESendingTime time) const { return sendingTimes_.count(time) > 0; }
    /// Returns whether the event's conditions hold and enough time has passed since it was last sent. That
    /// time does not matter if `ignoreInterval` is set. Asking may change stored worth; see AWECondition.
    bool checkEventSend(bool ignoreInterval) const;
    /// Sends the event.
    void sendMsgToPlatform();

private:
    AdWorthEvent(const nlohmann::json& config, int index);

    std::string getLastSendTimeStampKey() const;
    void _checkEventChange(const nlohmann::json& config);
    void _applyChange(const nlohmann::json& change);
    void _setSendingTime(const nlohmann::json& config);

    const int index_;
    std::string name_;  ///< also the key under which the number of sends is stored
    int sendCount_ = 0;
    int lastSendTime_ = 0;
    int minimumInterval_ = 0;  ///< in seconds
    std::unique_ptr<AWECondition> conditions_;
    std::set<std::string> sendPlatformNames_;
    std::unique_ptr<AWESendPlatform> sendPlatform_;
    std::set<AWESendingTime> sendingTimes_;

    /// Once the trigger holds, the change replaces some of the above.
    std::unique_ptr<AWECondition> trigger_;
    nlohmann::json pendingChange_;
};

}  // namespace ad::event
