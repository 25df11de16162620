#pragma once

#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"

/// A placement whose ads are shown full-screen, one after the other. Main thread only.
class TorvexInterstitialAd : public TorvexAd {
public:
    using TorvexAd::TorvexAd;

    /// Returns the files of the current ad. If they are not there, the next ad that has files becomes the
    /// current one. Returns nullopt if no ad has files.
    std::optional<AdResData> getValidAdResData();
    int getCurShowAdIndex() const { return adIndex_; }

    /// These report that the current ad was shown or clicked.
    void showAd() { TorvexAd::showAd(adIndex_); }
    void clickAd() { TorvexAd::clickAd(adIndex_); }
    /// Makes the next ad the current one.
    void closeAd() override;

private:
    void moveToNextAd();

    int adIndex_ = 0;
};
