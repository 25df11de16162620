#pragma once

#include <string>

#include "engine/scene/Node.h"
#include "lumora/scripting/waiters/WaitableStateBase.h"

namespace lumora {

/// Hands a tree's request to the game's NotifyDevelopmentDelegate. The game calls notifyDevelopmentEnd() when
/// it has carried out the request. Fails at once if the game has no delegate.
class NotifyDevelopmentWaiter : public WaitableStateBase {
public:
    /// `wait` says whether the tree waits for the answer. `node` may be null and is not retained.
    NotifyDevelopmentWaiter(orv::OrvBehaviacTree* father, const std::string& function,
                            const std::string& parameter, bool wait, engine::Node* node)
        : WaitableStateBase(father), function_(function), parameter_(parameter), wait_(wait), node_(node) {}

    void run(QuorvelErrorInfo& error) override;
    /// Ends the waiting. Does nothing if the tree waits for something else by now, or has ended.
    void notifyDevelopmentEnd() { onSuccessEnd(); }

private:
    std::string function_;
    std::string parameter_;
    bool wait_;
    engine::WeakPtr<engine::Node> node_;
};

}  // namespace lumora
