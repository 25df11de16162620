#pragma once

#include "engine/actions/Action.h"

namespace engine {

/// An action whose progress grows linearly over its duration. Subclasses override startWithTarget()
/// and update().
class ActionInterval : public FiniteTimeAction {
public:
    /// Sets the duration. If it is 0 or less, the action finishes with a single update(1).
    bool initWithDuration(float seconds);

    void startWithTarget(Node* target) override;
    bool isDone() const override { return done_; }
    void step(float dt) override;

    ActionInterval* clone() const override { return nullptr; }
    ActionInterval* reverse() const override { return nullptr; }

protected:
    // A double, because float rounding errors over thousands of frames would add up to whole frames.
    double elapsed_ = 0;
    bool done_ = false;
};

/// An action that takes no time. It does all its work in a single update(1) each time it is run.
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
