#pragma once

#include <initializer_list>
#include <vector>

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"

namespace engine {

/// Lets time pass.
class DelayTime : public ActionInterval {
public:
    /// A negative delay counts as 0.
    static DelayTime* create(float seconds);
    bool init(float seconds) { return initWithDuration(seconds); }
    DelayTime* clone() const override { return create(duration_); }
    void update(float) override {}
};

/// Runs actions one after another. Each ends with exactly 1 before the next starts; one frame may finish
/// several, in order.
class Sequence : public ActionInterval {
public:
    /// Null entries are left out; without any action there is no sequence.
    static Sequence* create(std::initializer_list<FiniteTimeAction*> actions);
    static Sequence* create(const RefVector<FiniteTimeAction>& actions);
    bool init(const RefVector<FiniteTimeAction>& actions);
    Sequence* clone() const override;

    void startWithTarget(Node* target) override;
    void begin() override { update(0); }
    void stop() override;
    void update(float progress) override;

private:
    RefVector<FiniteTimeAction> actions_;
    size_t current_ = 0;
    // When the current action began, in seconds since the start.
    double currentStart_ = 0;
    // Changes with each start and stop, so that an update notices what its callbacks did to this action.
    uint32_t run_ = 0;
};

/// Runs actions side by side and lasts as long as the longest.
class Spawn : public ActionInterval {
public:
    /// Null entries are left out; without any action there is no spawn.
    static Spawn* create(std::initializer_list<FiniteTimeAction*> actions);
    static Spawn* create(const RefVector<FiniteTimeAction>& actions);
    bool init(const RefVector<FiniteTimeAction>& actions);
    Spawn* clone() const override;

    void startWithTarget(Node* target) override;
    void begin() override { update(0); }
    void stop() override;
    void update(float progress) override;

private:
    struct Member {
        RefPtr<FiniteTimeAction> action;
        bool running;
    };
    std::vector<Member> members_;
    // As in Sequence.
    uint32_t run_ = 0;
};

/// Runs an action faster or slower; the factor may change on the way.
class Speed : public Action {
public:
    /// Null without an action.
    static Speed* create(ActionInterval* inner, float speed);
    bool init(ActionInterval* inner, float speed);
    Speed* clone() const override { return create(inner_->clone(), speed_); }

    float getSpeed() const { return speed_; }
    void setSpeed(float speed) { speed_ = speed; }

    void startWithTarget(Node* target) override;
    void stop() override;
    bool isDone() const override { return inner_->isDone(); }
    void step(float dt) override { inner_->step(dt * speed_); }
    void update(float progress) override { inner_->update(progress); }

private:
    RefPtr<ActionInterval> inner_;
    float speed_ = 1;
};

}  // namespace engine
