/*
 * Builds the actions and passengers that the collect flights combine. A flight moves a carrier
 * node along a path made here, while a skeleton or scene hangs from the carrier and plays its own
 * animation. The random curves are all laid out with besideWay(), in percent of the distance
 * flown, so that they keep their shape whether the goal is near or far.
 */
#include "Classes/effects/collect/FlightParts.h"

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/effects/collect/TurningPath.h"
#include "engine/particle/ParticleEmitter.h"

using namespace engine;

namespace {

constexpr float swoopSeconds = 0.9f;
constexpr float swoopSecondsPerRow = 0.05f;
constexpr float hopDip = 30;
constexpr float hopDipPerRow = 20;

// The rates of the eases.
constexpr float swoopRate = 2;
constexpr float curveRate = 2.5f;
constexpr float headFirstRate = 1.3f;

/// A goal that lies at least this far to one side decides where a curve swings out.
constexpr float farAside = 3 * board::cellSize;

// The draws below are in percent. Each has a statement of its own, to keep their order fixed.

BezierConfig drawCurveToFarRight(const Vec2& start, const Vec2& end) {
    // The second control point shares the goal's x, so the curve ends vertically. From (0, 0) to
    // (300, 600) with a rise of 60 it is (300, 360).
    const float right = randomBetween(20, 30);
    const float along = randomBetween(15, 25);
    const float rise = randomBetween(55, 67);
    return {end, besideWay(start, end, along, -right), {end.x, besideWay(start, end, rise, 0).y}};
}

BezierConfig drawCurve(const Vec2& start, const Vec2& end) {
    const float across = end.x - start.x;
    if (across >= farAside)
        return drawCurveToFarRight(start, end);
    // A goal far to the left always gets a swing to the left. Only a nearer one leaves the side to
    // chance.
    const float side = across <= -farAside || OrvUtil::randomInt(1, 2) == 2 ? 1 : -1;
    const float firstAside = randomBetween(15, 35);
    const float firstAlong = randomBetween(25, 40);
    // This offset is not multiplied by the side, so the second control point lies to the left of
    // the way for either swing.
    const float secondAside = randomBetween(3, 10);
    const float secondAlong = randomBetween(62, 75);
    return {end, besideWay(start, end, firstAlong, side * firstAside),
            besideWay(start, end, secondAlong, secondAside)};
}

/// Adds a node from a pool, whose previous user may have moved it, or else an empty one.
template <typename T>
T* addPooled(T* pooled, Node* carrier) {
    T* const node = pooled ? pooled : create<T>();
    node->setPosition(0, 0);
    node->setScale(1);
    carrier->addChild(node);
    return node;
}

}  // namespace

// ---- Paths

float randomBetween(int a, int b) {
    // The float result keeps divisions such as randomBetween(0, 10) / 60 from being cut to whole
    // numbers.
    return static_cast<float>(OrvUtil::randomInt(a, b));
}

FiniteTimeAction* createSwoop(const Swoop& swoop, float row, const Vec2& end, float extraSeconds) {
    const float seconds = swoopSeconds + swoopSecondsPerRow * row + extraSeconds;
    // The first scaling takes no time and only sets the starting size. The other two add up to the
    // length of the jump, so settleSeconds must not exceed it.
    return Spawn::create({
        EaseInOut::create(JumpTo::create(seconds, end, -swoop.dip - swoop.dipPerRow * row, 1), swoopRate),
        Sequence::create({ScaleTo::create(0, swoop.startScale),
                          ScaleTo::create(seconds - swoop.settleSeconds, swoop.peakScale),
                          ScaleTo::create(swoop.settleSeconds, 1)}),
    });
}

// The negative height turns the jump's arc into a sag, which is 30 + 20 * 3 = 90 from row 3.
ActionInterval* createHop(float seconds, float row, const Vec2& end) {
    return JumpTo::create(seconds, end, -hopDip - hopDipPerRow * row, 1);
}

// The control points are worked out from `start`, so it must be where the node is when the action
// begins.
FiniteTimeAction* createCurve(float seconds, const Vec2& start, const Vec2& end) {
    return EaseInOut::create(BezierTo::create(seconds, drawCurve(start, end)), curveRate);
}

Vec2 besideWay(const Vec2& start, const Vec2& end, float along, float left) {
    // From (0, 0) to (0, 200) one percent is (0, 2), so 50 along and 10 to the left gives (-20,
    // 100).
    const Vec2 percent = (end - start) * 0.01f;
    return start + percent * along + Vec2(-percent.y, percent.x) * left;
}

BezierConfig drawHook(const Vec2& start, const Vec2& end, float side) {
    const float aside = randomBetween(40, 65);
    const float along = randomBetween(8, 20);
    // With the second control point on the end itself, the first alone bends the curve.
    return {end, besideWay(start, end, along, side * aside), end};
}

FiniteTimeAction* createHeadFirst(float seconds, const BezierConfig& curve) {
    return EaseInOut::create(ColBezierTo::create(seconds, curve), headFirstRate);
}

FiniteTimeAction* createCentering(float seconds, float factor) {
    return Spawn::create({MoveTo::create(seconds, {}), ScaleBy::create(seconds, factor)});
}

// ---- Passengers

QCoreSpine* takeSkeleton(const GameCandy& candy, Node* carrier) {
    // A piece without a skeleton yields a new one, so that flights can use the result without a
    // null check.
    QCoreSpine* const skeleton = candy.getSpine() ? candy.getSpine() : create<QCoreSpine>();
    skeleton->changeToOtherParent(carrier);
    skeleton->setVisible(true);
    return skeleton;
}

QCoreSpine* addSkeleton(const std::string& name, Node* carrier) {
    return addPooled(CtlGamePool::getInstance()->getSpine(name, name), carrier);
}

QCoreLayer* addTrail(const std::string& file, Node* carrier) {
    QCoreLayer* const scene = addPooled(CtlGamePool::getInstance()->getEfx(file), carrier);
    for (const char* name : {"tail_particle1", "tail_particle2", "tail_particle3", "tail_particle4"}) {
        if (ParticleEmitter* const particles = scene->getParticle(name)) {
            particles->setPositionType(ParticleEmitter::positionFree);
            particles->resetSystem();
        }
    }
    return scene;
}

void playOnFlight(QCoreSpine* skeleton, const std::string& first, const std::string& repeated) {
    // Neither animation loops by itself. Each completion calls this listener, which starts
    // `repeated` again. The string is captured by value because the caller's may be gone by then,
    // and the skeleton by plain pointer because a counted one, held in its own listener, would
    // keep it alive.
    skeleton->setCompleteListener([skeleton, repeated](int, const std::string&) {
        skeleton->clearTracks();
        if (!repeated.empty())
            skeleton->setAnimation(0, repeated, false);
    });
    skeleton->setAnimation(0, first, false);
}
