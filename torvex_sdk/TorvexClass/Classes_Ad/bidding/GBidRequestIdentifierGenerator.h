#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// Makes the identifiers of AdMob's bids. The latest one of each show type is kept for the ad pool that is
/// bound to the bids: it loads its next ad under that identifier. Main thread only.
class GBidRequestIdentifierGenerator {
public:
    /// Returns a new identifier, and keeps it in place of the previous one. It is not kept for the unknown
    /// show type.
    static std::string generateIdentifier(AdShowType showType);
    /// Returns the kept identifier and forgets it. Returns "" if there is none.
    static std::string getPoolIDentifier(AdShowType showType);
};

}  // namespace ad
