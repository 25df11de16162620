#pragma once

#include "engine/base/RefCounted.h"

namespace engine {

class Node;

/// Something that changes a node over time. It is run with Node::runAction() and held by the action manager
/// until it is done or stopped. An action gets its first step in the frame after it was run.
class Action : public RefCounted {
public:
    static constexpr int invalidTag = -1;

    /// A fresh action that does the same, owned by the release pool; null where a kind cannot be copied.
    virtual Action* clone() const { return nullptr; }
    /// A fresh action that undoes this one, or null where there is none.
    virtual Action* reverse() const { return nullptr; }

    /// Called once before the first step; start values are read here. The target is not retained.
    virtual void startWithTarget(Node* target);
    /// Called at the end and when the action is removed early. The target is null afterwards.
    virtual void stop();

    virtual bool isDone() const { return true; }
    /// Goes on by `dt` seconds. Called by the action manager.
    virtual void step(float dt) = 0;
    /// Applies the state at `progress`, 0 to 1. The last call of a run is exactly 1.
    virtual void update(float progress) = 0;

    Node* getTarget() const { return target_; }
    int getTag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }

protected:
    Node* target_ = nullptr;

private:
    int tag_ = invalidTag;
};

/// An action with a length in time.
class FiniteTimeAction : public Action {
public:
    /// Seconds.
    float getDuration() const { return duration_; }

    /// Called by a sequence or spawn in place of update() while none of this action's time has passed: does
    /// what takes no time. The first update() comes with the next frame.
    virtual void begin() {}

    FiniteTimeAction* clone() const override { return nullptr; }
    FiniteTimeAction* reverse() const override { return nullptr; }

protected:
    float duration_ = 0;
};

}  // namespace engine
