#pragma once

#include "engine/actions/Action.h"

namespace engine {

/// An action that runs evenly over its duration. Subclasses override startWithTarget() and update().
class ActionInterval : public FiniteTimeAction {
public:
    /// A duration of 0 or less gives one update(1).
    bool initWithDuration(float seconds);

    void startWithTarget(Node* target) override;
    bool isDone() const override { return done_; }
    void step(float dt) override;

    ActionInterval* clone() const override { return nullptr; }
    ActionInterval* reverse() const override { return nullptr; }

protected:
    // A double, or the rounding of thousands of frames would add up to whole ones.
    double elapsed_ = 0;
    bool done_ = false;
};

/// An action that takes no time: everything happens in one update(1), once a run.
class ActionInstant : public FiniteTimeAction {
public:
    void startWithTarget(Node* target) override;
    bool isDone() const override { return done_; }
    void step(float dt) override;

    ActionInstant* clone() const override { return nullptr; }
    ActionInstant* reverse() const override { return nullptr; }

private:
    bool done_ = false;
};

}  // namespace engine
