#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// Gathers the bids of several networks in one request to a server. It is not implemented yet.
class AdServerBidPreloader {
public:
    static AdServerBidPreloader* getInstance() {
        static auto* const instance = new AdServerBidPreloader();
        return instance;
    }

    /// Starts the first request. All preloaders must exist by then.
    void startRequest() {}
    /// These tell that an ad of this type was shown, or that there was none to show.
    void notifyAdShow(AdShowType /*type*/) {}
    void notifyAdShowFailed(AdShowType /*type*/) {}

private:
    AdServerBidPreloader() = default;
};

}  // namespace ad
