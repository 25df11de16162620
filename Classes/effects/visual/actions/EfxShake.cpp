/*
 * Shakes a node by setting it, at fixed steps of elapsed time, to a random offset from the
 * position saved at the start. The offsets do not add up, because each is taken from that saved
 * position.
 */
#include "Classes/effects/visual/actions/EfxShake.h"

#include <cmath>
#include <utility>

#include "Classes/effects/visual/geometry/KelmCommonUtils.h"
#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

EfxShake* EfxShake::create(float duration, float strength) {
    return createWithStrength(duration, strength, strength, 1);
}

EfxShake* EfxShake::createWithStrength(float duration, float strengthX, float strengthY, int interval) {
    return engine::createWith<EfxShake>(&EfxShake::initWithDuration, duration, strengthX, strengthY,
                                        interval);
}

bool EfxShake::initWithDuration(float duration, float strengthX, float strengthY, int interval) {
    strength_ = {strengthX, strengthY};
    interval_ = interval;
    move_ = -1;
    progressScaling_ = true;
    return ActionInterval::initWithDuration(duration);
}

void EfxShake::startWithTarget(engine::Node* target) {
    ActionInterval::startWithTarget(target);
    home_ = target->getPosition();
}

void EfxShake::update(float progress) {
    // Counted in time, or a faster display would make it tremble faster.
    constexpr float framesPerSecond = 60;
    const long frame = std::lround(duration_ * progress * framesPerSecond);
    // With an interval of 3, frames 1 to 3 give move 0 and frame 4 gives move 1. With an interval
    // of 1, frame 0 gives -1, the initial value of move_, so the node stays put until frame 1.
    const int move = interval_ == 0 ? 0 : static_cast<int>(frame - 1) / interval_;
    if (std::exchange(move_, move) == move)
        return;
    const float x = KelmCommonUtils::randFloat(-strength_.x, strength_.x);
    const float y = KelmCommonUtils::randFloat(-strength_.y, strength_.y);
    // With scaling, a strength of 10 allows at most 5 points halfway through.
    if (target_)
        target_->setPosition(home_ + engine::Vec2(x, y) * (progressScaling_ ? progress : 1));
}

void EfxShake::stop() {
    // The node goes back while target_ is still set.
    if (target_)
        target_->setPosition(home_);
    ActionInterval::stop();
}
