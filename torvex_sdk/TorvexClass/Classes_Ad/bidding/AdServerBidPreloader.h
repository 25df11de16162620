#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/config/KeptValue.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"

namespace engine {
struct HttpResponse;
}

namespace ad {

class AdServerBidder;
enum class RequestTiming;

/// Gets prices for all server bidders. It asks their networks for tokens, sends those to the bidding service
/// in one request, and hands the answer's prices to the bidders, which then take part in an auction. This
/// happens every 20 seconds, and after an interstitial. Nothing is sent unless "app.txt" names the service.
/// One that has failed six times is left alone, for longer each time. Main thread only.
class AdServerBidPreloader : public engine::Trackable {
public:
    /// Returns the only instance, which lives until the process ends.
    static AdServerBidPreloader* getInstance();

    /// Adds a bidder, which must live until the process ends.
    void addAdServerBidder(AdServerBidder* bidder);
    /// Starts the first request. All preloaders must exist by then.
    void startRequest();
    /// These tell that an ad of this type was shown, or that there was none to show.
    void notifyAdShow(AdShowType showType);
    void notifyAdShowFailed(AdShowType showType);

    /// Takes over what the service has replied after `elapsedSeconds`, and starts the auctions of the show
    /// types that have new prices. Any text may be passed.
    void readReply(const std::string& text, int64_t elapsedSeconds);

    /// Returns whether there was no request since an ad of this type was shown, or was to be shown.
    bool isFirstSendAfterShowAd(AdShowType showType) const;

    /// Starts a request for another reason than those above.
    void _setRequestScheduler(RequestTiming timing);
    /// Begins the 20 seconds until the next request anew.
    void _resetRequestScheduler();
    /// Ends the regular requests until one is started in another way, or a pending one was answered.
    void _stopRequestScheduler();
    /// Counts the requests since the last show of this type from 0 again.
    void _onAdShowResetRequestIdx(AdShowType showType);

    /// Returns the show type that the service knows by this number in the bids of AdMob.
    static AdShowType _getAdShowTypeFromGoogleBidType(int bidType);

private:
    AdServerBidPreloader() = default;

    void _schedulerCallback(float);
    void _generateBidToken(RequestTiming timing);
    bool _isAllGetTokenFinished() const;
    void onTokenRequestEnded();
    void onTokenTimeout(float);

    void _request();
    std::string _packagingOrvServerRequestParams();
    void _addRequestIdx();
    void _postRequest(const std::string& body);
    void _onRequestCompleted(const engine::HttpResponse& response, const std::string& body, int64_t sendTime);
    void _retrySendRequest(const std::string& body);

    std::map<std::string, AdServerBidder*> bidders_;  ///< by the key of their unit

    KeptInt requestIdx_{"OrvGoogleBidRequestIdx"};  ///< counts the requests of this install
    int sessionRequestIdx_ = 0;                     ///< counts those since the app was started
    std::map<AdShowType, int> requestsSinceShow_;   ///< counts those since the last show of each type
    bool requesting_ = false;                       ///< the service has not answered yet

    static constexpr float firstRetryDelay = 2;
    /// Seconds until a failed request is sent again. It doubles until the service answers, and a request that
    /// would have to wait too long is given up.
    float retryDelay_ = firstRetryDelay;
    RetryPause retryPause_;  ///< before the next request
};

}  // namespace ad
