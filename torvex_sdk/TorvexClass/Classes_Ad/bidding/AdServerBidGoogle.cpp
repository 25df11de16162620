/*
 * Describes an AdMob unit for the bid request: its impression, its token as the signals, the time
 * when the token arrived and the reason why it was asked for. A win keeps the markup and the
 * addresses for the notices before the base class accepts the price. notifyWin() and notifyLoss()
 * later fill in the macros of those addresses.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidGoogle.h"

#include <algorithm>
#include <iterator>

#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/GBidRequestIdentifierGenerator.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

int bidTypeOf(AdShowType showType) {
    const auto* const found = std::find_if(std::begin(kShowType2GbType), std::end(kShowType2GbType),
                                           [&](const auto& entry) { return entry.first == showType; });
    // A show type that the table lacks is sent as the number of AdShowType::unknown.
    return found != std::end(kShowType2GbType) ? found->second : static_cast<int>(AdShowType::unknown);
}

}  // namespace

Json AdServerBidGoogle::_packagingPoint(const Token& token, bool repeated) const {
    const AdShowType showType = getAdAdapter()->getAdShowType();
    Json impression = {{"tagid", getAdAdapter()->getAdKey()}};
    if (showType == AdShowType::banner)
        impression["banner"] = {{"w", 320}, {"h", 50}};
    return {{"points_index", 0},
            {"isReuseInPool", true},
            {"id", GBidRequestIdentifierGenerator::generateIdentifier(showType)},
            {"ad_type", bidTypeOf(showType)},
            {"ext", {{"gdem_signals", token.text}}},
            {"imp", Json::array({std::move(impression)})},
            {"test", 0},
            {"timestamp_gen", token.time},
            {"timing", static_cast<int>(token.timing)},
            {"repeated_request", repeated}};
}

void AdServerBidGoogle::_handleServerAuctionWin(float price, const Json& result) {
    keepMarkup(result);
    // A win passes through priceRequested here and priceReady in the base class, the same states
    // in the same order as a loss in _handleServerAuctionLoss().
    getAdAdapter()->updateAdFlowState(AdFlowLogState::priceRequested);
    AdServerBidder::_handleServerAuctionWin(price, result);
}

void AdServerBidGoogle::notifyWin(float price) {
    sendWinNotice({{"${AUCTION_MIN_TO_WIN}", textOf(price)}});
}

void AdServerBidGoogle::notifyLoss(float price) {
    sendLossNotice({{"${AUCTION_LOSS}", lostToHigherBid}, {"${AUCTION_PRICE}", textOf(price)}});
}

}  // namespace ad
