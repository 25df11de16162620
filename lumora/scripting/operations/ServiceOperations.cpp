#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/AdWaiters.h"

/// Operations on what the app around the game provides: sounds and ads.
namespace lumora {
namespace {

template <typename Waiter>
void showAd(orv::OrvBehaviacTree& tree, const std::string& placement, QuorvelErrorInfo& error) {
    tree.clearPolled();
    tree.startWaiting(engine::adopt(new Waiter(&tree, placement)), error);
}

}  // namespace

OperationFamily getServiceOperations() {
    OperationFamily family;
    family.steps = {
        {"playWiseSound", [](const QuorvelOrvManager& scene, const TemporaryText& bank,
                             const TemporaryText& event) { scene.playWiseSound(bank, event); }},
        {"showInterstitialAds", showAd<InterstitialAdWaiter>},
        {"showRewardVideoAds", showAd<RewardedAdWaiter>},
    };
    family.values = {
        {"rewardVideoIsLoad", &QuorvelOrvManager::rewardVideoIsLoad},
    };
    return family;
}

}  // namespace lumora
