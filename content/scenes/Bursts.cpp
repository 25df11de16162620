/*
 * Turns the description of a burst into nodes and keyframes. addBurst makes a scaled group, lets
 * addFlash fill it with a ring and a flash, and adds one emitter from addSpray for each spray. The
 * pictures follow the timeline throughout, whereas an emitter runs on its own clock, and the
 * timeline only switches its visibility. All keyframes are offset by `start`, so a burst can sit
 * anywhere in a longer timeline.
 */
#include "content/scenes/Bursts.h"

#include "engine/particle/ParticleEmitter.h"

namespace content {

namespace {

// Scale and opacity both rest at 0, so the picture stays unseen in a timeline that doesn't animate
// it.
SceneNode addHiddenEffect(const SceneNode& parent, const std::string& frame) {
    return addPicture(parent, sheets::effects, frame, 0, 0, 0).set("opacity", byte(0));
}

/// For "visible": true from `start` until just before the burst is over.
Keyframes shownFrom(float start) {
    // For a start of 1, it shows at 1 s and hides at 1.75 s. With a start of 0 no leading keyframe
    // is added, as it would fall on the same time as the first.
    const Keyframes shown = {{start, check(true)}, {start + burstSeconds - 0.05f, check(false)}};
    return start > 0 ? hold(check(false)) + shown : shown;
}

}  // namespace

std::string candyColour(int number) {
    // The palette counts from 1 and the array from 0: 1 gives "red" and 6 gives "orange". The
    // caller must stay within that range.
    constexpr const char* names[] = {"red", "yellow", "blue", "green", "purple", "orange"};
    return names[number - 1];
}

void addFlash(const SceneNode& parent, const SceneSequence& timeline, const std::string& colour,
              float start) {
    // A later start gets a quick rise from 0 that ends exactly at `start`. At 0 there is no time
    // before it, so the opacity is full from the outset.
    const Keyframes lit = start > 0 ? change(start - 0.01f, 0.01f, byte(0), byte(255)) : hold(byte(255));
    addHiddenEffect(parent, "burst_ring_" + colour + ".png")
        .animate(timeline, "scale", change(start, 0.3f, scaled(0.2f), scaled(1.2f), EasingType::CubicOut))
        .animate(timeline, "opacity", lit + fadeOut(start + 0.12f, 0.16f));
    addHiddenEffect(parent, "burst_flash_" + colour + ".png")
        .animate(timeline, "scale",
                 change(start, 0.04f, scaled(0.75f), scaled(1.05f), EasingType::SineOut) +
                     change(start + 0.05f, 0.14f, scaled(1.05f), scaled(0), EasingType::SineOut))
        .animate(timeline, "opacity", lit + fadeOut(start + 0.18f, 0.04f));
}

SceneNode addSpray(const SceneNode& parent, const Spray& spray) {
    // The rate fills the emitter in its first frame, and it stops long before a particle dies.
    constexpr float seconds = 0.05f;
    // For 12 particles the rate is 3000 a second, or 50 in a frame of 1/60 s, and "totalParticles"
    // caps them at 12.
    constexpr float ratePerParticle = 250;
    const Flight& flight = spray.flight;
    const SceneValue opaque = color4FVar({1, 1, 1, 1});
    return parent.child("CCParticleSystemQuad")
        .set("texture", spriteFrame("burst_" + spray.debris + ".png", sheets::effects))
        .set("positionType", integerLabeled(engine::ParticleEmitter::positionGrouped))
        .set("totalParticles", integer(spray.count))
        .set("emissionRate", floatValue(ratePerParticle * static_cast<float>(spray.count)))
        .set("duration", floatValue(seconds))
        .set("life", floatVar(flight.life, flight.life * 0.2f))
        .set("posVar", point(20, 20))
        .set("angle", floatVar(90, flight.spread))
        .set("speed", floatVar(flight.speed, flight.speed * 0.35f))
        .set("gravity", point(0, flight.gravity))
        .set("startSize", floatVar(spray.size, spray.size * 0.25f))
        .set("endSize", floatVar(spray.size * flight.endSize, 0))
        .set("startSpin", floatVar(0, flight.spin))
        .set("endSpin", floatVar(0, flight.spin))
        .set("startColor", opaque)
        .set("endColor", opaque);
}

SceneNode addBurst(const SceneNode& parent, const SceneSequence& timeline, const Burst& burst,
                   const std::vector<std::string>& members, float start) {
    const SceneNode group = addGroup(parent).set("scale", scaled(burst.scale));
    addFlash(group, timeline, burst.colour, start);
    for (size_t i = 0; i < burst.sprays.size(); i++) {
        const SceneNode spray = addSpray(group, burst.sprays[i])
                                    .set("visible", check(false))
                                    .animate(timeline, "visible", shownFrom(start));
        // Names are matched to sprays by position, and sprays beyond the end of the list stay
        // unnamed.
        if (i < members.size())
            spray.member(members[i], ofRoot);
    }
    return group;
}

}  // namespace content
