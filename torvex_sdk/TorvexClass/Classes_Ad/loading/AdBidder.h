#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

namespace ad {

enum class AdBidderState {
    idle,
    requestingPrice,
    priceError,    ///< the network has no price; the bidder is idle otherwise
    preloadError,  ///< the network has no ad; the bidder is idle otherwise
    priceReady,    ///< the bidder takes part in the next auction
    auctionWin,    ///< the network was told that it has won
    preloading,
    adReady,
    hangUp,  ///< a price or an ad did not come in time, but is still taken if it comes late
};

/// An ad unit whose network bids for each ad. It asks for a price, takes part in an auction with it, loads
/// its ad once it has won, and starts anew when the ad has been shown. Every step has a time limit.
///
/// AdBidderFactory makes the bidders. They live until the process ends, and so must their listeners. Prices
/// are in dollars for a thousand shows. Main thread only.
class AdBidder : public engine::Trackable,
                 public AdPreloadListener,
                 public AdIntersitialShowListener,
                 public AdVideoShowListener,
                 public AdBannerShowListener {
public:
    /// `unit` must live until the process ends. A load may take `preloadTimeout` seconds.
    explicit AdBidder(AdAdapter* unit, float preloadTimeout = 40)
        : unit_(unit), preloadTimeout_(preloadTimeout) {}

    AdAdapter* getAdAdapter() const { return unit_; }
    /// A bidder whose ad can no longer be shown, because it is too old for instance, is idle.
    AdBidderState getState() const;

    // ---- Prices

    /// Returns the price that was accepted, or 0.
    float getPrice() const { return price_; }
    /// Returns what the price is worth in an auction.
    virtual float getConvertedPrice() const { return price_; }
    /// Returns the latest price, even if it was too low to be accepted, or 0 after the ad was shown.
    float getRawPrice() const { return rawPrice_; }
    /// Returns the latest price as the statistics count it.
    float getStatisticPrice() const { return statisticPrice_; }
    /// Returns the text from which the latest price was read, for networks that hide their prices, or "".
    const std::string& getEncryptedCpm() const { return encryptedCpm_; }

    /// Returns whether the bidder is free to ask for a new price.
    virtual bool isCanRequestPrice() const;
    /// Asks the network for a price. `callback` runs once, when there is an answer or after 40 seconds. Does
    /// nothing, and drops the callback, unless isCanRequestPrice() returns true.
    void requestPrice(std::function<void()> callback);

    // ---- The auction. It calls these only for a bidder whose price is ready.

    /// `price` is that of the second-best entry.
    virtual void auctionWin(float price) { auctionPrice_ = price; }
    /// Tells the network that it has won, and that price. preloadAd() must follow.
    void notifyWin();
    /// Tells the network which price it would have had to beat. The bidder is idle then.
    void auctionLoss(float price);
    /// Loads the ad. The listener's onAdBidderPreloadFinish() is called once, when the load has ended or has
    /// taken too long.
    virtual void preloadAd(AdPreloadListener* listener);

    /// Returns whether the bidder has an ad or is about to. It then needs no other price.
    bool hasWon() const;

    // ---- Showing

    /// Returns whether an ad is loaded that can be shown.
    bool isCanShow() const { return state_ == AdBidderState::adReady && unit_->isReady(); }
    /// Show the ad. The listener, which must not be null, hears what the unit reports.
    void showAd(AdIntersitialShowListener* listener);
    void showVideo(AdVideoShowListener* listener);
    void showBanner(AdBannerShowListener* listener);

    // ---- The network's answers, from the Java side

    void nativeCallbackOnPriceReady(float price);
    void nativeCallbackOnPriceError();
    void nativeCallbackOnGotEncryptCPM(const std::string& encryptedCpm);
    /// These tell the token for the bidding service. Only server bidders ask for it.
    virtual void gotServerBidToken(const std::string& /*token*/) {}
    virtual void getServerBidTokenFailed() {}

    // ---- Other operations

    /// Returns the state in capitals, such as "PRICE_READY".
    std::string getStateString() const;
    /// Returns how many seconds ago the latest price was asked for.
    int getRequestPriceTime() const;
    /// Sets the price that the statistics count. For Facebook it is rounded as AdAuction::getStatisticPrice()
    /// does.
    void setStatisticPrice(float price);
    /// Does the same as auctionLoss(), with the price of the last auctionWin(), or 0.
    void notifyLoss() { auctionLoss(auctionPrice_); }
    /// What AdUtilsBanner::setRefreshFacebook() has set. This has no effect on the bidder.
    void setRefreshable(bool refreshable) { refreshable_ = refreshable; }
    bool isRefreshable() const { return refreshable_; }

protected:
    /// Takes part in the next auction with this price.
    void acceptPrice(float price);
    /// Begins a load. The caller then lets the unit load, with this bidder as its listener.
    void startPreload(AdPreloadListener* listener);

    /// Tell the network how the auction went. Each price leads to one such call at most.
    virtual void notifyWin(float price);
    virtual void notifyLoss(float price);

private:
    /// Also starts the state's time limit, if it has one, and ends that of the previous state.
    void setState(AdBidderState state);
    void onTimeLimit(float);
    void endPriceRequest(AdFlowLogState result, AdBidderState state, bool success);
    void endPreload(AdBidderState state, bool success);
    void onLoadResult(bool success);
    void forgetAd();
    void onShown();

    void onLoadSuccess(AdAdapter* /*unit*/) override { onLoadResult(true); }
    void onLoadFail(AdAdapter* /*unit*/) override { onLoadResult(false); }
    void onExpired(AdAdapter* /*unit*/) override { forgetAd(); }

    void onIntersitialAdShown(AdAdapter* unit) override;
    void onIntersitialAdOverdue(AdAdapter* unit) override;
    void onIntersitialAdShowFailed(const std::string& message) override;
    void onIntersitialAdClosed(AdAdapter* unit) override;
    void onIntersitialAdClicked(AdAdapter* unit) override;
    void onVideoAdShown(AdAdapter* unit) override;
    void onVideoAdOverdue(AdAdapter* unit) override;
    void onVideoAdRewardGot(AdAdapter* unit) override;
    void onVideoAdClosed(AdAdapter* unit) override;
    void onVideoAdClicked(AdAdapter* unit) override;
    void onBannerAdShown(AdAdapter* unit) override;

    AdAdapter* const unit_;
    const float preloadTimeout_;
    AdBidderState state_ = AdBidderState::idle;

    float price_ = 0;
    float rawPrice_ = 0;
    float statisticPrice_ = 0;
    float auctionPrice_ = 0;  ///< what the network is told when it has won
    std::string encryptedCpm_;
    int64_t priceRequestStart_ = 0;  ///< seconds since 1970
    bool refreshable_ = true;

    /// These two are empty unless somebody waits for an answer.
    std::function<void()> priceCallback_;
    AdPreloadListener* preloadListener_ = nullptr;

    AdIntersitialShowListener* interstitialListener_ = nullptr;
    AdVideoShowListener* videoListener_ = nullptr;
    AdBannerShowListener* bannerListener_ = nullptr;
};

/// The bidders of a show type, by the name of their network.
using AdBidders = std::map<std::string, std::vector<AdBidder*>>;

}  // namespace ad
