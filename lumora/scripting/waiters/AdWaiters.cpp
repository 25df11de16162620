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
    const auto endWith = [this](bool isRewarded) {
        return [weak = WeakPtr<RewardedAdWaiter>(this), isRewarded] {
            if (const RefPtr<RewardedAdWaiter> self = weak.get())
                self->end(isRewarded);
        };
    };
    OrvAd::getInstance()->showVideo(placement_, endWith(true), endWith(false));
}

void RewardedAdWaiter::end(bool isRewarded) {
    if (getFatherTree())
        getFatherTree()->setVideoRewarded(isRewarded);
    onSuccessEnd();
}

void RewardedAdWaiter::cancel() {
    OrvAd::getInstance()->cancelShowCallback();
}

}  // namespace lumora
