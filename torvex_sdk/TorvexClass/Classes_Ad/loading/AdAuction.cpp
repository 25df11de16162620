/*
 * Keeps one list of bidders and pool units and lets them compete by price. doAuction() takes those
 * that are ready, sorts them and has decide() settle the result, which tells the bidders and
 * starts the winner's load. running_ stays set until that load ends and the bidder calls
 * onAdBidderPreloadFinish(); without a winner, doAuction() calls it itself. The price queries read
 * the same list. It holds plain pointers, so the units and bidders must outlive the auction.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdAuction.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"

namespace ad {
namespace {

// Must not be empty, since getStatisticPrice() dereferences the nearest step without a check.
constexpr float priceLadder[] = {0.03F,  0.05F,  0.09F,  0.11F,  0.14F,  0.19F,  0.24F,  0.32F,
                                 0.41F,  0.54F,  0.7F,   0.91F,  1.18F,  1.54F,  2,      2.6F,
                                 3.37F,  4.39F,  5.7F,   7.41F,  9.64F,  12.53F, 16.28F, 21.17F,
                                 27.52F, 35.78F, 42.93F, 51.52F, 61.82F, 74.19F, 89.02F};

}  // namespace

AdAuction::AdAuction(AdShowType showType, const AdPools& pools, const AdBidders& bidders)
    : showType_(showType) {
    // The map sorts by ad key and keeps the first entry for each. Bidders go in first, so a bidder
    // takes precedence over a pool unit with the same key.
    std::map<std::string, AdBiddable> entries;
    for (const auto& [platform, list] : bidders)
        for (AdBidder* const bidder : list)
            entries.emplace(bidder->getAdAdapter()->getAdKey(), bidder);
    for (const auto& [name, pool] : pools)
        for (AdAdapter* const unit : pool->getUnits())
            entries.emplace(unit->getAdKey(), unit);
    for (const auto& [key, entry] : entries)
        entries_.push_back(entry);
}

AdAuction* AdAuction::shared(AdShowType showType) {
    AdPreloader* const preloader = AdPreloader::shared(showType);
    return preloader ? &preloader->getAuction() : nullptr;
}

// ---- The auction

void AdAuction::doAuction() {
    if (running_)
        return;
    running_ = true;
    std::vector<AdBiddable> entries = getBeReadyBiddableVector();
    sortPrice(entries);
    // The winner's load may end within this call, and then onAdBidderPreloadFinish() has already
    // run. That is why the result is tested here and not running_.
    const bool isWinnerLoading = decide(entries);
    AdFlowLogHandle::share(showType_)->addAuctionResult(entries);
    if (!isWinnerLoading)
        onAdBidderPreloadFinish();
}

/// The best entry decides, even if it is a bidder whose price is too low: then nobody wins.
bool AdAuction::decide(const std::vector<AdBiddable>& entries) {
    if (entries.empty())
        return false;
    float lossPrice = 0;
    bool hasWinner = false;
    // A pool unit already has its ad. If one is on top, there is nothing to load, and the bidders
    // lose with a price of 0.
    if (AdBidder* const best = entries[0].getBidder()) {
        const float floor = entries[0].getBoundPrice();
        hasWinner = best->getPrice() >= floor;
        // With a floor of 3, a best price of 2.5 has no winner, and the bidders are told 3 as the
        // loss price. At 3.5 the best bidder wins, and the others are told 3.5.
        if (hasWinner) {
            lossPrice = best->getPrice();
            best->auctionWin(entries.size() > 1 ? entries[1].getRealPrice() : 0);
            // This must come before preloadAd(), as it acts only in the state priceReady, which
            // the preload ends.
            best->notifyWin();
            best->preloadAd(this);
        } else {
            lossPrice = floor;
        }
    }
    for (const AdBiddable& entry : entries) {
        // This leaves out a winner, whose price is no longer at stake.
        if (AdBidder* const bidder = entry.getBidder())
            bidder->auctionLoss(lossPrice);
    }
    return hasWinner;
}

void AdAuction::onAdBidderPreloadFinish() {
    // Cleared before the banner code is told, so that an auction started from there is not turned
    // away.
    running_ = false;
    onAdPoolPreloadFinish();
}

void AdAuction::onAdPoolPreloadFinish() const {
    if (showType_ == AdShowType::banner)
        AdUtils::shared()->getBannerAdUtils()->onBannerAdReadyToShow();
}

// ---- Loaded ads

AdAuction::LoadedAd AdAuction::getCurrentMaxLoadedAdPrice() const {
    LoadedAd best;
    // A bidder that has won is left out here, as its state is past priceReady. On equal prices the
    // first key stays, and if no price is above 0, the platform stays empty.
    for (const AdBiddable& entry : getBeReadyBiddableVector())
        if (entry.getLastPrice() > best.price)
            best = {entry.getLastPrice(), entry.getAdAdapter()->getPlatform()};
    return best;
}

float AdAuction::getCurrentMaxReadyPriceWithPlatform(const std::string& platform) const {
    float highest = 0;
    for (const AdBiddable& entry : entries_) {
        const AdBidder* const bidder = entry.getBidder();
        // isCanAuction() is false for a bidder that is loading or has loaded its ad, so hasWon()
        // brings those back in.
        const bool isReady = entry.isCanAuction() || (bidder && bidder->hasWon());
        if (isReady && entry.getAdAdapter()->getPlatform() == platform)
            highest = std::max(highest, entry.getLastPrice());
    }
    return highest;
}

std::vector<std::string> AdAuction::getCurrentLoadedAdInfo() const {
    std::vector<std::string> infos;
    for (const AdBiddable& entry : entries_) {
        const AdAdapter& unit = *entry.getAdAdapter();
        if (entry.isCanShow())
            infos.push_back(std::to_string(unit.getAdType()) + '_' +
                            std::to_string(AdWorthStatistic::getInstance()->getPriority(unit.getAdKey())));
    }
    return infos;
}

std::vector<AdBiddable> AdAuction::getBeReadyBiddableVector() const {
    std::vector<AdBiddable> entries;
    std::copy_if(entries_.begin(), entries_.end(), std::back_inserter(entries),
                 [](const AdBiddable& entry) { return entry.isCanAuction(); });
    return entries;
}

std::vector<AdBiddable> AdAuction::poolsToBiddables(const AdPools& pools, bool readyOnly) {
    std::vector<AdBiddable> entries;
    for (const auto& [name, pool] : pools)
        for (AdAdapter* const unit : pool->getUnits())
            if (!readyOnly || unit->isReady())
                entries.emplace_back(unit);
    return entries;
}

// ---- Prices

float AdAuction::getStatisticPrice(float price) {
    // A price of 1 gives 0.91, which is 0.09 away, and not 1.18, which is 0.18 away. On a tie the
    // lower step wins, and prices beyond the ends give the first or the last step.
    return *std::min_element(std::begin(priceLadder), std::end(priceLadder),
                             [price](float a, float b) { return std::abs(a - price) < std::abs(b - price); });
}

void AdAuction::sortPrice(std::vector<AdBiddable>& entries) {
    // Being stable, the sort leaves equal prices in key order, so ties in decide() do not fall at
    // random.
    std::stable_sort(entries.begin(), entries.end(), [](const AdBiddable& a, const AdBiddable& b) {
        return a.getAuctionPrice() > b.getAuctionPrice();
    });
}

}  // namespace ad
