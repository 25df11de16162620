#pragma once

#include <nlohmann/json.hpp>

namespace ad::event {

struct EventKeys;

/// Where a conversion event is sent, what worth it reports there, and how that worth is then taken away from
/// the player's. It is the "sendPlatform" of an event in the configuration. Main thread only.
class AWESendPlatform {
public:
    /// Adds the keys that the event changes to `keys`.
    AWESendPlatform(const nlohmann::json& config, EventKeys* keys);

    /// Sends the event to all its platforms, and then changes its worth and time. A worth that the
    /// configuration does not describe properly is reported as 0.
    void sendMsgToPlatform() const;

private:
    const nlohmann::json config_;
};

/// Adds dollars to what was reported to Facebook as purchases, and tells the player's record that sum and the
/// kind of campaign that the player came from.
void sendFacebookPurchaseDebugEvent(float value);

}  // namespace ad::event
