#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"

class Parabola;

/// The flight of a cleared piece at a monster: the node jumps up, waits for its turn, dashes at the monster
/// and bounces off, spinning. Flights with the same target id arrive at least 0.12 seconds apart.
///
/// The action lasts 100 seconds, long after the node has fallen off the screen. It cannot be copied.
class BeatBoss : public engine::ActionInterval {
public:
    /// Is called once, on arrival, with the point at which the dash began.
    using HitCallback = std::function<void(const engine::Vec2&)>;

    /// Creates the action. Both points are in the space of the node's parent. `onHit` may be empty.
    static BeatBoss* create(const engine::Vec2& from, const engine::Vec2& to, int64_t targetId,
                            HitCallback onHit);
    bool init(const engine::Vec2& from, const engine::Vec2& to, HitCallback onHit);

    /// Forgets the flights at this target, so that the next one counts as the first.
    static void clearTimeCache(int64_t targetId);

    void startWithTarget(engine::Node* target) override;
    void update(float progress) override;

protected:
    BeatBoss();
    ~BeatBoss() override;

private:
    enum class State { Rising, Waiting, Dashing, Bouncing };

    // Each of these runs one state. `seconds` is the time since the start of the action.
    void rise(float seconds);
    void wait(float seconds);
    void dash(float seconds);
    void bounce(float seconds);

    void startDash(float seconds, float dashSeconds);
    void hit(float seconds);

    /// For each target id, when its latest flight arrives, in the director's total time.
    static std::map<int64_t, double> _tTimesLastBeat;

    engine::Vec2 from_;
    engine::Vec2 to_;
    int64_t targetId_ = 0;
    HitCallback onHit_;

    State state_ = State::Rising;
    /// When the current state began, in seconds since the start of the action.
    float stateStart_ = 0;
    /// The path of the rise, and later that of the bounce.
    engine::RefPtr<Parabola> path_;
    float launchSpeed_ = 0;
    float gravity_ = 0;
    /// The highest point of the rise.
    engine::Vec2 top_;
    engine::Vec2 dashStart_;
    float dashSeconds_ = 0;
    float degreesPerSecond_ = 0;
};
