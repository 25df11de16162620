#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidder.h"

namespace ad {

/// The server bidder of an Amazon unit.
class AdServerBidAmazon : public AdServerBidder {
public:
    using AdServerBidder::AdServerBidder;

private:
    nlohmann::json _packagingPoint(const Token& token, bool repeated) const override;
};

}  // namespace ad
