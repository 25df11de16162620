// The effects of the special pieces and their combinations. The game decides when cells are hit, and the
// timelines are made to match. Sparks and smoke are in ../emitters.

#include "content/scenes/Bursts.h"

namespace content {

namespace {

constexpr float cell = 90;

SceneNode addEffect(const SceneNode& parent, const std::string& name, float scale = 0) {
    return addPicture(parent, sheets::effects, "efx_" + name + ".png", 0, 0, scale);
}

SceneNode addRainbowEffect(const SceneNode& parent, const std::string& name, float scale = 0) {
    return addPicture(parent, sheets::rainbow, "efx_" + name + ".png", 0, 0, scale);
}

Keyframes turning(float seconds, float angle, SceneEasing easing = EasingType::Linear) {
    return change(0, seconds, degrees(0), degrees(angle), easing);
}

/// For "scale": nothing until `start`, and then from `from` to `to`.
Keyframes spreading(float start, float seconds, float from, float to, SceneEasing easing) {
    return hold(scaled(0)) + Keyframes{{start, scaled(0)},
                                       {start + 0.001f, scaled(from), easing},
                                       {start + seconds, scaled(to)}};
}

/// For "scale": beats `times` times, ever faster, between `start` and `end`.
Keyframes throbbing(float start, float end, int times, float peak) {
    Keyframes keyframes = hold(scaled(1));
    for (int beat = 0; beat <= 2 * times; beat++) {
        const float left = 1 - static_cast<float>(beat) / static_cast<float>(2 * times);
        const float time = end - (end - start) * left * (0.3f + 0.7f * left);
        keyframes.push_back({time, scaled(beat % 2 ? peak : 1), EasingType::SineInOut});
    }
    return keyframes;
}

/// Adds a ring of fire that runs out to `radius`.
void addWave(const SceneNode& parent, const SceneSequence& timeline, float start, float seconds,
             float radius) {
    constexpr float frameRadius = 152;
    addEffect(parent, "wave")
        .animate(timeline, "scale",
                 spreading(start, seconds, 0.2f, radius / frameRadius, EasingType::CubicOut))
        .animate(timeline, "opacity", fadeOut(start + seconds / 2, seconds / 2));
}

/// Adds a warm light that flares up and fades.
void addGlare(const SceneNode& parent, const SceneSequence& timeline, float start, float seconds,
              float radius) {
    constexpr float frameRadius = 64;
    const float scale = radius / frameRadius;
    addEffect(parent, "glow")
        .set("color", color3(255, 225, 160))
        .set("blendFunc", additive())
        .animate(timeline, "scale", spreading(start, seconds, scale * 0.7f, scale, EasingType::CubicOut))
        .animate(timeline, "opacity", fadeOut(start, seconds));
}

/// Darkens the whole screen from the start of the timeline until `end`.
void addDusk(const SceneNode& parent, const SceneSequence& timeline, float end, int opacity) {
    constexpr float side = 4000;
    parent.child("CCLayerColor")
        .set("position", position(-side / 2, -side / 2))
        .set("contentSize", size(side, side))
        .set("color", color3(23, 10, 58))
        .set("opacity", byte(0))
        .animate(timeline, "opacity", fadeIn(0, 0.8f, opacity) + fadeOut(end, 0.15f, opacity));
}

/// Returns a layer of an effect that has only its timeline and the members that carry its particles.
SceneBuilder anchors(const std::string& timeline, float seconds, const std::vector<std::string>& members) {
    SceneBuilder scene;
    scene.sequence(timeline, seconds);
    const SceneNode root = pointRoot(scene);
    for (const std::string& member : members)
        addGroup(root).member(member, ofRoot);
    return scene;
}

// ---- Rockets

struct Rocket {
    /// The member that follows it in the layers of the trails.
    std::string member;
    /// Clockwise from the right, in degrees.
    float heading;
    /// The row or column that it clears, in cells to the left of the middle one.
    float lane = 0;
};

/// Rockets that leave one cell together. Times are those of the timeline.
struct Salvo {
    std::string scene;
    std::string timeline;
    std::vector<Rocket> rockets;
    /// How far out they start.
    float start;
    /// When the cells beside the middle one are hit.
    float firstHit;
    float secondsPerCell;
    float scale;
    /// Whether the game draws ribbons behind them, for which it needs one more layer.
    bool hasRibbons = false;

