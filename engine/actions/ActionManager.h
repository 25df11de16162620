#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/base/RefVector.h"

namespace engine {

class Action;
class Node;

/// Steps the running actions once per frame. It retains the actions, but retains a target node only during
/// its action's step.
class ActionManager {
public:
    ActionManager();
    ~ActionManager();

    /// Starts `action` on `target`; its first step comes in the next frame. An action that is already running
    /// is stopped and restarted. A node's actions are paused and resumed together, so `paused` is ignored if
    /// the node already has actions.
    void addAction(Action* action, Node* target, bool paused);

    /// Stops and releases `action`. Does nothing if it is null or not running.
    void removeAction(Action* action);
    /// Stops `action` if it is running on `target`. The pointer is only compared, so the action may already
    /// be destroyed.
    void removeAction(const Action* action, Node* target);
    void removeAllActionsFromTarget(Node* target);
    void removeActionByTag(int tag, Node* target);
    void removeAllActionsByTag(int tag, Node* target);

    /// Returns the target's oldest running action with that tag, or null.
    Action* getActionByTag(int tag, const Node* target) const;
    /// Returns all of the target's running actions with that tag, oldest first.
    RefVector<Action> getActionsByTag(int tag, const Node* target) const;
    size_t getNumberOfRunningActions(const Node* target) const;

    void pauseTarget(Node* target);
    void resumeTarget(Node* target);

    /// Marks the start of a frame, before input and posted closures are handled. Actions that those add wait
    /// for the next frame.
    void beginFrame();
    /// Steps every action that is not paused. Actions added during the call wait for the next one.
    void update(float dt);

private:
    struct Entry;
    static constexpr size_t noFrame = SIZE_MAX;

    void removeEntry(int32_t index);
    void compact();

    // The entries in the order they were added. A removed entry stays as an empty one until the next
    // compact(), so a step may freely add and remove actions. Each node's entries form a linked list, and the
    // node stores the index of the newest.
    std::vector<Entry> entries_;
    size_t removedCount_ = 0;
    // During a frame, the index of the first entry that waits for the next frame; otherwise noFrame. Entries
    // are not moved during a frame.
    size_t firstOfNextFrame_ = noFrame;
};

}  // namespace engine
