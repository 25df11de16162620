// The boosters at work. The game decides when they hit, and the timelines are made to match.

#include <cmath>

#include "content/scenes/Bursts.h"

namespace content {

namespace {

/// The length of the longest row or column.
constexpr float boardSpan = 900;

// At the default scale of 0 the picture stays unseen, so a caller either animates "scale" or
// passes a size of its own.
SceneNode addTool(const SceneNode& parent, const std::string& name, float scale = 0) {
    return addPicture(parent, sheets::boosters, "boost_" + name + ".png", 0, 0, scale);
}

/// Adds a band of honey that grows to the right from `start` until `full`, flares at `hit`, and is gone 0.25
/// s after that.
void addBeam(const SceneNode& parent, const SceneSequence& timeline, float start, float full, float hit,
             SceneEasing easing) {
    // 900 / 256 is about 3.52, a horizontal scale factor and not a length in points.
    constexpr float length = boardSpan / 256;
    // The anchor in the middle of the left edge keeps that end in place while the width grows.
    // Only the height changes for the flare, from 1 to 2.6 and then to 0.
    addTool(parent, "beam")
        .set("anchorPoint", point(0, 0.5f))
        .animate(timeline, "scale",
                 hold(scaleLock(0, 1)) + Keyframes{{start, scaleLock(0, 1), easing},
                                                   {full, scaleLock(length, 1), EasingType::SineOut},
                                                   {hit, scaleLock(length, 2.6f), EasingType::SineIn},
                                                   {hit + 0.25f, scaleLock(length, 0)}});
}

/// The game swings the fork's tips through the cell, which they reach after 0.4 s.
SceneBuilder swoopingFork() {
    constexpr float stab = 0.4f;
    constexpr float scale = 0.75f;
    SceneBuilder scene;
    const SceneSequence swoop = scene.sequence("huxi", 0.75f);
    const SceneNode root = pointRoot(scene);
    // The swing ends at 0.4 s, rests for 0.02 s, and follows through until 0.72 s. The fork
    // shrinks from 0.52 s to 0.74 s, just inside the timeline of 0.75 s.
    addTool(root, "fork")
        .set("anchorPoint", point(0.17f, 0.17f))
        .animate(swoop, "scale", popIn(0, 0.2f, scale) + popOut(0.52f, 0.22f, scale))
        .animate(swoop, "rotation",
                 change(0, stab, degrees(-150), degrees(-45), EasingType::CubicIn) +
                     change(stab + 0.02f, 0.3f, degrees(-45), degrees(30), EasingType::CubicOut));
    // Starts at 0.34 s, a little before the stab, so that the glint is already growing when the
    // tips arrive.
    addPicture(root, sheets::effects, "efx_glint.png", 0, 0, 0)
        .animate(swoop, "scale", pulse(stab - 0.06f, 0.14f, 3, 0));
    return scene;
}

/// The bee loops once at the start of its line, and then flies along it. `heading` is in degrees.
SceneBuilder bee(float heading) {
    // These times depend on each other. The loop ends at 0.35 + 0.7 = 1.05 s, before the take-off
    // at 1.15 s, and the beam is gone at 2.7 + 0.25 = 2.95 s, before the timeline ends.
    constexpr float seconds = 3;
    constexpr float loopStart = 0.35f;
    constexpr float loopSeconds = 0.7f;
    constexpr float takeOff = 1.15f;
    constexpr float arrival = 2.55f;
    constexpr float hit = 2.7f;
    SceneBuilder scene;
    const SceneSequence fly = scene.sequence("loop", seconds);
    // Everything below hangs from this group, so one layout to the right serves every heading.
    // Angles run clockwise, and 90 therefore points down.
    const SceneNode line = addGroup(pointRoot(scene)).set("rotation", degrees(heading));
    // The beam starts 45 points behind the origin and so ends at 855, which is also where the
    // bee's flight ends. Both use the same times and easing, so beam and bee arrive together.
    addBeam(addGroup(line, -45, 0), fly, takeOff, arrival, hit, EasingType::SineIn);
    addFlash(line, fly, "gold");

    const SceneNode flight = addGroup(line)
                                 .animate(fly, "position",
                                          change(takeOff, arrival - takeOff, position(0, 0),
                                                 position(boardSpan - 45, 0), EasingType::SineIn))
                                 .animate(fly, "scale", popIn(0, loopStart) + popOut(arrival - 0.15f, 0.2f));
    constexpr float radius = 60;
    // The pivot lies 60 points above the path and the figure hangs 60 below the pivot. A full turn
    // therefore starts and ends on the path, and the flight can go on without a jump.
    const SceneNode loop =
        addGroup(flight, 0, radius)
            .animate(fly, "rotation",
                     change(loopStart, loopSeconds, degrees(0), degrees(-360), EasingType::SineInOut));
    // The keyframes replace the position given above, so they must contain -radius too. The bee
    // bobs between 4 and 20 points above the path.
    const SceneNode figure =
        addGroup(loop, 0, -radius)
            .animate(fly, "position", swing(seconds, 8, position(0, -radius + 20), position(0, -radius + 4)));
    constexpr float scale = 0.65f;
    // Only the height shrinks, to 0.7 of its size, which looks like flapping: 27 beats in 3 s are
    // 9 a second.
    addTool(figure, "bee_wings", scale)
        .animate(fly, "scale", swing(seconds, 27, scaled(scale), scaleLock(scale, scale * 0.7f)));
    addTool(figure, "bee_body", scale);
    return scene;
}

// "out" has to begin where "in" ends, with the bubble at 0.66 and the hand at `holding`, or the
// picture would jump between the two timelines.
SceneBuilder glove() {
    constexpr float seconds = 0.25f;
    SceneBuilder scene;
    const SceneSequence in = scene.sequence("in", seconds);
    const SceneSequence out = scene.sequence("out", seconds);
    const SceneNode root = pointRoot(scene);
    addTool(root, "bubble")
        .animate(in, "scale", popIn(0, seconds, 0.66f))
        .animate(out, "scale", change(0, seconds, scaled(0.66f), scaled(0.95f)))
        .animate(out, "opacity", fadeOut(0, seconds));
    const SceneValue holding = position(16, -16);
    const SceneValue away = position(70, -80);
    // The hand keeps its scale of 0.42 throughout and is shown and hidden by opacity alone, unlike
    // the bubble, which pops in by scale.
    addPicture(root, sheets::common, "common_hand.png", 0, 0, 0.42f)
        .set("anchorPoint", point(0.35f, 0.95f))
        .set("rotation", degrees(-35))
        .animate(in, "position", change(0, seconds, away, holding, EasingType::CubicOut))
        .animate(in, "opacity", fadeIn(0, seconds / 2))
        .animate(out, "position", change(0, seconds, holding, away, EasingType::CubicIn))
        .animate(out, "opacity", fadeOut(0, seconds));
    return scene;
}

/// The cup sucks in sparkles from all over the board, swells, and bursts as the candies do.
SceneBuilder straw() {
    // The last sparkle, number 29, starts at 0.4 + 0.04 * 29 = 1.56 s and reaches the mouth at
    // 2.06 s, as the cup begins to vanish. More sparkles or a longer interval would need a longer
    // timeline.
    constexpr float seconds = 2.4f;
    constexpr int sparkles = 30;
    constexpr values::Point mouth{96, 126};
    SceneBuilder scene;
    const SceneSequence drink = scene.sequence("huxi", seconds);
    const SceneNode root = pointRoot(scene);
    addPicture(root, sheets::effects, "efx_halo.png", 0, 0, 0)
        .animate(drink, "scale", popIn(0, 0.4f, 3.2f) + popOut(seconds - 0.4f, 0.3f, 3.2f))
        .animate(drink, "rotation", change(0, seconds, degrees(0), degrees(120)));
    for (int i = 0; i < sparkles; i++) {
        // A step of 2.4 radians is about 137.5 degrees, so that neighbours in time come from far
        // apart and the directions don't soon repeat. Sparkle 1 starts at 0.44 s from about (-280,
        // 284).
        const float angle = 2.4f * static_cast<float>(i);
        const float start = 0.4f + 0.04f * static_cast<float>(i);
        const SceneValue far = position(380 * std::cos(angle), 420 * std::sin(angle));
        addPicture(root, sheets::effects, "burst_glint_gold.png", 0, 0, 0)
            .animate(drink, "position",
                     change(start, 0.5f, far, position(mouth.x, mouth.y), EasingType::CubicIn))
            .animate(drink, "scale", popIn(start, 0.15f, 1.4f) + popOut(start + 0.42f, 0.08f, 1.4f));
    }
    // The group carries the entrance, the swelling and the exit, while the picture inside only
    // wobbles. On a single node the two sets of "scale" keyframes would collide.
    const SceneNode cup = addGroup(root).animate(
        drink, "scale",
        popIn(0, 0.4f) + change(1.5f, 0.5f, scaled(1), scaled(1.2f)) + popOut(seconds - 0.38f, 0.2f, 1.2f));
    addTool(cup, "straw", 1)
        .animate(drink, "scale", swing(seconds, 7, scaleLock(0.96f, 1.04f), scaleLock(1.05f, 0.96f)));
    // Goes off at 2.12 s, halfway through the cup's exit, and its ring has faded 0.28 s later,
    // exactly at the end of the timeline.
    addFlash(addGroup(root).set("scale", scaled(6)), drink, "purple", seconds - 0.28f);
    return scene;
}

/// The bomb drops onto its cell, throbs, and blows up over seven cells.
SceneBuilder bomb() {
    // The timeline lasts 1 + 0.8 = 1.8 s, which leaves room for the whole burst after the blast.
    constexpr float landing = 0.45f;
    constexpr float blast = 1;
    SceneBuilder scene;
    const SceneSequence explode = scene.sequence("huxi", blast + burstSeconds);
    const SceneNode root = pointRoot(scene);
    // The swelling stops at 0.98 s, which leaves 0.02 s for the drop to 0 at the blast. Without
    // that gap, two keyframes would share one time.
    const SceneNode body =
        addGroup(root)
            .animate(explode, "position",
                     change(0, landing, position(0, 320), position(0, 0), EasingType::BounceOut))
            .animate(
                explode, "scale",
                popIn(0, 0.2f) +
                    change(landing, blast - landing - 0.02f, scaled(1), scaled(1.7f), EasingType::CubicIn) +
                    Keyframes{{blast, scaled(0)}});
    // The picture rocks about its anchor, which is a little off the middle of the frame and is the
    // point that lands on the cell.
    addTool(body, "bomb", 0.6f)
        .set("anchorPoint", point(0.44f, 0.41f))
        .animate(explode, "rotation", swing(blast, 6, degrees(-6), degrees(6)))
        .animate(explode, "color",
                 change(landing, blast - landing, color3(255, 255, 255), color3(255, 130, 110)));
    addFlash(addGroup(root).set("scale", scaled(6)), explode, "gold", blast + 0.06f);
    // The empty list means that no spray becomes a member, so the timeline alone sets them off.
    addBurst(root, explode,
             {"orange",
              {{"puff_white", 12, 46, flights::floating}, {"star_gold", 16, 20, flights::splashed}},
              3.6f},
             {}, blast);
    return scene;
}

/// The cross spins up, and shoots honey in four directions.
SceneBuilder cross() {
    // The beams are full at 1.62 s, flare at 1.7 s and are gone at 1.95 s, which is the end of the
    // timeline.
    constexpr float shot = 1.47f;
    constexpr float hit = 1.85f;
    SceneBuilder scene;
    const SceneSequence shoot = scene.sequence("huxi", hit + 0.1f);
    const SceneNode root = pointRoot(scene);
    addPicture(root, sheets::effects, "efx_halo.png", 0, 0, 0)
        .animate(shoot, "scale", change(0, shot, scaled(0.6f), scaled(2.4f)) + popOut(shot, 0.3f, 2.4f))
        .animate(shoot, "rotation", change(0, hit, degrees(0), degrees(-120)));
    for (const float heading : {0.0f, 90.0f, 180.0f, 270.0f})
        addBeam(addGroup(root).set("rotation", degrees(heading)), shoot, shot, shot + 0.15f, hit - 0.15f,
                EasingType::SineOut);
    // The two turns end at 1.42 s, so the cross stands still when it shoots. It draws in to 0.4 by
    // 1.45 s, springs out to 0.9 from 1.47 s, and shrinks away together with the beams.
    addTool(root, "cross")
        .animate(shoot, "scale",
                 popIn(0, 0.35f, 0.6f) + change(shot - 0.3f, 0.28f, scaled(0.6f), scaled(0.4f)) +
                     change(shot, 0.1f, scaled(0.4f), scaled(0.9f), EasingType::BackOut) +
                     popOut(hit - 0.15f, 0.25f, 0.9f))
        .animate(shoot, "rotation",
                 change(0.3f, shot - 0.35f, degrees(0), degrees(720), EasingType::CubicInOut));
    addBurst(root, shoot, {"gold", {{"star_gold", 12, 26, flights::splashed}}, 2.2f}, {}, shot);
    return scene;
}

Scenes boosterEffects() {
    Scenes scenes;
    scenes.emplace("efxBoostFork", swoopingFork());
    scenes.emplace("efxBoostBeeHor", bee(0));
    scenes.emplace("efxBoostBeeVer", bee(90));
    scenes.emplace("efxBoostGlove", glove());
    scenes.emplace("efxBoostStraw", straw());
    scenes.emplace("efxBoostPower", bomb());
    scenes.emplace("efxBoostCrossX", cross());
    return scenes;
}

// This takes the function itself and not its result. Nothing else here refers to it, so the scenes
// are reached only through this object.
const SceneSource source(boosterEffects);

}  // namespace

}  // namespace content
