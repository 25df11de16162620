#pragma once

#include <initializer_list>
#include <vector>

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"

namespace engine {

/// Does nothing for a given time.
class DelayTime : public ActionInterval {
public:
    /// Creates a delay. A negative duration is treated as 0.
    static DelayTime* create(float seconds);
    bool init(float seconds) { return initWithDuration(seconds); }
    DelayTime* clone() const override { return create(duration_); }
    void update(float) override {}
};

/// Runs actions one after another. Each receives update(1) before the next starts. Several may finish, in
/// order, within one frame.
class Sequence : public ActionInterval {
public:
    /// Creates a sequence, skipping null entries. Returns null if no action remains.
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
    // Incremented on every start and stop, so that update() can detect that a callback stopped or
    // restarted this action.
    uint32_t run_ = 0;
};

/// Runs actions in parallel and lasts as long as the longest of them.
class Spawn : public ActionInterval {
public:
    /// Creates a spawn, skipping null entries. Returns null if no action remains.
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
    // Detects a stop or restart during update(), like Sequence::run_.
    uint32_t run_ = 0;
};

/// Runs an action faster or slower. The speed may be changed while it runs.
class Speed : public Action {
public:
    /// Wraps and retains `inner`. Returns null if `inner` is null.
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
