#pragma once

#include <string>

namespace engine {
class Node;
}

namespace lumora {

class NotifyDevelopmentWaiter;
class QuorvelOrvManager;

/// Carries out the requests that scripts address to the game's own code.
class NotifyDevelopmentDelegate {
public:
    /// Asks the game to show a scene's variables again.
    struct VariablesNotice {
        QuorvelOrvManager* manager;
        /// The scene whose variables are meant, or null if it does not exist.
        QuorvelOrvManager* subSceneManager;
        std::string displayName;
    };

    virtual ~NotifyDevelopmentDelegate() = default;

    /// A script asks for `function`. If `wait` is true, its tree waits until notifyDevelopmentEnd() is called
    /// on the waiter, now or later; a delegate that answers later retains the waiter. `node` may be null.
    virtual void onNotifyDevelopment(QuorvelOrvManager* manager, NotifyDevelopmentWaiter* waiter,
                                     const std::string& function, const std::string& parameter, bool wait,
                                     engine::Node* node) = 0;
    virtual void onUpdateSubQuorvelVariables(const VariablesNotice& /*notice*/) {}
};

}  // namespace lumora
