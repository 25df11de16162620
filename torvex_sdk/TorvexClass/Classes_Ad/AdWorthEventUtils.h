#pragma once

namespace ad::event {

/// Sends conversion events when their conditions hold. They are not implemented yet.
class AdWorthEventUtils {
public:
    static AdWorthEventUtils* getInstance() {
        static auto* const instance = new AdWorthEventUtils();
        return instance;
    }

    /// Sends the events that are due when the game starts.
    void sendTotalWorthForEventByGame() {}

private:
    AdWorthEventUtils() = default;
};

}  // namespace ad::event
