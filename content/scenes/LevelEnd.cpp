#include <cmath>
#include <numbers>

#include "content/scenes/DialogFrame.h"

// The dialogs at the end of a level.
namespace content {

namespace {

/// Adds what the win and lose dialogs share below their main button, which is at `y`.
void addHandAndAds(const DialogFrame& dialog, float y) {
    addHandPlace(dialog.panel(), "shouzhi_play", 155, y - 5);
    addScene(dialog.panel(), "torvexAds", "TorvexGameOverIconAdLayer", -DialogFrame::width / 2, y - 240);
}

// ---- Winning

/// Returns numbers from 0 to 1 that spread evenly without a visible pattern.
float scatter(int index, float step) {
    return std::fmod(static_cast<float>(index) * step, 1.0f);
}

/// A flake of confetti that keeps tumbling.
SceneNode addFlake(const SceneNode& parent, const SceneSequence& timeline, float seconds, int index) {
    constexpr Colour colours[] = {
        {255, 92, 138}, {255, 220, 31}, {127, 227, 255}, {195, 246, 92}, {215, 155, 255}};
    const Colour& colour = colours[index % std::size(colours)];
    const float lean = 360 * scatter(index, 0.37f);
    return addPicture(parent, sheets::common, "dialog_confetti.png", 0, 0, half)
        .set("color", color3(colour.r, colour.g, colour.b))
        .set("rotation", degrees(0))
        .animate(timeline, "rotation",
                 change(0, seconds, degrees(lean), degrees(lean + (index % 2 ? 720.0f : -720.0f))))
        .animate(timeline, "scale", swing(seconds, 5 + index % 4, scaled(0.6f), scaleLock(0.6f, 0.1f)));
}

/// Confetti that rains over the tallest and the widest screen without end.
SceneBuilder confetti() {
    constexpr float seconds = 6;
    constexpr float top = 800;
    SceneBuilder scene;
    const SceneSequence fall = addLoop(scene, "fall", seconds);
    scene.autoPlay(fall);
    const SceneNode root = pointRoot(scene);
    for (int i = 0; i < 70; i++) {
        // Each flake leaves at the bottom and returns from the top to where it began.
        const float x = 860 * scatter(i, std::numbers::phi_v<float>) - 430;
        const float share = 0.01f + 0.98f * scatter(i, std::numbers::sqrt2_v<float>);
        const SceneValue start = position(x, 2 * top * share - top);
        addFlake(root, fall, seconds, i)
            .animate(fall, "position",
                     {{0, start},
                      {seconds * share, position(x + 60, -top), EasingType::Instant},
                      {seconds * share + 0.01f, position(x - 60, top)},
                      {seconds, start}});
    }
    return scene;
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
    int stars;
    SceneSequence in;
    SceneSequence idle;
    SceneSequence out;
};

constexpr float winEntrance = 2.2f;
constexpr float winIdle = 2.4f;

/// Returns when the star with this number, counted from 1, lands in its place.
float landingTime(int star) {
    return 0.35f + 0.35f * static_cast<float>(star);
}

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

    const std::vector<WinTimelines> earned(all.begin() + star - 1, all.end());
    const float landing = landingTime(star);
    const SceneNode lit =
        addPicture(place, sheets::common, "dialog_star_on.png", 0, 0, half).set("opacity", byte(0));
    for (const WinTimelines& timelines : earned) {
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
    constexpr const char* praise[] = {"Well done!", "Great!", "Perfect!"};
    constexpr float continueY = -290;
    const DialogFrame dialog(scenes, "lyGameWin", "LyGameWin", 780, 20);
    const SceneNode& panel = dialog.panel();
    std::vector<WinTimelines> all;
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
        addText(panel, titleFont, praise[timelines.stars - 1], 0, 50, 0)
            .set("color", color3(255, 226, 80))
            .animate(timelines.in, "scale", popIn(landingTime(timelines.stars) + 0.15f, 0.4f))
            .animate(timelines.idle, "scale", swing(winIdle, 1, scaled(1), scaled(1.06f)))
            .animate(timelines.out, "scale", hold(scaled(1)));
        addStar(panel, all, timelines.stars);
    }
    addScene(panel, "", "win_confetti");
    dialog.addCloseButton("btnClose");
    dialog.addTextButton("btnContinue", "orange", "Continue", continueY, 380);
    addScene(panel, "btnEvaluate", "win_btn_rate", 185, -140);
    addHandAndAds(dialog, continueY);
}

SceneBuilder rateButton() {
    SceneBuilder scene;
    const SceneNode button = addButton(pointRoot(scene, "QCoreBtn"), 110, 110);
    addPicture(button, sheets::common, "common_knob_green.png", 0, 0, 0.33f);
    addPicture(button, sheets::common, "dialog_heart.png", 0, 4, 0.26f);
    addText(button, textFont, "Rate", 0, -42, 0.56f);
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
    addPicture(dialog.panel(), sheets::common, "dialog_sad_jelly.png", 0, 5, half)
        .set("anchorPoint", point(0.5f, 0))
        .animate(idle, "scale", swing(sigh, 1, scaled(half), scaleLock(0.52f, 0.47f)));
    addText(dialog.panel(), titleFont, "Not this time", 0, -45, 0.8f).set("color", color3(127, 227, 255));
    addNote(dialog.panel(), "You can do it!", -120, 0.8f);
    dialog.addTextButton("btnRetry", "orange", "Try again", retryY, 380);
    addHandAndAds(dialog, retryY);
}

void addRevive(Scenes& scenes) {
    constexpr float offerSeconds = 8;
    constexpr float barY = -125;
    constexpr float reviveY = -235;
    const DialogFrame dialog(scenes, "lyGameRevive", "QCoreLayer", 680);
    const SceneNode& panel = dialog.panel();
    const SceneSequence in = dialog.addEntrance("in", offerSeconds);
    dialog.addExit();
    addPicture(panel, sheets::effects, "efx_glow.png", 0, 135, 3.2f).set("color", color3(255, 214, 110));
    addRays(panel, 0, 135, 0.85f);
    dialog.addTitle("Play on?");
    dialog.addCloseButton("btnClose");
    addPicture(panel, sheets::ads, "ads_more_moves.png", 0, 135, half)
        .animate(in, "scale", swing(offerSeconds, 8, scaled(half), scaled(0.54f)));
    addNote(panel, "Watch a video\nfor 8 more moves!", -35, 0.8f);

    // The bar shows how long the offer stays open.
    addPicture(panel, sheets::common, "common_bar_track.png", 0, barY, half);
    addPicture(panel, sheets::common, "common_bar_fill.png", -202, barY, 0)
        .set("anchorPoint", point(0, 0.5f))
        .animate(in, "scale", change(0, offerSeconds, scaled(half), scaleLock(0, half)));
    dialog.addTextButton("btnRevive", "green", "Watch", reviveY, 380);
    addPicture(panel, sheets::ads, "ads_video.png", -160, reviveY + 40, half).set("rotation", degrees(-12));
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
