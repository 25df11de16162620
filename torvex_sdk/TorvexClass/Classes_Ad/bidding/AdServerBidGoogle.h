#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidder.h"

namespace ad {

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
