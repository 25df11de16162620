#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/config/KeptValue.h"

namespace engine {
struct HttpResponse;
}

namespace ad {

class AdServerBidder;
enum class RequestTiming;

/// Gets prices for all server bidders. It asks their networks for tokens, sends those to the bidding service
/// in one request, and hands the answer's prices to the bidders, which then take part in an auction. This
/// happens every 20 seconds, and after an interstitial. Nothing is sent unless "app.txt" names the service.
/// Main thread only.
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

private:
    AdServerBidPreloader() = default;

    void _setRequestScheduler(RequestTiming timing);
    void _resetRequestScheduler();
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
    float retryDelay_ = 0;                          ///< seconds until a failed request is sent again
};

}  // namespace ad
