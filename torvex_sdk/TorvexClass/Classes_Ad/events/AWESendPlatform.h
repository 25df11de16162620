#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include <nlohmann/json_fwd.hpp>

namespace ad::event {

/// Where a conversion event is sent, which value it reports there, and how the figures behind that value move
/// on. It is the "sendPlatform" of an event in the configuration. Main thread only.
class AWESendPlatform {
public:
    /// Reads the configuration, and enters the keys that it updates into kConditionWorthKey and
    /// kConditionTimeKey. What is missing or misspelt there is not sent or not updated.
    explicit AWESendPlatform(const nlohmann::json& config);

    /// Sends the event once to each of its platforms, and then updates its worth and time.
    void sendMsgToPlatform() const;
};

}  // namespace ad::event
