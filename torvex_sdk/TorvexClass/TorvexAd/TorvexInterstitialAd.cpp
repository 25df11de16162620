#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"

std::optional<AdResData> TorvexInterstitialAd::getValidAdResData() {
    for (int tries = 1;; ++tries) {
        if (std::optional<AdResData> files = getAdResData(adIndex_))
            return files;
        if (tries >= getAdMaxNum())
            return std::nullopt;
        moveToNextAd();
    }
}

void TorvexInterstitialAd::closeAd() {
    moveToNextAd();
}

void TorvexInterstitialAd::moveToNextAd() {
    ++adIndex_;
    // A new list may be shorter than the one that the index belonged to.
    if (adIndex_ >= getAdMaxNum())
        adIndex_ = 0;
}
