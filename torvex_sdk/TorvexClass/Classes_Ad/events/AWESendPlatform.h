#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class SettingsNode;

namespace ad::event {

struct EventKeys;

/// Which worth a platform is told.
enum class AWEWorthSendType {
    noSend,
    interval,    ///< what the event then takes away from the unsent worth
    normal,      ///< the unsent worth
    x100,        ///< the unsent worth in cents
    sumPortion,  ///< the sum of the player's daily worth
    multiple,    ///< the configured value times the unsent worth
    fixed,       ///< the configured value
};

enum class AWEWorthUpdateType { minusInterval, zero, none, notSet };
enum class AWETimeUpdateType { addInterval, totalPlayTime, none, notSet };

/// How the unsent worth becomes less with each send.
struct AWEWorthUpdate {
    int key;  ///< of the unsent worth that the platforms are told, or negative
    AWEWorthUpdateType mode;
    float value;  ///< in dollars
};

/// How the time from which conditions count moves on with each send.
struct AWETimeUpdate {
    int key;  ///< or negative
    AWETimeUpdateType mode;
    int64_t seconds;
};

/// What one platform is told. Each uses only some of the fields.
struct AWEPlatformReport {
    /// The platform's own function. `update` is null if the event has none.
    void (*send)(const AWEPlatformReport& report, const AWEWorthUpdate* update) = nullptr;
    int index = -1;
    std::string name{};  ///< may have placeholders
    AWEWorthSendType sendType = AWEWorthSendType::noSend;
    double value = 0;
};

/// Where a conversion event is sent, what worth it reports there, and how that worth is then taken away from
/// the player's. It is the "sendPlatform" of an event in the configuration. Main thread only.
class AWESendPlatform {
public:
    /// Adds the keys that the event changes to `keys`. Misspelt words are logged, and then count as missing.
    AWESendPlatform(const SettingsNode& config, EventKeys* keys);

    /// Returns whether the event may be sent at all. If the configuration lacks the key or the amount of
    /// worth or time that each send takes away, the same worth would be reported again and again.
    bool isUsable() const { return isUsable_; }
    /// Sends the event to all its platforms, and then changes its worth and time. A worth that the
    /// configuration does not describe properly is reported as 0.
    void sendMsgToPlatform() const;

private:
    std::vector<AWEPlatformReport> reports_;  ///< in the order in which they are sent
    std::optional<AWEWorthUpdate> worthUpdate_;
    std::optional<AWETimeUpdate> timeUpdate_;
    bool isUsable_;
};

/// Adds dollars to what was reported to Facebook as purchases, and tells the player's record that sum and the
/// kind of campaign that the player came from.
void sendFacebookPurchaseDebugEvent(float value);

}  // namespace ad::event
