#include "lumora/scripting/waiters/AdWaiters.h"

#include "engine/base/RefPtr.h"
#include "engine_ext/facades/OrvAd.h"

namespace lumora {

using engine::RefPtr;
using engine::WeakPtr;
using orvprotocol::OrvAd;

void InterstitialAdWaiter::run(QuorvelErrorInfo& /*error*/) {
    OrvAd::getInstance()->show(placement_, [weak = WeakPtr<InterstitialAdWaiter>(this)] {
        if (const RefPtr<InterstitialAdWaiter> self = weak.get())
            self->onSuccessEnd();
    });
}

void InterstitialAdWaiter::cancel() {
    OrvAd::getInstance()->cancelShowCallback();
}

void RewardedAdWaiter::run(QuorvelErrorInfo& /*error*/) {
    getFatherTree()->setVideoRewarded(false);
    const WeakPtr<RewardedAdWaiter> weak(this);
    OrvAd::getInstance()->showVideo(
        placement_,
        [weak] {
            if (const RefPtr<RewardedAdWaiter> self = weak.get())
                self->onReward();
        },
        [weak] {
            if (const RefPtr<RewardedAdWaiter> self = weak.get())
                self->onFailureEnd();
        });
}

void RewardedAdWaiter::onReward() {
    if (getFatherTree())
        getFatherTree()->setVideoRewarded(true);
    onSuccessEnd();
}

void RewardedAdWaiter::cancel() {
    OrvAd::getInstance()->cancelShowCallback();
}

}  // namespace lumora
