#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "lumora/scripting/waiters/WaitableStateBase.h"

namespace lumora {

/// Shows an interstitial and has a tree wait until it has closed.
class InterstitialAdWaiter : public WaitableStateBase {
public:
    InterstitialAdWaiter(orv::OrvBehaviacTree* father, const std::string& placement)
        : WaitableStateBase(father), placement_(placement) {}
    void run(QuorvelErrorInfo& error) override;

protected:
    void cancel() override;

private:
    std::string placement_;
};

/// Shows a rewarded video and has a tree wait for the reward. Fails if the video closes without one. Some ad
/// networks report the reward shortly after the close, so the failure comes two seconds later.
class RewardedAdWaiter : public WaitableStateBase {
public:
    RewardedAdWaiter(orv::OrvBehaviacTree* father, const std::string& placement)
        : WaitableStateBase(father), placement_(placement) {}
    void run(QuorvelErrorInfo& error) override;
    void onFatherWaits() override;

protected:
    void cancel() override;

private:
    void onReward();

    std::string placement_;
    /// On the engine's steady clock.
    std::optional<int64_t> closedAt_;
};

}  // namespace lumora
