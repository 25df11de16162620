#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

/// Keeps a row for each ad that was shown. It is not implemented yet.
class TorvexAdStatistics {
public:
    static TorvexAdStatistics* getInstance() {
        static auto* const instance = new TorvexAdStatistics();
        return instance;
    }

    /// Returns the number of days on which an ad was shown.
    int queryAdShowDays() const { return 0; }
    /// Return how many ads of a type were shown, in all or today.
    int queryAdShowCount(ad::AdShowType /*type*/) const { return 0; }
    int queryAdShowCountInDay(ad::AdShowType /*type*/) const { return 0; }
    /// Returns what the best of the first `count` ads of a type was worth.
    float getMaxPriceOfBeginAdShow(ad::AdShowType /*type*/, int /*count*/) const { return 0; }
    /// Returns what the first `count` ads of today that were worth anything were worth on average.
    float getAvgPriceOfTodayBeginAdSHow(ad::AdShowType /*type*/, int /*count*/) const { return 0; }

    /// Reports once that this player often clicks on ads.
    void sendAdVipUser() {}
    /// Reports that a placement has shown an ad.
    void sendAdPositionShow(const std::string& /*page*/) {}

private:
    TorvexAdStatistics() = default;
};
