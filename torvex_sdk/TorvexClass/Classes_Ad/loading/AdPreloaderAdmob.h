#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"

namespace ad {

/// Like the parallel type, but the auction waits only for the pool and the bidders of AdMob. Where there are
/// none, it waits for everything.
class AdPreloaderAdmob : public AdPreloader {
public:
    using AdPreloader::AdPreloader;

private:
    void _preloadAll() override;
    void _cbPoolPreloadFinished() override;
    void _cbBidderRequestFinished() override;
    void _prepareAuction() override;
};

}  // namespace ad
