#include "Classes/effects/visual/actions/BeatBoss.h"

#include <algorithm>
#include <utility>

#include "Classes/board/BoardGeometry.h"
#include "Classes/effects/visual/actions/Parabola.h"
#include "Classes/game/OrvUtil.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/math/Random.h"
#include "engine/scene/Node.h"

using engine::Vec2;

namespace {

constexpr float actionSeconds = 100;

/// The least time between two arrivals at one target.
constexpr double arrivalGap = 0.12;
/// A piece waits until a dash of at most this many seconds arrives in its turn.
constexpr float slowestDash = 0.3f;
/// The dash of a piece whose turn has already come.
constexpr float lateDash = 0.06f;

constexpr int flightZOrder = 101;
constexpr int bounceZOrder = 102;
constexpr uint8_t dashOpacity = 200;

float randomWhole(int lowest, int highest) {
    return static_cast<float>(engine::randomInRange(lowest, highest));
}

/// The turns are kept in frame time, which is what the flights advance by. No clock setting can affect it.
double now() {
    return engine::Director::getInstance()->getTotalTime();
}

}  // namespace

std::map<int64_t, double> BeatBoss::_tTimesLastBeat;

BeatBoss::BeatBoss() = default;
BeatBoss::~BeatBoss() = default;

BeatBoss* BeatBoss::create(const Vec2& from, const Vec2& to, int64_t targetId, HitCallback onHit) {
    auto* const action = new BeatBoss();
    action->targetId_ = targetId;
    return engine::poolIfInitialised(action, action->init(from, to, std::move(onHit)));
}

bool BeatBoss::init(const Vec2& from, const Vec2& to, HitCallback onHit) {
    from_ = from;
    to_ = to;
    onHit_ = std::move(onHit);
    return initWithDuration(actionSeconds);
}

void BeatBoss::clearTimeCache(int64_t targetId) {
    _tTimesLastBeat.erase(targetId);
}

void BeatBoss::startWithTarget(engine::Node* target) {
    ActionInterval::startWithTarget(target);
    state_ = State::Rising;
    launchSpeed_ = randomWhole(1300, 1550);
    gravity_ = randomWhole(5000, 5050);
    path_ = Parabola::create(from_, launchSpeed_, 90, gravity_);
}

void BeatBoss::update(float progress) {
    if (!target_)
        return;
    const float seconds = duration_ * progress;
    if (state_ == State::Bouncing) {
        bounce(seconds);
        return;
    }
    // One update may pass through all three of these states.
    if (state_ == State::Rising)
        rise(seconds);
    if (state_ == State::Waiting)
        wait(seconds);
    if (state_ == State::Dashing)
        dash(seconds);
}

void BeatBoss::rise(float seconds) {
    target_->setLocalZOrder(flightZOrder);
    const float riseSeconds = launchSpeed_ / gravity_;
    if (seconds < riseSeconds) {
        target_->setPosition(from_ + path_->getPositionOffset(seconds));
        return;
    }
    top_ = from_ + Vec2(0, launchSpeed_ * riseSeconds / 2);
    // The farther the monster, the more slowly the waiting piece sinks.
    gravity_ /= std::max(to_.distance(top_), 1.0f) / board::cellSize;
    state_ = State::Waiting;
    stateStart_ = riseSeconds;
}

void BeatBoss::wait(float seconds) {
    target_->setOpacity(dashOpacity);
    const auto last = _tTimesLastBeat.find(targetId_);
    if (last == _tTimesLastBeat.end()) {
        dashStart_ = top_;
        startDash(seconds, board::cellSize / static_cast<float>(OrvUtil::randomInt(400, 600)));
        return;
    }

    const float waited = seconds - stateStart_;
    dashStart_ = top_ - Vec2(0, gravity_ / 10 * waited * waited / 2);
    const auto untilTurn = static_cast<float>(last->second + arrivalGap - now());
    if (untilTurn <= slowestDash)
        startDash(seconds, untilTurn > 0 ? untilTurn : lateDash);
    else
        target_->setPosition(dashStart_);
}

void BeatBoss::startDash(float seconds, float dashSeconds) {
    state_ = State::Dashing;
    stateStart_ = seconds;
    dashSeconds_ = dashSeconds;
    degreesPerSecond_ = randomWhole(300, 400);
    path_ = nullptr;
    _tTimesLastBeat[targetId_] = now() + dashSeconds;
}

void BeatBoss::dash(float seconds) {
    const float dashed = seconds - stateStart_;
    target_->setRotation(degreesPerSecond_ * dashed);
    if (dashed <= dashSeconds_)
        target_->setPosition(dashStart_.lerp(to_, dashed / dashSeconds_));
    else
        hit(seconds);
}

void BeatBoss::hit(float seconds) {
    state_ = State::Bouncing;
    stateStart_ = seconds;
    const float speed = randomWhole(1200, 1800);
    const float gravity = randomWhole(5200, 6300);
    const float angle = randomWhole(70, 120);
    path_ = Parabola::create(to_, speed, angle, gravity);

    target_->setOpacity(255);
    target_->setLocalZOrder(bounceZOrder);
    target_->runAction(engine::EaseIn::create(engine::ScaleBy::create(1, 1.6f), 0.6f));
    // The callback comes last, because it may remove the node. What it has captured goes with it.
    if (const HitCallback onHit = std::exchange(onHit_, nullptr))
        onHit(dashStart_);
}

void BeatBoss::bounce(float seconds) {
    const float bounced = seconds - stateStart_;
    target_->setPosition(to_ + path_->getPositionOffset(bounced));
    target_->setRotation(degreesPerSecond_ * bounced);
}
