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

void OpenAd::onLevelStart() {
    // An ad that has yet to open may do so in the level.
    if (phase_ != Phase::asked && phase_ != Phase::overdue)
        onEnded();
}

}  // namespace ad
