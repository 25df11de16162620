#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"

namespace ad {

/// The serial type: the bidders are asked for prices when the pools have finished.
class AdPreloaderTemp : public AdPreloader {
public:
    using AdPreloader::AdPreloader;

private:
    void _preloadAll() override;
    void _cbPoolPreloadFinished() override;
    void _prepareAuction() override;
};

}  // namespace ad
