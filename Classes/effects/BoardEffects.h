#pragma once

#include <string>

#include "Classes/board/BoardGeometry.h"

namespace engine {
class FiniteTimeAction;
class Node;
class Sprite;
}  // namespace engine

class QCoreLayer;

// Small pieces of presentation that pieces, tiles and effects share. They need a running level.

/// Returns a new sprite of the frame, owned by the release pool. It is empty if the frame is missing.
engine::Sprite* createSprite(const std::string& frame);

/// Returns a new layer from the scene file, owned by the release pool, that fades as a whole with its parent.
/// It is empty if the file cannot be read.
QCoreLayer* createFadingScene(const std::string& file);

/// Restarts all particle systems in and below `node`.
void restartParticles(engine::Node* node);

/// Adds `effect` to the level screen's effect layer, restarts its particle systems, plays the timeline, and
/// removes the effect after that. `effect` may come from a pool. Does nothing if it is null.
void playEffectOnce(QCoreLayer* effect, const std::string& timeline, const engine::Vec2& position,
                    int zOrder = 0);

/// Starts the particle system of a JSON file on `layer`, and removes it after a few seconds. `rotation` is in
/// degrees. Does nothing if the file cannot be read.
void playParticles(const std::string& file, engine::Node* layer, const engine::Vec2& position,
                   float rotation = 0);

/// Returns the action with which a piece of a group is pulled into the tapped cell: it backs away, and darts
/// to `end`. `start` and `end` are the centres of the two cells in the node's parent.
engine::FiniteTimeAction* createPullIn(const engine::Vec2& start, const engine::Vec2& end);

/// Plays the sound of a hit, at once or after `delay` seconds. Things that are hit together sound only once.
void playHitSound(const std::string& name, float delay = 0);
