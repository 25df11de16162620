#pragma once

#include <map>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"

/// Keeps a row for each ad that was shown, in the table "ad_show", and reports which placements show ads and
/// who often clicks on them. A show's worth is its price per thousand shows, in dollars. If a query fails, a
/// count is -1 and a worth is 0. Main thread only.
class TorvexAdStatistics {
public:
    /// Returns the instance, which is created on first use and never destroyed.
    static TorvexAdStatistics* getInstance();

    /// Records that the ad unit `adKey` shows an ad. Does nothing if the ad configuration has no such unit.
    void recordAdShow(const std::string& adKey, bool isBidding, float price);

    // ---- Counts

    /// Returns how many interstitials and videos were shown between two times in seconds since 1970, both
    /// included.
    int queryInterVideoShowCount(int from, int to) const;
    /// Return how many ads of a type were shown, in all or since midnight in UTC.
    int queryAdShowCount(ad::AdShowType type) const;
    int queryAdShowCountInDay(ad::AdShowType type) const;
    /// Returns the number of days, in the device's time zone, on which an ad was shown.
    int queryAdShowDays() const;

    /// All ads of the units that had the same place in the ad configuration, perhaps one after the other.
    struct PlaceSum {
        ad::AdShowType type;
        std::string platform;
        bool isBidder;
        int priority;
        int shows;
        float worth;
    };
    /// Returns the sums of all ads that were ever shown, or none if the query fails.
    std::vector<PlaceSum> queryPlaceSums() const;

    // ---- The worth of the ads of a type, or 0 if there are none

    /// Return the average and the highest of the last `count` shows.
    float getAvgPriceOfAdShow(ad::AdShowType type, int count) const;
    float getMaxPriceOfAdShow(ad::AdShowType type, int count) const;
    /// Return the average and the highest of the first `count` shows of the install.
    float getAvgPriceOfAdShowAfterRegister(ad::AdShowType type, int count) const;
    float getMaxPriceOfBeginAdShow(ad::AdShowType type, int count) const;
    /// Returns the average of the first `perDay` shows of each of the first `days` UTC days with any.
    float getAvgPriceOfAdShowAfterRegisterInDays(ad::AdShowType type, int days, int perDay) const;
    /// Returns the average of the first `count` shows since midnight in UTC that were worth anything.
    float getAvgPriceOfTodayBeginAdSHow(ad::AdShowType type, int count) const;

    // ---- Reports

    /// Reports to the server, once, that this player often clicks on ads. Must be called at every click.
    void sendAdVipUser();
    /// Switches sendAdPositionShow() on, which does nothing otherwise.
    void setOpenAdPositionShowAdStatistics() { reportsPositions_ = true; }
    /// Reports to the server that a placement has shown an ad.
    void sendAdPositionShow(const std::string& position);

private:
    TorvexAdStatistics();
    void reportFinishedDay(int today);

    bool reportsPositions_ = false;
    std::map<std::string, int> positionShows_;  ///< in this run
    RetryPause retryPause_;  ///< of the reports that are repeated until the server has taken them
};
