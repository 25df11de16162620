/*
 * Translates a position in frames into the frame to draw and the fraction of the way to it from
 * the previous one.
 */
#include "lumora/bake/BakePlayhead.h"

#include <algorithm>
#include <cmath>

namespace {

// Beyond this a float has no fractions.
constexpr float farthestPosition = 1 << 23;

float fractionOf(float position) {
    return position - std::floor(position);
}

}  // namespace

void BakePlayhead::restart(int frameCount) {
    frameCount_ = frameCount;
    moveTo(start);
}

void BakePlayhead::restartMix(int frameCount) {
    frameCount_ = frameCount;
    position_ = 0;
    frame_ = 0;
    fraction_ = 0;
}

void BakePlayhead::moveTo(float position) {
    // NaN, which a scene file may contain, becomes 0.
    position_ = std::fmin(std::fmax(position, 0.0f), farthestPosition);
    findFrame();
    // An animation without frames ends up at frame 0 here.
    if (frame_ > frameCount_)
        holdLastFrame();
}

void BakePlayhead::findFrame() {
    // Position 2.25 gives frame 3 and fraction 0.25, while position 3 gives frame 3 and fraction
    // 1.
    frame_ = std::max(static_cast<int>(std::ceil(position_)), 1);
    fraction_ = position_ - static_cast<float>(frame_ - 1);
}

void BakePlayhead::loop() {
    // A pass that ended at 5.25 continues at 1.25.
    moveTo(start + fractionOf(position_));
}

void BakePlayhead::wrapFrame() {
    if (frameCount_ == 0)
        return;
    findFrame();
    // Frames count from 1, so with three frames, frame 7 becomes (7 - 1) % 3 + 1 = 1.
    frame_ = (frame_ - 1) % frameCount_ + 1;
}

void BakePlayhead::holdLastFrame() {
    frame_ = frameCount_;
    fraction_ = 1;
}
