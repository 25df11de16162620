#pragma once

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidder.h"

namespace ad {

/// The numbers by which the bidding service knows the show types of AdMob's units.
inline constexpr std::pair<AdShowType, int> kShowType2GbType[] = {
    {AdShowType::interstitial, 1},
    {AdShowType::video, 3},
    {AdShowType::banner, 4},
};

/// The server bidder of an AdMob unit.
class AdServerBidGoogle : public AdServerBidder {
public:
    using AdServerBidder::AdServerBidder;

private:
    nlohmann::json _packagingPoint(const Token& token, bool repeated) const override;
    void _handleServerAuctionWin(float price, const nlohmann::json& result) override;
    void notifyWin(float price) override;
    void notifyLoss(float price) override;
};

}  // namespace ad
