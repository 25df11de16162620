#include "torvex_sdk/TorvexClass/Classes_Ad/OpenAd.h"

namespace ad {

void OpenAd::onAsked() {
    phase_ = Phase::asked;
    mayCover_ = true;
}

void OpenAd::onOpened() {
    if (phase_ == Phase::none || phase_ == Phase::rewarded)
        return;
    phase_ = Phase::open;
    mayCover_ = true;
}

void OpenAd::onRewarded() {
    if (phase_ != Phase::none)
        phase_ = Phase::rewarded;
}

void OpenAd::onOverdue() {
    if (phase_ == Phase::asked)
        phase_ = Phase::overdue;
}

void OpenAd::onEnded() {
    *this = {};
}

void OpenAd::onUncovered() {
    // An ad that has yet to open may still do so.
    if (phase_ != Phase::asked && phase_ != Phase::overdue)
        onEnded();
}

void OpenAd::onReturn() {
    // The player may have left before the ad opens, which then leads to another return.
    if (phase_ != Phase::asked)
        mayCover_ = false;
}

}  // namespace ad
