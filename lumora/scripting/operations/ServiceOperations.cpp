#include "engine_ext/facades/OrvAd.h"
#include "engine_ext/facades/OrvAudio.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/AdWaiters.h"

/// Operations on what the app around the game provides: sounds and ads.
namespace lumora {
namespace {

using orvprotocol::OrvAd;
using orvprotocol::OrvAudio;

template <typename Waiter>
void showAd(orv::OrvBehaviacTree& tree, const std::string& placement, QuorvelErrorInfo& error) {
    tree.clearPolled();
    tree.startWaiting(engine::adopt(new Waiter(&tree, placement)), error);
}

}  // namespace

OperationFamily getServiceOperations() {
    OperationFamily family;
    family.steps = {
        {"playWiseSound",
         [](const TemporaryText& bank, const TemporaryText& event) {
             OrvAudio::getInstance()->playAudio(bank, event);
         }},
        {"showInterstitialAds", showAd<InterstitialAdWaiter>},
        {"showRewardVideoAds", showAd<RewardedAdWaiter>},
    };
    family.values = {
        {"rewardVideoIsLoad",
         [](const std::string& placement) { return OrvAd::getInstance()->hasVideo(placement); }},
    };
    return family;
}

}  // namespace lumora
