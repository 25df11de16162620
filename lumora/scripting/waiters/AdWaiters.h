#pragma once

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

/// Shows a rewarded video and has a tree wait until it has closed. The tree is told whether the video has
/// earned its reward, and the waiting succeeds either way.
class RewardedAdWaiter : public WaitableStateBase {
public:
    RewardedAdWaiter(orv::OrvBehaviacTree* father, const std::string& placement)
        : WaitableStateBase(father), placement_(placement) {}
    void run(QuorvelErrorInfo& error) override;

protected:
    void cancel() override;

private:
    void end(bool isRewarded);

    std::string placement_;
};

}  // namespace lumora
