/*
 * Runs actions on nodes, stepping them in the order they were added. All entries share one vector,
 * and each node's entries are also chained by index, from the newest, held in actionSlot_, back to
 * the oldest. Removal unlinks and empties an entry but leaves its place, so indices stay valid
 * while a step adds or removes actions. The gaps are closed at the end of update(), or in
 * addAction() between frames.
 */
#include "engine/actions/ActionManager.h"

#include <algorithm>

#include "engine/actions/Action.h"
#include "engine/base/Log.h"
#include "engine/base/Prefetch.h"
#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

namespace engine {
namespace {

// How many entries ahead update() prefetches, and how many bytes of each action.
constexpr size_t updateAhead = 20;
constexpr size_t steppedBytes = 128;

}  // namespace

struct ActionManager::Entry {
    // Null once the entry is removed.
    RefPtr<Action> action;
    // Not retained. Removing an entry writes to the node, so its actions have to be removed before
    // it is destroyed.
    Node* target;
    // The indices of the adjacent entries in the same node's list, or -1.
    int32_t older;
    int32_t newer;
    bool paused;
};

ActionManager::ActionManager() = default;

ActionManager::~ActionManager() {
    // Uses an index and reads the size each time, because stopping an action may add entries and
    // reallocate the vector.
    for (size_t i = 0; i < entries_.size(); i++) {
        if (entries_[i].action)
            removeEntry(static_cast<int32_t>(i));
    }
}

void ActionManager::addAction(Action* action, Node* target, bool paused) {
    if (!action || !target) {
        log("ActionManager: an action and a node are needed to run one");
        return;
    }
    // Keeps the action alive while removeAction() drops the manager's reference, which may be the
    // last one.
    const RefPtr<Action> holder(action);
    removeAction(action);
    const bool withinFrame = firstOfNextFrame_ != noFrame;
    // Compacting moves entries, which would upset the indices used during a frame. Waiting until
    // more than half are empty keeps the cost low: of 10 entries, 6 must be empty, not 5.
    if (!withinFrame && removedCount_ > entries_.size() / 2)
        compact();

    // Read only now, because both the removal and compact() may change the slot.
    const int32_t older = target->actionSlot_;
    const auto index = static_cast<int32_t>(entries_.size());
    if (older >= 0) {
        entries_[older].newer = index;
        paused = entries_[older].paused;
    }
    entries_.push_back({holder, target, older, -1, paused});
    target->actionSlot_ = index;
    // The entry is linked before this call, so code run by the start already finds the action on
    // its node.
    action->startWithTarget(target);
}

void ActionManager::removeAction(Action* action) {
    if (action)
        removeAction(action, action->getTarget());
}

void ActionManager::removeAction(const Action* action, Node* target) {
    if (!action || !target)
        return;
    for (int32_t i = target->actionSlot_; i >= 0; i = entries_[i].older) {
        if (entries_[i].action == action) {
            removeEntry(i);
            return;
        }
    }
}

void ActionManager::removeAllActionsFromTarget(Node* target) {
    // Reads the slot anew each time, so actions that a stop() adds or removes are taken into
    // account.
    while (target && target->actionSlot_ >= 0)
        removeEntry(target->actionSlot_);
}

void ActionManager::removeActionByTag(int tag, Node* target) {
    removeAction(getActionByTag(tag, target), target);
}

void ActionManager::removeAllActionsByTag(int tag, Node* target) {
    while (const Action* action = getActionByTag(tag, target))
        removeAction(action, target);
}

Action* ActionManager::getActionByTag(int tag, const Node* target) const {
    Action* oldest = nullptr;
    // The walk goes from newest to oldest, so the last match is the oldest and the loop can't end
    // early.
    for (int32_t i = target ? target->actionSlot_ : -1; i >= 0; i = entries_[i].older) {
        if (entries_[i].action->getTag() == tag)
            oldest = entries_[i].action.get();
    }
    return oldest;
}

RefVector<Action> ActionManager::getActionsByTag(int tag, const Node* target) const {
    RefVector<Action> actions;
    for (int32_t i = target ? target->actionSlot_ : -1; i >= 0; i = entries_[i].older) {
        if (entries_[i].action->getTag() == tag)
            actions.insert(0, entries_[i].action.get());
    }
    return actions;
}

size_t ActionManager::getNumberOfRunningActions(const Node* target) const {
    size_t count = 0;
    for (int32_t i = target ? target->actionSlot_ : -1; i >= 0; i = entries_[i].older)
        count++;
    return count;
}

void ActionManager::pauseTarget(Node* target) {
    for (int32_t i = target ? target->actionSlot_ : -1; i >= 0; i = entries_[i].older)
        entries_[i].paused = true;
}

void ActionManager::resumeTarget(Node* target) {
    for (int32_t i = target ? target->actionSlot_ : -1; i >= 0; i = entries_[i].older)
        entries_[i].paused = false;
}

void ActionManager::beginFrame() {
    firstOfNextFrame_ = entries_.size();
}

void ActionManager::update(float dt) {
    // If beginFrame() saw 5 entries and input added 2, the limit stays 5 and the new ones wait.
    // Without beginFrame() the value is noFrame, so the limit becomes the current size, which also
    // marks the frame as running.
    firstOfNextFrame_ = std::min(firstOfNextFrame_, entries_.size());
    for (size_t i = 0; i < firstOfNextFrame_; i++) {
        // Don't prefetch for an empty entry, whose node may have been destroyed.
        if (i + updateAhead < firstOfNextFrame_ && entries_[i + updateAhead].action) {
            const Entry& later = entries_[i + updateAhead];
            prefetch(later.action.get(), steppedBytes);
            prefetch(later.target, sizeof(RefCounted));
            prefetch(&later.target->position_, sizeof(Vec2));
        }
        if (!entries_[i].action || entries_[i].paused)
            continue;
        // Both are held because the step may remove the action or release the node. The entry is
        // indexed again afterwards, since an added action may reallocate the vector.
        const RefPtr<Action> action = entries_[i].action;
        const RefPtr<Node> target = entries_[i].target;
        action->step(dt);
        // The step may have removed the entry and restarted the action in a new one.
        if (entries_[i].action && action->isDone())
            removeEntry(static_cast<int32_t>(i));
    }
    firstOfNextFrame_ = noFrame;
    if (removedCount_ > 0)
        compact();
}

void ActionManager::removeEntry(int32_t index) {
    Entry& entry = entries_[index];
    // Without a newer neighbour this is the node's newest entry, so the slot falls back to the
    // older one, or to -1 if there is none.
    if (entry.newer >= 0)
        entries_[entry.newer].older = entry.older;
    else
        entry.target->actionSlot_ = entry.older;
    if (entry.older >= 0)
        entries_[entry.older].newer = entry.newer;
    removedCount_++;
    // Do this last, because stopping or releasing the action may re-enter the manager.
    const RefPtr<Action> action = std::move(entry.action);
    // From here on `entry` may dangle, because stop() can add actions and reallocate the vector.
    action->stop();
}

void ActionManager::compact() {
    size_t kept = 0;
    for (size_t i = 0; i < entries_.size(); i++) {
        if (!entries_[i].action)
            continue;
        if (kept != i) {
            // Entries keep their order. Moving index 2 to 1 makes both neighbours, or the node's
            // slot, point to 1. An older neighbour lies earlier in the vector, so it has already
            // been placed and entry.older is up to date.
            Entry& entry = entries_[kept] = std::move(entries_[i]);
            const auto place = static_cast<int32_t>(kept);
            if (entry.newer >= 0)
                entries_[entry.newer].older = place;
            else
                entry.target->actionSlot_ = place;
            if (entry.older >= 0)
                entries_[entry.older].newer = place;
        }
        kept++;
    }
    entries_.erase(entries_.begin() + static_cast<ptrdiff_t>(kept), entries_.end());
    removedCount_ = 0;
}

}  // namespace engine