    /// From any cell, this many cells take a rocket and its tail off the tallest screen.
    static constexpr float reach = 22;
    float seconds() const { return firstHit + (reach - 1) * secondsPerCell; }
};

SceneNode addHeading(const SceneNode& parent, const Rocket& rocket) {
    return addGroup(parent).set("rotation", degrees(rocket.heading));
}

/// Adds a group that reaches each cell as it is hit. The outer rockets of a band trail a little.
SceneNode addFlight(const SceneNode& parent, const SceneSequence& timeline, const Salvo& salvo,
                    const Rocket& rocket) {
    const float lag = rocket.lane == 0 ? 0 : cell / 2;
    const float y = rocket.lane * cell;
    return addGroup(addHeading(parent, rocket), salvo.start, 0)
        .animate(timeline, "position",
                 {{0, position(salvo.start - lag, 0), EasingType::QuadraticIn},
                  {salvo.firstHit, position(cell - lag, y)},
                  {salvo.seconds(), position(Salvo::reach * cell - lag, y)}});
}

/// The flash of the launch, and the light that the rockets leave on their lanes.
SceneBuilder launchLight(const Salvo& salvo) {
    constexpr float tailScale = 5 * cell / 128;
    SceneBuilder scene;
    const SceneSequence timeline = scene.sequence(salvo.timeline, salvo.seconds());
    const SceneNode root = pointRoot(scene);
    addGlare(root, timeline, 0, 0.4f, 130 * salvo.scale);
    addWave(root, timeline, salvo.firstHit / 2, 0.4f, 110 * salvo.scale);
    for (const Rocket& rocket : salvo.rockets) {
        addEffect(addFlight(root, timeline, salvo, rocket), "streak")
            .set("anchorPoint", point(0.5f, 1))
            .set("rotation", degrees(90))
            .set("color", color3(255, 225, 120))
            .animate(timeline, "scale",
                     change(salvo.firstHit * 0.7f, 5 * salvo.secondsPerCell, scaleLock(3, 0),
                            scaleLock(3, tailScale)));
    }
    return scene;
}

void addRocket(const SceneNode& flight, const SceneSequence& timeline, float takeOff, float scale) {
    addEffect(flight, "rocket", scale)
        .animate(timeline, "scale",
                 {{0, scaled(scale * 0.85f), EasingType::SineOut},
                  {takeOff / 2, scaleLock(scale * 0.85f, scale * 1.2f), EasingType::SineIn},
                  {takeOff, scaleLock(scale * 1.2f, scale)}});
}

/// The members that carry the trails. The rockets fly in the layer of the smoke, which is in front of the
/// bursts.
SceneBuilder trailHeads(const Salvo& salvo, bool withRockets) {
    SceneBuilder scene;
    const SceneSequence timeline = scene.sequence(salvo.timeline, salvo.seconds());
    const SceneNode root = pointRoot(scene);
    for (const Rocket& rocket : salvo.rockets) {
        const SceneNode flight = addFlight(root, timeline, salvo, rocket);
        const float scale = salvo.scale * (rocket.lane == 0 ? 1 : 0.75f);
        addGroup(flight, -55 * scale, 0).member(rocket.member, ofRoot);
        if (withRockets)
            addRocket(flight, timeline, salvo.firstHit, 0.6f * scale);
    }
    return scene;
}

std::vector<Salvo> salvos() {
    // The game plays the timelines of a striped piece this much faster.
    constexpr float speed = 1.3f;
    const auto line = [](const std::string& name, float heading, float firstHit) {
        const std::vector<Rocket> pair = {{"fx_root_l", heading + 180}, {"fx_root_r", heading}};
        return Salvo{name, name, pair, 8, firstHit * speed, speed / 15, 1.1f, true};
    };
    const std::vector<Rocket> four = {
        {"fx_root_r", 0}, {"fx_root_d", 90}, {"fx_root_l", 180}, {"fx_root_u", 270}};
    const std::vector<Rocket> twelve = {
        {"efx_r_u_node", 0, 1},   {"efx_r_d_node", 0, -1},   {"efx_r_m_node", 0},
        {"efx_d_r_node", 90, 1},  {"efx_d_l_node", 90, -1},  {"efx_d_m_node", 90},
        {"efx_l_d_node", 180, 1}, {"efx_l_u_node", 180, -1}, {"efx_l_m_node", 180},
        {"efx_u_l_node", 270, 1}, {"efx_u_r_node", 270, -1}, {"efx_u_m_node", 270}};
    return {line("S_H", 0, 0.2f),
            line("S_V", 90, 0.18f),
            {"S_Cross", "S_+", four, 55, 0.05f, 1.0f / 15, 1.15f},
            {"L_Cross", "L_+", twelve, 80, 0.08f, 0.05f, 1.6f}};
}

// ---- Bombs

constexpr float bombSeconds = 0.8f;
constexpr float bigBombSeconds = 3;
constexpr float bigBombBlast = 32.0f / 15;

SceneBuilder bomb() {
    SceneBuilder scene;
    const SceneSequence blast = scene.sequence("S_Bomb", bombSeconds);
    const SceneNode root = pointRoot(scene);
    addGlare(root, blast, 0, 0.35f, 2.8f * cell);
    addWave(root, blast, 0.02f, 0.4f, 2.2f * cell);
    return scene;
}

/// The bomb swells and throbs while its fuse burns. The game shakes the whole scene.
SceneBuilder bigBomb() {
    constexpr float blast = bigBombBlast;
    SceneBuilder scene;
    const SceneSequence timeline = scene.sequence("L_Bomb", bigBombSeconds);
    const SceneNode root = pointRoot(scene);
    addDusk(root, timeline, blast, 90);
    addWave(root, timeline, 0, 0.4f, 1.6f * cell);
    const SceneNode swelling = addGroup(root).animate(
        timeline, "scale",
        change(0, 0.3f, scaled(0.3f), scaled(0.62f), EasingType::BackOut) +
            change(0.31f, blast - 0.5f, scaled(0.62f), scaled(1.15f), EasingType::SineIn) +
            Keyframes{{blast - 0.08f, scaled(0.9f), EasingType::CubicIn},
                      {blast, scaled(1.6f)},
                      {blast + 0.01f, scaled(0)}});
    addEffect(swelling, "halo", 2.7f)
        .animate(timeline, "rotation", turning(blast, 400, EasingType::QuadraticIn));

    const SceneNode body = addGroup(swelling)
                               .animate(timeline, "scale", throbbing(0.3f, blast - 0.15f, 7, 1.13f))
                               .animate(timeline, "rotation", swing(blast, 4, degrees(-7), degrees(7)));
    addEffect(body, "bomb", 1);
    addEffect(body, "glow", 2)
        .set("color", color3(255, 110, 40))
        .set("blendFunc", additive())
        .animate(timeline, "opacity", change(0.6f, blast - 0.6f, byte(0), byte(255), EasingType::SineIn));
    addPicture(body, sheets::effects, "burst_flash_gold.png", 104, 116)
        .animate(timeline, "scale", swing(blast, 14, scaled(0.55f), scaled(0.95f)))
        .animate(timeline, "rotation", turning(blast, 1400));
    return scene;
}

SceneBuilder bigBombBlastLayer() {
    SceneBuilder scene;
    const SceneSequence timeline = scene.sequence("L_Bomb", bigBombSeconds);
    const SceneNode root = pointRoot(scene);
    addGlare(root, timeline, bigBombBlast, 0.45f, 8 * cell);
    addWave(root, timeline, bigBombBlast, 0.45f, 4.8f * cell);
    addWave(root, timeline, bigBombBlast + 0.1f, 0.45f, 3.6f * cell);
    addPicture(root, sheets::loose, "pt_flash.png", 0, 0, 0)
        .animate(timeline, "scale", spreading(bigBombBlast, 0.35f, 1.2f, 2.3f, EasingType::CubicOut))
        .animate(timeline, "opacity", fadeOut(bigBombBlast + 0.1f, 0.2f));
    return scene;
}

// ---- Colour bombs

/// The rays behind a colour bomb while it sends its beams.
SceneBuilder sunburst() {
    constexpr float scale = 1.05f;
    constexpr float opening = 0.6f;
    constexpr float turn = 2;
    constexpr float closing = 0.5f;
    SceneBuilder scene;
    const SceneSequence shine = addLoop(scene, "shine", turn);
    const SceneSequence open = scene.sequence("init", opening).then(shine);
    const SceneSequence close = scene.sequence("out", closing);
    const SceneNode root = pointRoot(scene);
    addEffect(root, "sunburst")
        .animate(open, "scale", popIn(0, opening, scale))
        .animate(open, "rotation", change(0, opening, degrees(-180 * opening / turn), degrees(0)))
        .animate(shine, "scale", swing(turn, 4, scaled(scale), scaled(scale * 1.15f)))
        .animate(shine, "rotation", turning(turn, 180))
        .animate(close, "scale", popOut(0, 0.3f, scale));
    addWave(root, close, 0.05f, 0.4f, 2 * cell);
    return scene;
}

/// The star at the end of a beam.
SceneBuilder beamHead() {
    constexpr float seconds = 1;
    SceneBuilder scene;
    const SceneSequence twinkle = addLoop(scene, "init", seconds);
    const SceneNode root = pointRoot(scene);
    addEffect(root, "ring", 0.8f).animate(twinkle, "scale", swing(seconds, 3, scaled(0.72f), scaled(0.84f)));
    addEffect(root, "glint", 1)
        .animate(twinkle, "scale", swing(seconds, 3, scaled(1.1f), scaled(0.6f)))
        .animate(twinkle, "rotation", turning(seconds, 180));
    scene.autoPlay(twinkle);
    return scene;
}

/// Two colour bombs circle each other, fuse, swell, and burst into a rainbow that runs over the board.
SceneBuilder twoColourBombs() {
    constexpr float fusion = 1.1f;
    constexpr float blast = 17.0f / 6;
    constexpr float seconds = 4.2f;
    SceneBuilder scene;
    const SceneSequence attack = scene.sequence("attack", seconds);
    const SceneNode root = pointRoot(scene);
    addDusk(root, attack, blast, 130);
    addGroup(root).member("efx_root_2", ofRoot);

    const auto addOrb = [&attack](const SceneNode& parent) {
        addRainbowEffect(parent, "wheel", 1)
            .animate(attack, "rotation", turning(blast, 1200, EasingType::SineIn));
        addRainbowEffect(parent, "orb", 0.7f)
            .animate(attack, "rotation", turning(blast, -720, EasingType::CubicIn));
    };
    const SceneNode orbit =
        addGroup(root).animate(attack, "rotation", turning(fusion, 720, EasingType::SineIn));
    for (const float side : {-1.0f, 1.0f}) {
        addOrb(addGroup(orbit)
                   .animate(attack, "position",
                            {{0, position(0, 0), EasingType::CubicOut},
                             {0.45f, position(side * 115, 0), EasingType::CubicIn},
                             {fusion, position(0, 0)}})
                   .animate(attack, "scale",
                            change(0, 0.4f, scaled(0.33f), scaled(0.48f), EasingType::BackOut) +
                                change(fusion, 0.01f, scaled(0.48f), scaled(0))));
    }

    const SceneNode swelling =
        addGroup(root).animate(attack, "scale",
                               spreading(fusion, blast - fusion - 0.3f, 0.65f, 1.15f, EasingType::SineOut) +
                                   Keyframes{{blast - 0.29f, scaled(1.15f), EasingType::BackIn},
                                             {blast, scaled(0.25f)},
                                             {blast + 0.01f, scaled(0)}});
    addEffect(swelling, "sunburst", 2.3f).animate(attack, "rotation", turning(blast, -300));
    addOrb(addGroup(swelling).animate(attack, "scale", throbbing(fusion, blast - 0.3f, 6, 1.1f)));
    addGlare(root, attack, fusion, 0.3f, 3.5f * cell);
    addWave(root, attack, fusion, 0.4f, 3 * cell);
    addGroup(root).member("efx_root_3", ofRoot);

    // The rainbow keeps just ahead of the hits, which advance by 15 cells a second.
    constexpr float frameRadius = 218;
    addGlare(root, attack, blast, 0.5f, 12 * cell);
    addRainbowEffect(root, "rainbow")
        .animate(attack, "scale", spreading(blast, 0.75f, 0.2f, 12 * cell / frameRadius, EasingType::Linear))
        .animate(attack, "opacity", fadeOut(blast + 0.5f, 0.25f));
    addGroup(root).member("efx_root_1", ofRoot);
    return scene;
}

Scenes clearEffects() {
    Scenes scenes;
    for (const Salvo& salvo : salvos()) {
        const std::string name = "efxCrush_" + salvo.scene;
        scenes.emplace(name, launchLight(salvo));
        scenes.emplace(name + "_OO", anchors(salvo.timeline, salvo.seconds(), {}));
        scenes.emplace(name + "_PA", trailHeads(salvo, true));
        if (salvo.hasRibbons)
            scenes.emplace(name + "_AO", trailHeads(salvo, false));
    }
    scenes.emplace("efxCrush_S_Bomb", bomb());
    scenes.emplace("efxCrush_S_Bomb_OO",
                   anchors("S_Bomb", bombSeconds, {"bomb_efx1", "bomb_efx2", "bomb_efx3"}));
    scenes.emplace("efxCrush_L_Bomb", bigBomb());
    scenes.emplace("efxCrush_L_Bomb_OO", bigBombBlastLayer());
    scenes.emplace("efxCrush_L_Bomb_PA", anchors("L_Bomb", bigBombSeconds, {"efx_root_1"}));
    scenes.emplace("efxRainball_bot", sunburst());
    scenes.emplace("efxRainball_bot_s", beamHead());
    scenes.emplace("efxRainbowBlastAll", twoColourBombs());

    // The game preloads these, but never shows them.
    pointRoot(scenes["efxRainbowPot"]);
    for (int colour = 1; colour <= 6; colour++)
        pointRoot(scenes["efxRainbowBlast_" + std::to_string(colour)]);
    return scenes;
}

const SceneSource source(clearEffects);

}  // namespace

}  // namespace content
