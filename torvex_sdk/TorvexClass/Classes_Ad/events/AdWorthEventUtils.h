#pragma once

namespace ad::event {

/// When an event is sent.
enum class AWESendingTime { dayFirstLogin = 1, gameStart, interShow, interShouldShow, adShow };

/// Sends conversion events when their conditions hold. They are not implemented yet.
class AdWorthEventUtils {
public:
    static AdWorthEventUtils* getInstance() {
        static auto* const instance = new AdWorthEventUtils();
        return instance;
    }

    /// Sends the events that are due when the game starts.
    void sendTotalWorthForEventByGame() {}
    /// Sends the events that are due at that moment.
    void sendEventsInTimePoint(AWESendingTime /*time*/) {}

private:
    AdWorthEventUtils() = default;
};

}  // namespace ad::event
