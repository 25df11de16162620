#pragma once

#include <utility>

namespace lumora {

/// engine::create() for an action whose initialiser has a name of its own: a new action, owned by the release
/// pool, or null when `init` answers false.
template <typename Action, typename... Parameters, typename... Arguments>
Action* createAction(bool (Action::*init)(Parameters...), Arguments&&... arguments) {
    Action* const action = new Action();
    action->autorelease();
    return (action->*init)(std::forward<Arguments>(arguments)...) ? action : nullptr;
}

}  // namespace lumora
