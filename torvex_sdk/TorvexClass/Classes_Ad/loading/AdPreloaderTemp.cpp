#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloaderTemp.h"

namespace ad {

void AdPreloaderTemp::_preloadAll() {
    _updatePreloadIdx();
    if (!preloadPools(!_isHasAdmobBid()))
        _requestPriceAll();
}

void AdPreloaderTemp::_cbPoolPreloadFinished(const std::string& poolName) {
    if (!_isAllPoolPreloadFinish())
        return;
    // Where AdMob bids, its pool only loads if the bid has failed. The other bidders were asked before.
    if (_isHasAdmobBid() && poolName == admob)
        _prepareAuction();
    else
        _requestPriceAll();
}

void AdPreloaderTemp::_prepareAuction() {
    if (isPoolPreloadFinished(admob))
        AdPreloader::_prepareAuction();
}

}  // namespace ad
