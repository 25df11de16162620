#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <nlohmann/json.hpp>

#include "engine/base/Trackable.h"

class SettingsNode;

namespace ad::event {

class AdWorthEvent;
struct EventKeys;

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
/// is sent. The events are read anew on each UTC day, and when a hot update has replaced the file; if that is
/// damaged, they stay. Main thread only.
class AdWorthEventUtils : public engine::Trackable {
public:
    /// Returns the only instance. The first call reads the events and starts their timer. Only then do the
    /// worth keys gather what ads are worth.
    static AdWorthEventUtils* getInstance();
    ~AdWorthEventUtils();

    /// Sends the events that are due when the game starts.
    void sendTotalWorthForEventByGame();
    /// Sends the events that are due at that moment.
    void sendEventsInTimePoint(AWESendingTime time);

    /// Returns whether the conditions of the event hold, whenever it was last sent. Returns false if there is
    /// no such event, if its conditions are just being asked, or if they lead to too many other events.
    bool getEventResult(int index);
    /// Returns whether the event was ever sent. Returns false if there is no such event.
    bool getEventHasBeSent(int index) const;

    /// Queue a conversion for Facebook: one of those that the app's Java side numbers, or a custom event. The
    /// queue is stored, and the timer sends one at a time. Players without the timer send none.
    void setFacebookEventIdxAndValue(int index, float value);
    void setFacebookCustomEventIdxAndValue(const std::string& name, float value);
    void sendTiktokEvent(const std::string& name, float value);
    /// Returns the token by which Adjust knows the event, or "".
    std::string getAdjustEventTokenWithName(const std::string& name) const;
    void sendAdJustEvent(const std::string& token, float value);

private:
    struct FacebookConversion {
        int index;
        float value;
        std::string name;
    };

    /// How often getEventResult() was asked on behalf of one event.
    struct Questions {
        int asker = 0;  ///< the event that is being read or sent
        int count = 0;
        int open = 0;  ///< how many of them wait for each other's answers
    };

    AdWorthEventUtils();

    /// Makes all events anew from the settings in use.
    void _reinitializeEvent();
    static void _initConditionConfig(const SettingsNode& node);
    void _initEvents(const SettingsNode& config, EventKeys* keys);
    void _readAdJustConfigFromFile();
    void _scheduler();
    void _addConfigUpdateListener();

    void onTick();
    void _sendEvent(AWESendingTime time);
    void _sendFirstLoginOfDay();

    void queueForFacebook(const FacebookConversion& conversion);
    void _readEventIndexVector();
    void _saveEventIndexVector() const;
    void _sendFackBookEvent();

    nlohmann::json settings_;  ///< the last content of the file that was not damaged
    std::map<int, std::unique_ptr<AdWorthEvent>> events_;  ///< by index
    std::map<std::string, std::string> adjustTokens_;      ///< by event name
    std::vector<FacebookConversion> facebookQueue_;        ///< oldest first
    std::optional<int> lastDay_;                           ///< the UTC day of the last tick with a network
    Questions questions_;
};

}  // namespace ad::event
