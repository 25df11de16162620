/*
 * Takes a unit through server bidding: it asks for a token, turns it into a point for the request,
 * reads the price from the reply and later loads the ad with the markup that came with it.
 * Subclasses supply the form of the point and the macros of the notices. Each token request ends
 * in one callback, whether it succeeds or fails, and the preloader relies on that to know when all
 * bidders are done.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidder.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "engine/net/HttpClient.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

constexpr float preloadTimeout = 30;

}  // namespace

AdServerBidder::AdServerBidder(AdAdapter* unit) : AdBidder(unit, preloadTimeout) {}

// ---- The request

bool AdServerBidder::_isCanGetToken() const {
    const bool needsBid = AdBidder::isCanRequestPrice();
    return needsBid && !token_ && !isRequestingToken();
}

void AdServerBidder::generateBidToken(RequestTiming timing, std::function<void()> callback) {
    if (!_isCanGetToken())
        return;
    // Both are set before requestToken(), because gotServerBidToken() needs them and may be called
    // before that returns.
    timing_ = timing;
    tokenCallback_ = std::move(callback);
    requestToken();
}

void AdServerBidder::requestToken() {
    AdPlatformUtils::notifyAddRequestTiming(getAdAdapter()->getAdKey(), getAdAdapter()->getAdShowType());
}

void AdServerBidder::gotServerBidToken(const std::string& token) {
    // Drops a token that arrives after the timeout has already failed the request.
    if (!isRequestingToken())
        return;
    token_ = Token{token, TorvexTool::getInstance()->getCurTimeSec(), timing_};
    // The token must be stored and the callback cleared before it runs, because it checks whether
    // any bidder is still waiting and, if not, takes the tokens at once.
    std::exchange(tokenCallback_, nullptr)();
}

void AdServerBidder::getServerBidTokenFailed() {
    if (const auto callback = std::exchange(tokenCallback_, nullptr))
        callback();
}

Json AdServerBidder::takePoint(bool repeated) {
    const std::optional<Token> token = std::exchange(token_, std::nullopt);
    return token ? _packagingPoint(*token, repeated) : Json();
}

// ---- The reply

float AdServerBidder::priceOf(const Json& result, const char* name) {
    constexpr double highest = std::numeric_limits<float>::max();
    // Clamping keeps the conversion within the range of a float: 1e300 becomes the highest float,
    // where a plain cast would be undefined.
    return static_cast<float>(std::clamp(jsonDouble(result, name), -highest, highest));
}

bool AdServerBidder::onGotResponseResult(const Json& result) {
    const float price = priceOf(result, "bid_price");
    const bool hasStatus = !jsonAt(result, "status").is_null();
    // A result without a status counts as a win. An unknown status changes nothing and returns
    // false.
    const std::string status = hasStatus ? jsonString(result, "status") : "win";
    if (status == "lose")
        _handleServerAuctionLoss(price);
    else if (status == "no_fill")
        getAdAdapter()->updateAdFlowState(AdFlowLogState::priceRequested);
    else if (status == "win")
        _handleServerAuctionWin(price, result);
    return status == "win";
}

void AdServerBidder::_handleServerAuctionLoss(float price) {
    // The price goes to the statistics and the log, but acceptPrice() is not called for it.
    setStatisticPrice(price);
    getAdAdapter()->updateAdFlowState(AdFlowLogState::priceRequested);
    getAdAdapter()->updateAdFlowState(AdFlowLogState::priceReady);
    AdFlowLogHandle::share(getAdAdapter()->getAdShowType())
        ->addServerBidLossAuctionResult(getAdAdapter(), price);
}

void AdServerBidder::_handleServerAuctionWin(float price, const Json& /*result*/) {
    acceptPrice(price);
    getAdAdapter()->updateAdFlowState(AdFlowLogState::priceReady);
}

void AdServerBidder::keepMarkup(const Json& result) {
    // All three are replaced together, so the notices belong to the same bid as the markup.
    markup_ = jsonString(result, "bid_adm");
    winUrl_ = jsonString(result, "bid_nurl");
    lossUrl_ = jsonString(result, "bid_lurl");
}

// ---- The auction

void AdServerBidder::auctionWin(float price) {
    AdBidder::auctionWin(price);
    orvAnalytics::OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent(
        "ABBiddingSuccess", EventProperties{{"ad_id", getAdAdapter()->getAdKey()},
                                            {"ad_type", static_cast<int>(getAdAdapter()->getAdType())},
                                            {"price", getStatisticPrice()}});
}

void AdServerBidder::preloadAd(AdPreloadListener* listener) {
    startPreload(listener);
    getAdAdapter()->preload(this, markup_);
}

std::string AdServerBidder::textOf(float price) {
    // Gives six decimals and no exponent, so 1.5 becomes "1.500000".
    return fmt::format("{:f}", price);
}

void AdServerBidder::_notifySendHttp(std::string url, const Macros& macros) {
    if (url.empty())
        return;
    for (const auto& [macro, value] : macros) {
        // Replaces the first occurrence of each macro and ignores those that the address lacks.
        if (const size_t start = url.find(macro); start != std::string::npos)
            url.replace(start, std::string_view(macro).size(), value);
    }
    engine::HttpRequest request;
    request.url = std::move(url);
    engine::HttpClient::getInstance()->send(std::move(request));
}

}  // namespace ad
