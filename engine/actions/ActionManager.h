#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/base/RefVector.h"

namespace engine {

class Action;
class Node;

/// Steps the running actions, once a frame. It retains actions but not their nodes, except during a step.
class ActionManager {
public:
    ActionManager();
    ~ActionManager();

    /// Starts the action; its first step comes with the next frame. One that runs already leaves its place
    /// and starts anew. A node's actions are paused all together: a further one takes over the state of those
    /// that the node has.
    void addAction(Action* action, Node* target, bool paused);

    /// Stopping what is finished or absent is harmless.
    void removeAction(Action* action);
    /// The same without a look into the action, which may be gone already.
    void removeAction(const Action* action, Node* target);
    void removeAllActionsFromTarget(Node* target);
    void removeActionByTag(int tag, Node* target);
    void removeAllActionsByTag(int tag, Node* target);

    /// The one that runs longest, or null.
    Action* getActionByTag(int tag, const Node* target) const;
    /// All of them, the one that runs longest first.
    RefVector<Action> getActionsByTag(int tag, const Node* target) const;
    size_t getNumberOfRunningActions(const Node* target) const;

    void pauseTarget(Node* target);
    void resumeTarget(Node* target);

    /// Called before a frame's input and posted closures are handled: what they add waits for the next frame.
    void beginFrame();
    /// Actions added meanwhile wait for the next call.
    void update(float dt);

private:
    struct Entry;
    static constexpr size_t noFrame = SIZE_MAX;

    void removeEntry(int32_t index);
    void compact();

    // In order of arrival. Removed entries stay, empty, until the next compact(), so that a step may remove
    // and add whatever it likes. The entries of one node are linked; the node knows its newest one.
    std::vector<Entry> entries_;
    size_t removedCount_ = 0;
    // While a frame is on, the entries from here on wait for the next one and no entry changes its place.
    size_t firstOfNextFrame_ = noFrame;
};

}  // namespace engine
