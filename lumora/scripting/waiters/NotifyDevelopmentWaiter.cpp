/*
 * Forwards a tree's request to the game's delegate, along with the waiter itself, through which
 * the game can end the waiting later.
 */
#include "lumora/scripting/waiters/NotifyDevelopmentWaiter.h"

#include "lumora/scripting/NotifyDevelopmentDelegate.h"
#include "lumora/scripting/QuorvelOrvManager.h"

namespace lumora {

void NotifyDevelopmentWaiter::run(QuorvelErrorInfo& error) {
    QuorvelOrvManager* const manager = getFatherTree()->getQuorvelOrvManager();
    if (NotifyDevelopmentDelegate* const delegate = manager->getNotifyDevelopmentDelegate()) {
        delegate->onNotifyDevelopment(manager, this, function_, parameter_, wait_, node_.get());
    } else {
        // Scripts may tell a game what it does not care about.
        if (wait_)
            error = {QuorvelErrorInfo::target, "没有找到处理请求[" + function_ + "]的代理"};
        // The waiting fails in both cases, but the error is set only if the tree waits.
        onFailureEnd();
    }
}

}  // namespace lumora
