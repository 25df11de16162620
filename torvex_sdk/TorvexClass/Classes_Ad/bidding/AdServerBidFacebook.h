#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidder.h"

namespace ad {

/// The server bidder of a Facebook unit. All of these share one token, which the first of them gets.
class AdServerBidFacebook : public AdServerBidder {
public:
    using AdServerBidder::AdServerBidder;

    /// Returns the shared token, or "" while there is none.
    static const std::string& getBidderToken();

    void gotServerBidToken(const std::string& token) override;
    float getConvertedPrice() const override { return getPrice() * priceRatio_; }

private:
    void requestToken() override;
    void useBidderToken(float) { gotServerBidToken(getBidderToken()); }
    nlohmann::json _packagingPoint(const Token& token, bool repeated) const override;
    void _handleServerAuctionWin(float price, const nlohmann::json& result) override;
    void notifyWin(float price) override;
    void notifyLoss(float price) override;

    float priceRatio_ = 1;  ///< what a dollar of this network's price is worth in an auction
};

}  // namespace ad
