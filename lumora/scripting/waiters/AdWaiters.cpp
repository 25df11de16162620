#include "lumora/scripting/waiters/AdWaiters.h"

#include "engine/base/RefPtr.h"
#include "engine/schedule/Clock.h"
#include "engine_ext/facades/OrvAd.h"

namespace lumora {

using engine::RefPtr;
using engine::WeakPtr;
using orvprotocol::OrvAd;

namespace {

/// How long a reward may come after the close of its video.
constexpr int64_t lateRewardMicroseconds = 2'000'000;

}  // namespace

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
                self->closedAt_ = engine::Clock::current().steadyMicroseconds();
        });
    // There was no video to show.
    if (closedAt_)
        onFailureEnd();
}

void RewardedAdWaiter::onFatherWaits() {
    if (closedAt_ && engine::Clock::current().steadyMicroseconds() - *closedAt_ >= lateRewardMicroseconds)
        onFailureEnd();
}

void RewardedAdWaiter::onReward() {
    if (getFatherTree())
        getFatherTree()->setVideoRewarded(true);
    onSuccessEnd();
}

void RewardedAdWaiter::cancel() {
    // By now another video may be open, which keeps its callbacks.
    if (!closedAt_)
        OrvAd::getInstance()->cancelShowCallback();
}

}  // namespace lumora
