#pragma once

// What the collect flights are put together from: the engine's actions, and the paths and passengers that
// several flights have in common. Everything that is created here is owned by the release pool.

#include <string>

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"

class QCoreLayer;

// ---- Paths

/// Returns a random whole number from `a` to `b` inclusive.
float randomBetween(int a, int b);

/// The way of a goal's picture: it dips below the straight line, and settles to scale 1 as it arrives.
struct Swoop {
    /// How far it dips from the top row, and how much further from each row below.
    float dip;
    float dipPerRow;
    float startScale;
    float peakScale;
    float settleSeconds;
};
engine::FiniteTimeAction* createSwoop(const Swoop& swoop, float row, const engine::Vec2& end,
                                      float extraSeconds = 0);

/// Returns a way to `end` that sags a little, and more from a lower row.
engine::ActionInterval* createHop(float seconds, float row, const engine::Vec2& end);

/// Returns a random curve that swings out to one side, and comes in to `end` from below.
engine::FiniteTimeAction* createCurve(float seconds, const engine::Vec2& start, const engine::Vec2& end);

/// Returns the point that lies `along` percent of the way from `start` to `end`, and `left` percent of that
/// distance to the left of the way. A negative `left` is to the right.
engine::Vec2 besideWay(const engine::Vec2& start, const engine::Vec2& end, float along, float left);

/// Returns a random curve that sets off sideways, to the left if `side` is 1 and to the right if it is -1,
/// and then heads straight for `end`.
engine::BezierConfig drawHook(const engine::Vec2& start, const engine::Vec2& end, float side);

/// Returns the action that follows the curve head first.
engine::FiniteTimeAction* createHeadFirst(float seconds, const engine::BezierConfig& curve);

/// Returns the action that moves a passenger to the middle of its carrier while it grows by `factor`.
engine::FiniteTimeAction* createCentering(float seconds, float factor);

// ---- Passengers. These return a visible child of `carrier`, which is empty if there is nothing to show.

/// Takes the piece's skeleton. It keeps its position, now measured from the carrier's origin.
QCoreSpine* takeSkeleton(const GameCandy& candy, engine::Node* carrier);
/// Takes a skeleton from the pool. Its atlas has the same name.
QCoreSpine* addSkeleton(const std::string& name, engine::Node* carrier);
/// Takes a scene from the pool whose particles stay behind where they were emitted.
QCoreLayer* addTrail(const std::string& file, engine::Node* carrier);

/// Plays `first` once, and then `repeated` over and over. Without that, the skeleton holds its last pose.
void playOnFlight(QCoreSpine* skeleton, const std::string& first, const std::string& repeated = {});
