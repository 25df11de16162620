#pragma once

#include <map>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/RequestInfo.h"
#include "torvex_sdk/TorvexClass/analytics/EventProperties.h"

namespace ad {

class AdAdapter;
class AdBiddable;

/// What happened to an ad unit or to the price of its bidder. Entries of the flow log begin with the number.
enum class AdFlowLogState {
    priceDropped = 0,  ///< it was too low, or nobody waits for it any more
    priceRequested = 1,
    priceReady = 2,
    priceFailed = 3,
    loading = 4,
    loaded = 5,
    loadFailed = 6,
    priceTimedOut = 7,
    priceLate = 8,  ///< an answer came after the time-out
    bidLoadTimedOut = 9,
    bidLoadLate = 10,
    paused = 11,  ///< only banners
    shown = 12,
    closed = 14,
    unavailable = 15,  ///< its pool has been reset
};

/// A short trace of what the ad mediation has done for one show type, which travels with the analytics events
/// about ads. It has four parts: the flow log (what happened to units and in auctions), the last load run of
/// each pool, and the load times of pools and of price requests. Nothing is stored. Main thread only.
class AdFlowLogHandle {
public:
    static constexpr int maxFlowTexts = 6;

    /// Returns the log of a show type. It lives until the process ends. The unknown type shares that of
    /// videos.
    static AdFlowLogHandle* share(AdShowType type);

    /// These switch the flow log and the records of load runs, for all show types. Both are off at first.
    static void setFlowLogMode(bool on);
    static void setAdRequestLogMode(bool on);

    // ---- The flow log. A full one takes no more entries.

    void addAdStateInfo(const std::string& adKey, AdType adType, AdFlowLogState state);
    /// Adds the entries of an auction that have a unit.
    void addAuctionResult(const std::vector<AdBiddable>& entries);
    /// Adds a unit that has lost the auction on the server. Null is ignored.
    void addServerBidLossAuctionResult(const AdAdapter* unit, float price);
    void clearInfo() { flowLog_.clear(); }

    /// Returns the flow log, oldest entries first, in up to maxFlowTexts texts that each fit into an event
    /// property; what does not fit into them is left out. Empties the log if `clear` is true.
    std::vector<std::string> getAdFlowInfo(bool clear);
    /// Sets the first `maxCount` of those texts as the properties "flow_0", "flow_1" and so on.
    void getAdFlowInfo(EventProperties& properties, int maxCount, bool clear);

    // ---- Load runs

    /// Keeps the record of a pool's latest load run.
    void addAdPoolRequestStrategy(const std::string& poolName, RequestInfo info);
    /// Returns all records as properties: "info_channel_1" and "info_feature_1" for the first pool, and so
    /// on.
    std::map<std::string, std::string> getAdRequestInfos() const;
    /// Returns an empty record for a pool that has none.
    RequestInfo getAdPlatformRequestInfo(const std::string& poolName) const;

    // ---- Load times

    void addPoolRequestTime(const std::string& poolName, const std::string& adKey, int seconds, bool success);
    void addRequestPriceRequestTime(const std::string& bidderName, const std::string& adKey, int seconds,
                                    bool success);
    /// Return the times by pool or bidder, and forget them. "type" tells which of the two they are.
    std::map<std::string, std::string> getPoolRequestTimeInfo();
    std::map<std::string, std::string> getRequestPriceRequestTimeInfo();

private:
    AdFlowLogHandle() = default;

    void addEntry(std::string entry);

    std::vector<std::string> flowLog_;
    std::map<std::string, RequestInfo> requests_;           ///< by pool
    std::map<std::string, std::string> poolTimes_;          ///< by pool
    std::map<std::string, std::string> priceRequestTimes_;  ///< by bidder
};

}  // namespace ad
