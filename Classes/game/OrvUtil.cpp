/*
 * Provides helpers for random numbers, time, angles and curve lengths, and for blocking touches.
 * The locks are layers added to the scene that is running at the time of the call; without a
 * running scene they do nothing.
 */
#include "Classes/game/OrvUtil.h"

#include <cstdlib>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/app/Director.h"
#include "engine/scene/BlockTouchLayer.h"
#include "engine/scene/Scene.h"
#include "engine/schedule/Clock.h"

int OrvUtil::randomInt(int a, int b) {
    // For 2 and 5, the remainder is 0 to 3, which gives 2 to 5.
    return a + std::rand() % (b - a + 1);
}

int64_t OrvUtil::getCurrentTimeMicro() {
    return engine::wallMilliseconds();
}

float OrvUtil::angel2Radian(float degrees) {
    return static_cast<float>(degrees * 3.141592653589793 / 180);
}

float OrvUtil::estimateBezierLength(const engine::Vec2& start, const engine::BezierConfig& curve) {
    // With all points relative to the start, the curve begins at the origin. The start's own term
    // drops out of the sum below, and the first segment begins at zero.
    const engine::Vec2 control1 = curve.controlPoint1 - start;
    const engine::Vec2 control2 = curve.controlPoint2 - start;
    const engine::Vec2 end = curve.endPosition - start;

    float length = 0;
    engine::Vec2 previous;
    for (int i = 1; i <= 10; i++) {
        const auto t = static_cast<float>(i * 0.1);
        const float u = 1 - t;
        const engine::Vec2 point =
            control1 * (3 * t * u * u) + control2 * (3 * t * t * u) + end * (t * t * t);
        length += point.distance(previous);
        previous = point;
    }
    return length;
}

void OrvUtil::LockScreenForSec(float seconds) {
    engine::Scene* scene = engine::Director::getInstance()->getRunningScene();
    if (!scene)
        return;
    auto* lock = engine::BlockTouchLayer::create();
    scene->addChild(lock);
    // The layer removes itself, so this lock needs no unlock call.
    lock->runAction(
        engine::Sequence::create({engine::DelayTime::create(seconds), engine::RemoveSelf::create()}));
}

void OrvUtil::LockScreenByTag(int tag) {
    if (engine::Scene* scene = engine::Director::getInstance()->getRunningScene())
        scene->addChild(engine::BlockTouchLayer::create(), 10000, tag);
}

void OrvUtil::unLockScreenByTag(int tag) {
    // Looks only in the scene running now; a lock added to another scene is not removed.
    if (engine::Scene* scene = engine::Director::getInstance()->getRunningScene())
        scene->removeChildByTag(tag);
}
