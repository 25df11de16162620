/*
 * Loads one pass in sequence: the last pool to finish sets off the price requests, which go out
 * immediately if no pool is loading.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloaderTemp.h"

namespace ad {

void AdPreloaderTemp::_preloadAll() {
    _updatePreloadIdx();
    if (!preloadPools())
        _requestPriceAll();
}

void AdPreloaderTemp::_cbPoolPreloadFinished() {
    if (_isAllPoolPreloadFinish())
        _requestPriceAll();
}

void AdPreloaderTemp::_prepareAuction() {
    if (isPoolPreloadFinished(admob))
        AdPreloader::_prepareAuction();
}

}  // namespace ad
