#pragma once

#include <map>
#include <string>

namespace ad {

/// Adds up what the player's ads were worth, and how many were shown, since the install: in total and for
/// each ad unit. The worth is the sum of the ads' eCPMs, so it is in thousandths of a dollar. The figures are
/// stored with each ad. Main thread only.
class AdWorthDataUtils {
public:
    /// Returns the only instance. The first call creates it and reads the stored figures.
    static AdWorthDataUtils* getInstance();

    /// Adds an ad that was shown, and passes its worth on to the conversion events.
    void addUserTotalAdWorthForAdType(const std::string& adKey, float worth);

    float getUserTotalAdWorth() const { return totalWorth_; }
    int getUserTotalAdShow() const { return totalShows_; }

    /// Return 0 for a unit whose ads were never shown. Such a unit is stored with the next ad.
    float getUserTotalAdWorthForAdKey(const std::string& adKey) { return worths_[adKey]; }
    int getUserTotalAdShowForKey(const std::string& adKey) { return shows_[adKey]; }

private:
    AdWorthDataUtils();

    float totalWorth_;
    int totalShows_;
    std::map<std::string, float> worths_;  ///< by ad key
    std::map<std::string, int> shows_;     ///< by ad key
};

}  // namespace ad
