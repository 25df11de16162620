#pragma once

#include <map>
#include <string>

namespace ad::event {

/// The figures that conversion events depend on. They are not collected yet.
class AdWorthEventDataUtils {
public:
    static AdWorthEventDataUtils* getInstance() {
        static auto* const instance = new AdWorthEventDataUtils();
        return instance;
    }

    /// Returns how often ads were shown, by show type and minute. Empty if none was shown.
    std::map<std::string, std::string> getAdShowInfoInMins() const { return {}; }
    /// Must be called when the player leaves the game and returns.
    void onPause() {}
    void onResume() {}
    /// Adds a purchase, in dollars, to the player's worth.
    void addUserOldTotalIAPPrice(float /*price*/) {}
    /// These count the interstitials that were to be shown, and those that were.
    void interShouldShow() {}
    void interShow() {}

private:
    AdWorthEventDataUtils() = default;
};

}  // namespace ad::event
