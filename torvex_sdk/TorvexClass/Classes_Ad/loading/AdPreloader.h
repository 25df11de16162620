#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdAuction.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPool.h"

namespace ad {

/// How the steps of a load pass follow each other. The ad configuration chooses one for all show types.
enum class AdPreloaderType {
    serial,                     ///< the bidders are asked for prices when the pools have finished
    parallel,                   ///< pools and bidders work at the same time
    parallelAndAuctionByAdmob,  ///< the same, but the auction waits only for what AdMob serves
};

/// Keeps ads of one show type loaded, in passes: the ad pools load, the bidders tell their prices, and an
/// auction decides which of the bidders loads its ad. This class is the parallel type. The others derive from
/// it, and differ in a few steps. Main thread only.
class AdPreloader : public engine::Trackable {
public:
    /// Makes the preloader of a show type with its auction, which live until the process ends. Must be called
    /// only once for each show type.
    static AdPreloader* create(AdPreloaderType type, AdShowType showType, const AdPools& pools,
                               const AdBidders& bidders);
    /// Returns null if the show type has no preloader.
    static AdPreloader* shared(AdShowType showType);

    /// Starts the first pass, 5 seconds later.
    void firstPreloadAllPool();
    /// Starts a pass, unless the ad rules forbid it. Pools and bidders that are still busy go on with what
    /// they do. Without a network, the pass starts 3 minutes later.
    void preloadAllAd();
    AdAuction& getAuction() { return auction_; }

    /// Lets the load strategies of all pools read their downloaded models again.
    void reloadModel() const;

    /// Returns the highest price of a loaded ad or a bid, and its network.
    AdAuction::LoadedAd getNowMaxPriceAd() const { return auction_.getCurrentMaxLoadedAdPrice(); }
    /// Returns the highest price among the ads and bids of one network, or 0 if it has none.
    float getNowMaxPriceAdWithPlatform(const std::string& platform) const {
        return auction_.getCurrentMaxReadyPriceWithPlatform(platform);
    }
    /// Returns whether the pool with that name is not loading at the moment. There need not be such a pool.
    bool isPoolPreloadFinished(const std::string& name) const;
    /// Returns the numbers of the latest pass and of this session, for reports: "10_3_2" is the tenth pass on
    /// this device and the third since the app was started.
    std::string getOtherIdx() const;

    /// These report what the flow log has collected.
    void sendBeforeLevelEndAdRequest() const { sendFlowLog("BeforeLevelEndAdRequest"); }
    void sendOnPauseEvent() const { sendFlowLog("OnPause"); }

protected:
    AdPreloader(AdShowType showType, const AdPools& pools, const AdBidders& bidders);

    // ---- The steps in which the types differ

    /// Starts a pass.
    virtual void _preloadAll();
    virtual void _cbPoolPreloadFinished();
    /// The bidder has a price, or none came in time.
    virtual void _cbBidderRequestFinished();
    /// Starts the auction, unless something is missing that it has to wait for.
    virtual void _prepareAuction();

    // ---- What the steps consist of

    /// Counts the pass.
    void _updatePreloadIdx();
    /// Starts the pools. Returns whether any of them is loading.
    bool preloadPools();
    /// Asks the bidders for their prices. If none of them is free and allowed to load, the auction starts at
    /// once.
    void _requestPriceAll();
    void sendPriceRequestTimes() const;

    static constexpr const char* admob = "admob";  ///< the name of a pool and of a network that bids
    bool hasBidders() const { return !bidders_.empty(); }
    /// Returns whether AdMob serves anything that the auction could wait for.
    bool hasAdmob() const { return bidders_.count(admob) > 0 || pools_.count(admob) > 0; }
    bool _isAllPoolPreloadFinish() const;
    bool isAnyPriceRequested() const;

private:
    void schedulePass(float delay, void (AdPreloader::*pass)());
    void _preloadPool(const std::string& name);
    void onPoolFinished();

    void _sendRequestStart() const;
    void _sendRequestEnd() const;
    void _sendRequestTime(std::map<std::string, std::string> times, int64_t start) const;
    void _sendCurrentPoolInfo() const;
    void sendFlowLog(const std::string& event) const;

    const AdShowType showType_;
    const AdPools pools_;
    const AdBidders bidders_;
    AdAuction auction_;

    int preloadIdx_;             ///< counts the passes on this device
    int passCount_ = 0;          ///< counts those since the app was started
    int64_t poolPassStart_ = 0;  ///< seconds since 1970, like the next one
    int64_t priceRequestStart_ = 0;
};

}  // namespace ad
