#pragma once

#include <cstddef>
#include <memory>

namespace engine {

class Action;
class Node;

/// Steps the running actions, once a frame. It retains actions but not their nodes, except during a step.
class ActionManager {
public:
    ActionManager();
    ~ActionManager();

    void addAction(Action* action, Node* target, bool paused);

    /// Stopping what is finished or absent is harmless.
    void removeAction(Action* action);
    void removeAllActionsFromTarget(Node* target);
    void removeActionByTag(int tag, Node* target);
    void removeAllActionsByTag(int tag, Node* target);

    Action* getActionByTag(int tag, const Node* target) const;
    size_t getNumberOfRunningActions(const Node* target) const;

    void pauseTarget(Node* target);
    void resumeTarget(Node* target);

    /// Actions added meanwhile wait for the next call.
    void update(float dt);

private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
