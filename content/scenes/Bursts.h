#pragma once

#include <string>
#include <vector>

#include "content/scenes/Scenes.h"

// What is seen when a piece breaks: a flash, a ring, and sprays of debris. All of it comes from one sheet and
// is blended alike, so that any number of bursts is drawn in one batch.
namespace content {

/// How the particles of a spray move. Speeds are in points per second.
struct Flight {
    float speed;
    /// The angle to either side of straight up within which they start, in degrees.
    float spread;
    float gravity;
    float life;
    /// How far they turn, at most, in degrees.
    float spin;
    /// The share of their size that is left at the end.
    float endSize;
};

namespace flights {
/// Heavy things, which jump up and fall.
constexpr Flight tossed{450, 65, -2000, 0.6f, 420, 0.45f};
/// Small things, which shoot in all directions.
constexpr Flight splashed{360, 180, -700, 0.4f, 200, 0.25f};
/// Light things, which sail down.
constexpr Flight fluttering{220, 110, -520, 0.6f, 300, 0.4f};
/// Sparkles and smoke, which hang in the air.
constexpr Flight floating{140, 180, 90, 0.58f, 90, 0};
}  // namespace flights

/// Particles that all start at once.
struct Spray {
    /// Their frame is "burst_DEBRIS.png".
    std::string debris;
    int count;
    float size;
    Flight flight;
};

struct Burst {
    /// The colour of the flash and the ring, by its name in the palette.
    std::string colour;
    std::vector<Spray> sprays;
    /// 1 suits a piece of one cell.
    float scale = 1;
};

/// The time within which a burst is over.
constexpr float burstSeconds = 0.8f;

/// Returns the palette's name for a candy colour from 1 to 6.
std::string candyColour(int number);

/// Adds a flash and a ring that go off at `start` in the timeline, and are hidden at any other time.
void addFlash(const SceneNode& parent, const SceneSequence& timeline, const std::string& colour,
              float start = 0);

/// Adds an emitter that sends out the spray once each time that it is restarted or shown.
SceneNode addSpray(const SceneNode& parent, const Spray& spray);

/// Adds a burst that goes off at `start` in the timeline, and returns its group. The first sprays become the
/// members that `members` names, for the game to restart.
SceneNode addBurst(const SceneNode& parent, const SceneSequence& timeline, const Burst& burst,
                   const std::vector<std::string>& members = {}, float start = 0);

}  // namespace content
