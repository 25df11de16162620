/*
 * Combines actions into larger ones that run in turn, in parallel or at another speed. Sequence
 * and Spawn turn their own progress back into seconds, pass each inner action its share, and stop
 * inner actions as their time runs out. Both change run_ on every start and stop, because updating
 * an inner action may run code that stops or restarts the whole.
 */
#include "engine/actions/ActionCompound.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace engine {

namespace {

// An inner action counts as finished within this many seconds of its end, to absorb rounding errors. The
// value is far below any frame time.
constexpr double tolerance = 1e-4;

RefVector<FiniteTimeAction> listOf(std::initializer_list<FiniteTimeAction*> actions) {
    RefVector<FiniteTimeAction> list;
    list.reserve(actions.size());
    for (FiniteTimeAction* action : actions)
        list.pushBack(action);
    return list;
}

RefVector<FiniteTimeAction> withoutNull(const RefVector<FiniteTimeAction>& actions) {
    RefVector<FiniteTimeAction> list;
    list.reserve(actions.size());
    for (FiniteTimeAction* action : actions) {
        if (action)
            list.pushBack(action);
        else
            log("A null action is left out of its sequence or spawn");
    }
    return list;
}

}  // namespace

DelayTime* DelayTime::create(float seconds) {
    return engine::create<DelayTime>(seconds);
}

Sequence* Sequence::create(std::initializer_list<FiniteTimeAction*> actions) {
    return create(listOf(actions));
}

Sequence* Sequence::create(const RefVector<FiniteTimeAction>& actions) {
    return engine::create<Sequence>(actions);
}

bool Sequence::init(const RefVector<FiniteTimeAction>& actions) {
    // Nulls have to go first, because the other methods dereference every entry without a check.
    actions_ = withoutNull(actions);
    float duration = 0;
    for (const FiniteTimeAction* action : actions_)
        duration += action->getDuration();
    // Refusing an empty list lets startWithTarget() call front() without a check.
    return initWithDuration(duration) && !actions_.empty();
}

Sequence* Sequence::clone() const {
    RefVector<FiniteTimeAction> copies;
    for (const FiniteTimeAction* action : actions_) {
        FiniteTimeAction* copy = action->clone();
        // An action without its own clone() may return null. create() would drop that entry and
        // build a shorter sequence, so the whole copy fails instead.
        if (!copy)
            return nullptr;
        copies.pushBack(copy);
    }
    return create(copies);
}

void Sequence::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    run_++;
    current_ = 0;
    currentStart_ = 0;
    // The others start in update() when their turn comes, so that each reads its start value from
    // the node as the previous action left it.
    actions_.front()->startWithTarget(target);
}

void Sequence::stop() {
    // Changed before the inner stop, so that an update() still on the call stack notices and
    // returns.
    run_++;
    // Once all actions have finished, current_ equals the size and there is nothing left to stop.
    if (current_ < actions_.size())
        actions_.at(current_)->stop();
    ActionInterval::stop();
}

void Sequence::update(float progress) {
    const uint32_t run = run_;
    const double now = static_cast<double>(progress) * duration_;
    while (current_ < actions_.size()) {
        FiniteTimeAction* action = actions_.at(current_);
        const double elapsed = now - currentStart_;
        const double duration = action->getDuration();
        // With actions of 1 and 2 seconds, progress 0.5 gives now = 1.5. The first action gets
        // update(1) and is stopped, then the second starts with currentStart_ = 1 and gets 0.5 / 2
        // = 0.25. A progress of 1 finishes all that remain, whatever the rounding.
        if (progress < 1 && elapsed + tolerance < duration) {
            if (elapsed > tolerance)
                action->update(static_cast<float>(elapsed / duration));
            else
                action->begin();
            return;
        }
        action->update(1);
        // After a stop or restart, current_ and currentStart_ no longer belong to this call and
        // must not be advanced.
        if (run != run_)
            return;
        action->stop();
        currentStart_ += duration;
        if (++current_ < actions_.size())
            actions_.at(current_)->startWithTarget(target_);
    }
}

Spawn* Spawn::create(std::initializer_list<FiniteTimeAction*> actions) {
    return create(listOf(actions));
}

Spawn* Spawn::create(const RefVector<FiniteTimeAction>& actions) {
    return engine::create<Spawn>(actions);
}

bool Spawn::init(const RefVector<FiniteTimeAction>& actions) {
    float duration = 0;
    for (FiniteTimeAction* action : withoutNull(actions)) {
        members_.push_back({action, false});
        duration = std::max(duration, action->getDuration());
    }
    return initWithDuration(duration) && !members_.empty();
}

Spawn* Spawn::clone() const {
    RefVector<FiniteTimeAction> copies;
    for (const Member& member : members_) {
        FiniteTimeAction* copy = member.action->clone();
        if (!copy)
            return nullptr;
        copies.pushBack(copy);
    }
    return create(copies);
}

void Spawn::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    run_++;
    for (Member& member : members_) {
        // Set again on every start, because a shorter member clears its flag when it ends.
        member.running = true;
        member.action->startWithTarget(target);
    }
}

void Spawn::stop() {
    run_++;
    for (Member& member : members_) {
        if (member.running)
            member.action->stop();
        member.running = false;
    }
    ActionInterval::stop();
}

void Spawn::update(float progress) {
    const uint32_t run = run_;
    const double elapsed = static_cast<double>(progress) * duration_;
    for (Member& member : members_) {
        if (!member.running)
            continue;
        const double duration = member.action->getDuration();
        const bool longest = duration >= duration_;
        // In a spawn of 1 and 2 seconds, progress 0.5 gives elapsed = 1, so the shorter member
        // gets update(1) and ends while the longer gets 0.5. The longest members never end here;
        // they stay running until stop().
        const bool ends = !longest && elapsed + tolerance >= duration;
        // The longest actions get the progress unchanged, because an ease may overshoot 1 and come back.
        if (progress == 0 && !ends)
            member.action->begin();
        else
            member.action->update(longest ? progress : ends ? 1 : static_cast<float>(elapsed / duration));
        if (run != run_)
            return;
        if (ends) {
            // Cleared before the call, so that if stopping the member leads to Spawn::stop(), the
            // member is not stopped twice.
            member.running = false;
            member.action->stop();
        }
    }
}

Speed* Speed::create(ActionInterval* inner, float speed) {
    return engine::create<Speed>(inner, speed);
}

bool Speed::init(ActionInterval* inner, float speed) {
    inner_ = inner;
    speed_ = speed;
    // The other methods use inner_ unchecked and rely on this refusal.
    return inner != nullptr;
}

void Speed::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    inner_->startWithTarget(target);
}

void Speed::stop() {
    inner_->stop();
    Action::stop();
}

}  // namespace engine
