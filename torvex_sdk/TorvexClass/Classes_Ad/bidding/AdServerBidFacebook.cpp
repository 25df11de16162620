/*
 * Gives all Facebook bidders one shared token, which stays for the rest of the run, and describes
 * each unit with its format and bound price. The points leave the token out, because the request
 * carries it once for all of them. A win keeps the markup and a price ratio before the base class
 * accepts the price.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidFacebook.h"

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

std::string& bidderToken() {
    static std::string& token = *new std::string();
    return token;
}

const char* formatOf(AdShowType showType) {
    switch (showType) {
        case AdShowType::banner:
            return "banner";
        case AdShowType::interstitial:
            return "interstitial";
        case AdShowType::video:
            return "rewarded_video";
        default:
            return "Unknown";
    }
}

}  // namespace

const std::string& AdServerBidFacebook::getBidderToken() {
    return bidderToken();
}

void AdServerBidFacebook::requestToken() {
    constexpr float delay = 0.1F;
    // Even a stored token is handed over later, not within this call. The preloader asks its
    // bidders in a loop, and an immediate answer from the first would start the request before the
    // others were asked.
    if (bidderToken().empty())
        AdServerBidder::requestToken();
    else
        engine::mainScheduler().schedule(&AdServerBidFacebook::useBidderToken, this, 0, 0, delay);
}

void AdServerBidFacebook::gotServerBidToken(const std::string& token) {
    if (bidderToken().empty())
        bidderToken() = token;
    AdServerBidder::gotServerBidToken(token);
}

Json AdServerBidFacebook::_packagingPoint(const Token& /*token*/, bool repeated) const {
    const AdAdapter& unit = *getAdAdapter();
    return {{"placement_id", unit.getAdKey()},
            {"ad_format", formatOf(unit.getAdShowType())},
            {"meta_bound_price", AdWorthUtils::getInstance()->getFacebookBoundPrice(
                                     unit.getAdType(), unit.getAdShowType(), unit.getAdKey())},
            {"repeated_request", repeated}};
}

void AdServerBidFacebook::_handleServerAuctionWin(float price, const Json& result) {
    keepMarkup(result);
    // A reply without a numeric ratio sets it back to 1, so that none stays from an earlier win.
    priceRatio_ = jsonAt(result, "price_ratio").is_number() ? priceOf(result, "price_ratio") : 1;
    AdServerBidder::_handleServerAuctionWin(price, result);
}

void AdServerBidFacebook::notifyWin(float /*price*/) {
    sendWinNotice({{"${AUCTION_PRICE}", textOf(getPrice())}, {"${PHASE}", "auction"}});
}

void AdServerBidFacebook::notifyLoss(float price) {
    sendLossNotice(
        {{"${AUCTION_LOSS}", lostToHigherBid}, {"${AUCTION_PRICE}", textOf(price)}, {"${PHASE}", "auction"}});
}

}  // namespace ad
