#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/AdWaiters.h"

/// Operations on what the app around the game provides: sounds and ads.
namespace lumora {
namespace {

/// The names of the bank and the event are temporary texts.
void playSound(ScriptCall& call, const std::string& bankName, const std::string& eventName) {
    const std::string bank = call.getText(bankName);
    const std::string event = call.getText(eventName);
    call.getOwnScene().playWiseSound(bank, event);
}

template <typename Waiter>
void showAd(ScriptCall& call, const std::string& placement) {
    call.tree.clearPolled();
    call.tree.startWaiting(engine::adopt(new Waiter(&call.tree, placement)), call.error);
}

}  // namespace

OperationFamily getServiceOperations() {
    OperationFamily family;
    family.steps = {
        {"playWiseSound", playSound},
        {"showInterstitialAds", showAd<InterstitialAdWaiter>},
        {"showRewardVideoAds", showAd<RewardedAdWaiter>},
    };
    family.values = {
        {"rewardVideoIsLoad",
         [](ScriptCall& call, const std::string& placement) {
             return call.getOwnScene().rewardVideoIsLoad(placement);
         }},
    };
    return family;
}

}  // namespace lumora
