/*
 * Describes the dialogs that end a level: one for a win, one for a loss, and an offer with a
 * countdown. Each is built on a DialogFrame over one shared Scenes map, and levelEnd then adds the
 * confetti, jelly and rate button that the win dialog places by key. The win dialog first makes a
 * set of timelines for each number of stars; then stars, praise and poppers add their keys to
 * those sets. landingTime is the clock that keeps these parts together.
 */
#include "content/scenes/DialogFrame.h"
#include "engine_ext/oparticle/modules/ShapeModule.h"
#include "engine_ext/oparticle/modules/UVModule.h"

// The dialogs at the end of a level.
namespace content {

namespace {

/// Adds what the win and lose dialogs share below their main button, which is at `y`.
void addHandAndAds(const DialogFrame& dialog, float y) {
    addHandPlace(dialog.panel(), "shouzhi_play", 155, y - 5);
    addScene(dialog.panel(), "torvexAds", "TorvexGameOverIconAdLayer", -DialogFrame::width / 2, y - 240);
}

// ---- Winning

SceneValue constant(float value) {
    return minMaxCurveData({.scalar = value});
}

/// A random constant. It is stored as two curves: beside another axis with a longer curve, only those keep
/// their minimum.
SceneValue between(float min, float max) {
    return minMaxCurveData({.mode = MinMaxCurve::BetweenCurves, .max = {{{0, max}}}, .min = {{{0, min}}}});
}

/// Adds an emitter of flakes in all colours of confetti, which tumble and sway. Their speed along the y axis
/// is `climb`.
SceneNode addFlakes(const SceneNode& parent, float x, float y, const SceneValue& climb) {
    // A new flake takes the colour that the cycle has reached. The cycle is short, so that neighbours differ.
    constexpr float cycle = 0.17f;
    constexpr Colour pink{255, 92, 138}, yellow{255, 220, 31}, blue{127, 227, 255}, green{195, 246, 92};
    // Two keys at the same time make a hard step, so colours do not blend. Each colour holds for
    // about a quarter of the cycle, some 0.04 seconds. The confetti emits 18 flakes a second, one
    // every 0.056 seconds, so a flake comes after the colour of the one before it has passed.
    const Gradient colours{{{0, pink},
                            {16000, pink},
                            {16000, yellow},
                            {32000, yellow},
                            {32000, blue},
                            {48000, blue},
                            {48000, green},
                            {65535, green}},
                           {{0, 255}, {65535, 255}}};
    // This curve and the next mirror each other, and a flake's sideways velocity lies between
    // them. The sway is therefore even to both sides; changing one curve alone would make the
    // whole cloud drift.
    const Curve right{{{0, 0, 0, 300}, {0.3f, 45}, {0.6f, -45}, {1, 30}}};
    const Curve left{{{0, 0, 0, -300}, {0.3f, -45}, {0.6f, 45}, {1, -30}}};
    // Each flake begins its tumble somewhere else.
    const Curve firstPhase{{{0, 0, 1, 1}, {1, 1, 1, 1}}};
    // Both phase curves rise by 1 with slope 1, and this one lies a whole turn higher. A flake
    // halfway between them runs from 0.5 to 1.5, so the start differs while the speed of the
    // tumble stays the same.
    const Curve lastPhase{{{0, 1, 1, 1}, {1, 2, 1, 1}}};
    // Sets what rain and poppers have in common. Shape, start speed, lifetime, emission rate and
    // UVModuleCycles are left to the caller, which chains them onto the returned node.
    return parent.child("OParticleSystem")
        .set("position", position(x, y))
        .set("displayFrame", spriteFrame("dialog_confetti_1.png", sheets::common))
        .set("LengthInSec", floatValue(cycle))
        .set("InitialModuleColor", minMaxGradientData({.mode = MinMaxGradient::OneGradient, .max = colours}))
        .set("InitialModuleSize", between(13, 19))
        .set("InitialModuleRotation", between(0, 360))
        .set("RotationModuleEnabled", check(true))
        .set("RotationModuleRate", between(-150, 150))
        .set("VelocityModuleEnabled", check(true))
        .set("VelocityModuleInWorldSpace", check(true))
        .set("VelocityModuleXCurve",
             minMaxCurveData({.mode = MinMaxCurve::BetweenCurves, .max = right, .min = left}))
        .set("VelocityModuleYCurve", climb)
        .set("VelocityModuleZCurve", constant(0))
        .set("UVModuleEnabled", check(true))
        .set("UVModuleMode", integerLabeled(OPX::UVModule::frameNames))
        .set("UVModuleFrameNamePrefix", string("dialog_confetti_"))
        .set("UVModuleFrameStartIndex", integer(1))
        .set("UVModuleFrameEndIndex", integer(12))
        .set("UVModuleCurve",
             minMaxCurveData({.mode = MinMaxCurve::BetweenCurves, .max = lastPhase, .min = firstPhase}));
}

/// Confetti that rains over the tallest and the widest screen without end.
SceneBuilder confetti() {
    constexpr float top = 800;
    // A flake's lifetime, from which the slowest speed follows: 2 * 800 / 7 is about 229 units a
    // second, just enough to fall from 800 to -800. The fastest falls 320 * 7 = 2240 units. Keep
    // this above 5, because at 5 the slowest speed is 320 too and no range is left. It is also the
    // number of tumbles, one each second.
    constexpr float seconds = 7;
    SceneBuilder scene;
    addFlakes(pointRoot(scene), 0, top, between(-320, -2 * top / seconds))
        .set("ShapeModuleType", integerLabeled(OPX::ShapeModule::box))
        .set("ShapeModuleBoxX", floatValue(900))
        .set("InitialModuleSpeed", constant(0))
        .set("InitialModuleLifetime", constant(seconds))
        .set("UVModuleCycles", floatValue(seconds))
        .set("EmissionModuleRate", constant(18));
    return scene;
}

/// Adds a party popper beside the panel, -1 for the left one and 1 for the right one. It fires once each time
/// that the timeline event 1 reaches it.
SceneNode addPopper(const SceneNode& panel, float side) {
    // PlayOnAwake is off so that the popper waits for its event. Looping is off so that it emits
    // for a single cycle: 0.17 seconds at 280 flakes a second make about 47. They leave at 900 to
    // 3200, and the clamp then slows them towards 200. The side mirrors both the place and the
    // tilt.
    return addFlakes(panel, 290 * side, -340, constant(0))
        .set("Rotation3D", floatXYZ(-90, 0, -15 * side))
        .set("PlayOnAwake", check(false))
        .set("Looping", check(false))
        .set("ShapeModuleRadius", floatValue(12))
        .set("ShapeModuleAngle", floatValue(16))
        .set("InitialModuleSpeed", between(900, 3200))
        .set("InitialModuleLifetime", between(2.4f, 4))
        .set("InitialModuleGravityModifier", floatValue(60))
        .set("ClampVelocityModuleEnabled", check(true))
        .set("ClampVelocityModuleMagnitude", constant(200))
        .set("ClampVelocityModuleDampen", floatValue(0.12f))
        .set("ClampVelocityModuleDrag", constant(0))
        .set("SizeModuleEnabled", check(true))
        .set("SizeModuleCurve",
             minMaxCurveData({.mode = MinMaxCurve::OneCurve, .max = {{{0, 1}, {0.85f, 1}, {1, 0}}}}))
        .set("UVModuleCycles", floatValue(4))
        .set("EmissionModuleRate", constant(280));
}

SceneBuilder cheeringJelly() {
    SceneBuilder scene;
    const SceneSequence cheer = addLoop(scene, "cheer", 3.6f);
    scene.autoPlay(cheer);
    addSkeleton(pointRoot(scene), "jelly", 0, 0, 1.08f)
        .animate(cheer, "frame", {{0, skelFrame("jump")}, {1, skelFrame("jump")}, {2, skelFrame("wave")}});
    return scene;
}

/// The timelines of the win dialog for one number of stars.
struct WinTimelines {
    // From 1 to 3. In the vector that addWin fills, the entry for n stars has the index n - 1, and
    // addStar relies on that order.
    int stars;
    SceneSequence in;
    SceneSequence idle;
    SceneSequence out;
};

/// Values of a particle system's "lumoraTimelineEvent".
constexpr int clearAndPlay = 1;
constexpr int clear = 2;

// Must outlast the latest movement: with three stars the last one lands at 1.4 seconds, and its
// burst and the praise both end at 1.95.
constexpr float winEntrance = 2.2f;
constexpr float winIdle = 2.4f;

/// Returns when the star with this number, counted from 1, lands in its place.
float landingTime(int star) {
    // The stars land at 0.7, 1.05 and 1.4 seconds. Praise and poppers use the time of the last
    // star earned, so a change here moves them too.
    return 0.35f + 0.35f * static_cast<float>(star);
}

// Adds a ring and eight sparks that burst from a star as it lands. Their keys go into the
// entrances of the given timelines alone; in others the ring keeps its opacity of 0 and the sparks
// their scale of 0, so neither shows.
void addLandingBurst(const SceneNode& place, const std::vector<WinTimelines>& earned, float start) {
    constexpr int sparkCount = 8;
    constexpr float seconds = 0.55f;
    const SceneNode ring =
        addPicture(place, sheets::effects, "efx_ring.png", 0, 0, 0).set("opacity", byte(0));
    for (const WinTimelines& timelines : earned) {
        ring.animate(timelines.in, "scale",
                     change(start, seconds, scaled(0), scaled(2.8f), EasingType::CubicOut))
            .animate(timelines.in, "opacity", fadeOut(start, seconds));
    }
    for (int i = 0; i < sparkCount; i++) {
        // Each ray is turned 45 degrees further than the last. A spark moves along the y axis of
        // its own ray, from 50 to 170, so the same two positions serve all eight directions.
        const SceneNode ray =
            addGroup(place).set("rotation", degrees(360.0f * static_cast<float>(i) / sparkCount));
        const SceneNode spark =
            addPicture(ray, sheets::effects, "efx_glint.png", 0, 0, 0).set("color", color3(255, 239, 138));
        for (const WinTimelines& timelines : earned) {
            spark
                .animate(timelines.in, "position",
                         change(start, seconds, position(0, 50), position(0, 170), EasingType::CubicOut))
                .animate(timelines.in, "scale", pulse(start, seconds, 0.9f, 0));
        }
    }
}

void addStar(const SceneNode& panel, const std::vector<WinTimelines>& all, int star) {
    constexpr float fall = 0.25f;
    const auto side = static_cast<float>(star - 2);
    const SceneNode place = addGroup(panel, 158 * side, star == 2 ? 205 : 170)
                                .set("rotation", degrees(14 * side))
                                .set("scale", scaled(star == 2 ? 1 : 0.82f));
    addPicture(place, sheets::common, "dialog_star_off.png", 0, 0, half).set("opacity", byte(70));

    // The timelines of wins with at least this many stars. For star 2 the copy starts at index 1
    // and holds those for two and three stars, so a win with one star leaves this place unlit.
    const std::vector<WinTimelines> earned(all.begin() + star - 1, all.end());
    const float landing = landingTime(star);
    const SceneNode lit =
        addPicture(place, sheets::common, "dialog_star_on.png", 0, 0, half).set("opacity", byte(0));
    for (const WinTimelines& timelines : earned) {
        // The star shrinks from 1.6 to its resting size within 0.25 seconds and then bounces. The
        // bounce starts 0.01 seconds late, so that its first key does not share a time with the
        // last key of the fall. The lit star rests at opacity 0, so idle and out must hold it at
        // 255 to keep it in sight.
        lit.animate(timelines.in, "opacity", fadeIn(landing - fall, fall / 2))
            .animate(timelines.in, "scale",
                     change(landing - fall, fall, scaled(1.6f), scaled(half), EasingType::QuadraticIn) +
                         pulse(landing + 0.01f, 0.25f, 0.6f, half))
            .animate(timelines.idle, "opacity", hold(byte(255)))
            .animate(timelines.idle, "scale", pulse(0.2f * static_cast<float>(star), 0.5f, 0.56f, half))
            .animate(timelines.out, "opacity", hold(byte(255)));
    }
    addLandingBurst(place, earned, landing);
}

void addWin(Scenes& scenes) {
    constexpr const char* praise[] = {"win_praise_1", "win_praise_2", "win_praise_3"};
    constexpr float continueY = -290;
    const DialogFrame dialog(scenes, "lyGameWin", "LyGameWin", 780, 20);
    const SceneNode& panel = dialog.panel();
    std::vector<WinTimelines> all;
    // Makes "in1", "idle1" and "out1", and the same for 2 and 3, with each entrance running on
    // into its own idle loop. No autoPlay is called, because the number of stars decides which
    // entrance fits. The loop must finish before addStar is called, since a star needs the
    // timelines of higher wins as well.
    for (int stars = 1; stars <= 3; stars++) {
        const std::string number = std::to_string(stars);
        all.push_back({stars, dialog.addEntrance("in" + number, winEntrance),
                       addLoop(dialog.scene(), "idle" + number, winIdle), dialog.addExit("out" + number)});
        all.back().in.then(all.back().idle);
    }

    addRays(dialog.backdrop(), 0, 180, 3.6f);
    addPicture(panel, sheets::effects, "efx_glow.png", 0, 150, 3.6f).set("color", color3(255, 214, 110));
    dialog.addLevelTitle("orange");
    addScene(panel, "", "win_jelly", 0, -205);
    for (const WinTimelines& timelines : all) {
        // The praise rests at scale 0, so each phrase shows only in its own timelines. It pops in
        // 0.15 seconds after the last star, at 1.55 seconds for three stars. "out" holds it at 1,
        // or it would be gone before the panel.
        addPhrase(panel, titleFont, praise[timelines.stars - 1], 0, 50, 1, 490)
            .set("scale", scaled(0))
            .set("color", color3(255, 226, 80))
            .animate(timelines.in, "scale", popIn(landingTime(timelines.stars) + 0.15f, 0.4f))
            .animate(timelines.idle, "scale", swing(winIdle, 1, scaled(1), scaled(1.06f)))
            .animate(timelines.out, "scale", hold(scaled(1)));
        addStar(panel, all, timelines.stars);
    }
    addScene(panel, "", "win_confetti");
    for (const float side : {-1.0f, 1.0f}) {
        const SceneNode popper = addPopper(panel, side);
        for (const WinTimelines& timelines : all)
            popper.animate(timelines.in, "lumoraTimelineEvent",
                           change(0, landingTime(timelines.stars), timelineInteger(clear),
                                  timelineInteger(clearAndPlay)));
    }
    dialog.addCloseButton("btnClose");
    dialog.addTextButton("btnContinue", "orange", "btn_continue", continueY, 380);
    addScene(panel, "btnEvaluate", "win_btn_rate", 185, -140);
    addHandAndAds(dialog, continueY);
}

SceneBuilder rateButton() {
    SceneBuilder scene;
    const SceneNode button = addButton(pointRoot(scene, "QCoreBtn"), 110, 110);
    addPicture(button, sheets::common, "common_knob_green.png", 0, 0, 0.33f);
    addPicture(button, sheets::common, "dialog_heart.png", 0, 4, 0.26f);
    addPhrase(button, textFont, "btn_rate", 0, -42, 0.56f, 125);
    return scene;
}

// ---- Losing

void addLose(Scenes& scenes) {
    constexpr float retryY = -235;
    constexpr float sigh = 2.6f;
    const DialogFrame dialog(scenes, "lyGameLose", "LyGameLose", 680, 30);
    const SceneSequence idle = addLoop(dialog.scene(), "idle", sigh);
    dialog.scene().autoPlay(dialog.addEntrance("in").then(idle));
    dialog.addExit();
    dialog.addLevelTitle("blue");
    dialog.addCloseButton("btnClose");
    // Anchored at the bottom edge, the jelly sighs without leaving its place: it widens to 0.52
    // while it sinks to 0.47.
    addPicture(dialog.panel(), sheets::common, "dialog_sad_jelly.png", 0, 5, half)
        .set("anchorPoint", point(0.5f, 0))
        .animate(idle, "scale", swing(sigh, 1, scaled(half), scaleLock(0.52f, 0.47f)));
    addPhrase(dialog.panel(), titleFont, "lose_title", 0, -45, 0.8f, 460).set("color", color3(127, 227, 255));
    addNote(dialog.panel(), "lose_cheer", -120, 0.8f);
    dialog.addTextButton("btnRetry", "orange", "btn_try_again", retryY, 380);
    addHandAndAds(dialog, retryY);
}

void addRevive(Scenes& scenes) {
    constexpr float offerSeconds = 8;
    constexpr float barY = -125;
    constexpr float reviveY = -235;
    const DialogFrame dialog(scenes, "lyGameRevive", "QCoreLayer", 680);
    const SceneNode& panel = dialog.panel();
    // The entrance is as long as the offer because the countdown runs on it: the bar is empty
    // exactly when it ends, and the picture swings eight times, once a second.
    const SceneSequence in = dialog.addEntrance("in", offerSeconds);
    dialog.addExit();
    addPicture(panel, sheets::effects, "efx_glow.png", 0, 135, 3.2f).set("color", color3(255, 214, 110));
    addRays(panel, 0, 135, 0.85f);
    dialog.addTitle("revive_title");
    dialog.addCloseButton("btnClose");
    addPicture(panel, sheets::ads, "ads_more_moves.png", 0, 135, half)
        .animate(in, "scale", swing(offerSeconds, 8, scaled(half), scaled(0.54f)));
    addParagraph(panel, noteFont, "revive_offer", 0, -35, 0.8f, 490);

    // The bar shows how long the offer stays open.
    addPicture(panel, sheets::common, "common_bar_track.png", 0, barY, half);
    addPicture(panel, sheets::common, "common_bar_fill.png", -202, barY, 0)
        .set("anchorPoint", point(0, 0.5f))
        .animate(in, "scale", change(0, offerSeconds, scaled(half), scaleLock(0, half)));
    dialog.addTextButton("btnRevive", "green", "btn_watch", reviveY, 380);
    addPicture(panel, sheets::ads, "ads_video.png", -172, reviveY + 46, half).set("rotation", degrees(-12));
}

Scenes levelEnd() {
    Scenes scenes;
    addWin(scenes);
    addLose(scenes);
    addRevive(scenes);
    scenes.emplace("win_confetti", confetti());
    scenes.emplace("win_jelly", cheeringJelly());
    scenes.emplace("win_btn_rate", rateButton());
    return scenes;
}

const SceneSource source(levelEnd);

}  // namespace

}  // namespace content
