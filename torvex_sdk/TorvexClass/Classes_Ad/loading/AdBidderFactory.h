#pragma once

#include <map>
#include <memory>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"

namespace ad {

/// Makes all bidders, and owns them until the process ends. There is one bidder for each key. Main thread
/// only.
class AdBidderFactory {
public:
    static AdBidderFactory* getInstance();

    /// Returns null if no bidder has that key.
    AdBidder* getBidder(const std::string& key) const;
    /// Returns the bidder with that key. If there is none, makes one with its ad unit. `platform` is the name
    /// of the network in the ad configuration. Some networks take part in the bidding on the server.
    AdBidder* getOrCreateAdapter(AdShowType showType, const std::string& platform, const std::string& key);

    /// Returns the type of the network's ads, or AdType_Unknown if it does not bid for such ads.
    static AdType adTypeForPlatform(AdShowType showType, const std::string& platform);

private:
    AdBidderFactory() = default;

    std::map<std::string, std::unique_ptr<AdBidder>> bidders_;
};

}  // namespace ad
