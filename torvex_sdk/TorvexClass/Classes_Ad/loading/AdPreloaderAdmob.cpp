#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloaderAdmob.h"

#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

namespace ad {

void AdPreloaderAdmob::_preloadAll() {
    if (!TorvexTool::getInstance()->isMemorySafe())
        return;
    _updatePreloadIdx();
    preloadPools();
    if (hasBidders())
        _requestPriceAll();
}

void AdPreloaderAdmob::_cbPoolPreloadFinished() {
    _prepareAuction();
}

void AdPreloaderAdmob::_cbBidderRequestFinished() {
    if (!isAnyPriceRequested())
        sendPriceRequestTimes();
    _prepareAuction();
}

void AdPreloaderAdmob::_prepareAuction() {
    // The bidders of AdMob get their prices from the bidding on the server, which starts auctions itself.
    const bool isReady =
        hasAdmob() ? isPoolPreloadFinished(admob) : _isAllPoolPreloadFinish() && !isAnyPriceRequested();
    if (isReady)
        getAuction().doAuction();
}

}  // namespace ad
