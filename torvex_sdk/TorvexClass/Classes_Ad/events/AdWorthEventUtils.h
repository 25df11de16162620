#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/base/Trackable.h"

namespace ad::event {

class AdWorthEvent;

/// The moments at which events are considered.
enum class AWESendingTime {
    update,         ///< every three seconds
    dayFirstLogin,  ///< on a new UTC day
    gameStart,
    interShow,
    interShouldShow,  ///< the game asks for an interstitial
    adShow,           ///< any ad was shown
};

/// Sends the conversion events of "ad_worth_event.json" when their conditions hold. Without a network nothing
/// is sent. Main thread only.
class AdWorthEventUtils : public engine::Trackable {
public:
    /// Returns the only instance. The first call reads the events and starts their timer.
    static AdWorthEventUtils* getInstance();
    ~AdWorthEventUtils();

    /// Sends the events that are due when the game starts.
    void sendTotalWorthForEventByGame();
    /// Sends the events that are due at that moment.
    void sendEventsInTimePoint(AWESendingTime time);

    /// Returns whether the conditions of the event hold, whenever it was last sent. Returns false if there is
    /// no such event, or if its conditions are just being evaluated.
    bool getEventResult(int index);
    /// Returns whether the event was ever sent. Returns false if there is no such event.
    bool getEventHasBeSent(int index) const;

    /// Queue a conversion for Facebook: one of those that the app's Java side numbers, or a custom event. The
    /// queue is stored, and the timer sends one at a time.
    void setFacebookEventIdxAndValue(int index, float value);
    void setFacebookCustomEventIdxAndValue(const std::string& name, float value);
    void sendTiktokEvent(const std::string& name, float value);
    /// Returns the token by which Adjust knows the event, or "".
    std::string getAdjustEventTokenWithName(const std::string& name) const;
    void sendAdJustEvent(const std::string& token, float value);

private:
    AdWorthEventUtils();

    std::map<int, std::unique_ptr<AdWorthEvent>> events_;
    std::map<std::string, std::string> adjustTokens_;  ///< by event name
};

}  // namespace ad::event
