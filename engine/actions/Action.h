#pragma once

#include "engine/base/RefCounted.h"

namespace engine {

class Node;

/// An operation that changes a node over time. Start it with Node::runAction(); the action manager retains it
/// until it finishes or is stopped. Its first step comes in the frame after it was started.
class Action : public RefCounted {
public:
    static constexpr int invalidTag = -1;

    /// Returns a new copy of this action, owned by the release pool, or null if this type cannot be copied.
    virtual Action* clone() const { return nullptr; }
    /// Returns a new action that undoes this one, or null if this type cannot be reversed.
    virtual Action* reverse() const { return nullptr; }

    /// Called once before the first step; subclasses read their start values here. The target is
    /// not retained.
    virtual void startWithTarget(Node* target);
    /// Called when the action finishes or is removed early. The target is null afterwards.
    virtual void stop();

    virtual bool isDone() const { return true; }
    /// Advances the action by `dt` seconds. Called by the action manager.
    virtual void step(float dt) = 0;
    /// Applies the state at `progress`, from 0 to 1. The last call of a completed run passes exactly 1.
    virtual void update(float progress) = 0;

    Node* getTarget() const { return target_; }
    int getTag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }

protected:
    Node* target_ = nullptr;

private:
    int tag_ = invalidTag;
};

/// An action with a fixed duration.
class FiniteTimeAction : public Action {
public:
    /// Returns the duration in seconds.
    float getDuration() const { return duration_; }

    /// Performs any part of the action that takes no time. A sequence or spawn calls this instead of
    /// update() when the action has started but none of its time has passed. The first update() follows in
    /// the next frame.
    virtual void begin() {}

    FiniteTimeAction* clone() const override { return nullptr; }
    FiniteTimeAction* reverse() const override { return nullptr; }

protected:
    float duration_ = 0;
};

}  // namespace engine
