/*
 * Builds the start screen and the three button scenes that it embeds by name. screen() creates an
 * entry timeline and an idle timeline and passes both to the functions that add the artwork and
 * the logo, which hang their keys on them. The entry plays by itself once, then the idle timeline
 * follows and repeats. Motions therefore have to end the entry where the idle begins, and end the
 * idle where it began.
 */
#include "content/scenes/Scenes.h"

namespace content {

namespace {

// The durations, in seconds, of the entry animation and of the idle loop that follows it.
constexpr float entry = 1.4f;
// Idle motions must be back at their start after this time, or they jump at each repeat. That is
// why the swings get a whole number of rounds.
constexpr float loop = 8;

struct Timelines {
    SceneSequence enter;
    SceneSequence idle;
};

// The gradient takes its size from the root, so it fills a screen of whatever shape, also where
// the artwork does not reach.
void addSky(const SceneNode& root) {
    root.child("CCLayerGradient")
        .set("contentSize", wholeParent())
        .set("startColor", color3(70, 42, 186))
        .set("endColor", color3(255, 166, 218))
        .set("startOpacity", byte(255))
        .set("endOpacity", byte(255));
}

void addLand(const SceneNode& stage, const Timelines& timelines) {
    // The rays look the same after a twelfth of a turn, so the loop is seamless.
    addPicture(stage, sheets::login, "login_rays.png", 0, 290, 2)
        .set("opacity", byte(150))
        .animate(timelines.idle, "rotation", {{0, degrees(0)}, {loop, degrees(30)}});
    // The clouds drift towards each other and back once per loop. The position that a cloud is
    // created with repeats the first value of its swing, so it already stands right during the
    // entry, which does not move it.
    addPicture(stage, sheets::login, "login_cloud.png", -230, 476, 0.8f)
        .animate(timelines.idle, "position", swing(loop, 1, position(-230, 476), position(-180, 470)));
    addPicture(stage, sheets::login, "login_cloud.png", 270, 216, 1)
        .animate(timelines.idle, "position", swing(loop, 1, position(270, 216), position(215, 224)));
    addPicture(stage, sheets::login, "login_hills.png", 0, -288, 1);
}

// The jelly grows from 0.3 to 1.3 seconds, just inside the entry of 1.4. It jumps at 0.4, while it
// is still growing. In the loop it waves until 1.6, idles until 6.4, jumps until 7.4 and idles
// until the loop starts over.
void addFigure(const SceneNode& stage, const Timelines& timelines) {
    constexpr float grown = 1.75f;
    addSkeleton(stage, "jelly", 0, -258, grown)
        .animate(timelines.enter, "scale",
                 change(0.3f, 1, scaled(0), scaled(grown), {EasingType::ElasticOut, 0.5f}))
        .animate(timelines.enter, "frame", {{0, skelFrame("idle", 0, true)}, {0.4f, skelFrame("jump")}})
        .animate(timelines.idle, "frame",
                 {{0, skelFrame("wave")},
                  {1.6f, skelFrame("idle", 0, true)},
                  {6.4f, skelFrame("jump")},
                  {7.4f, skelFrame("idle", 0, true)}});
}

void addCandies(const SceneNode& stage, const Timelines& timelines) {
    // Left and right places alternate, from top to bottom. The loop below and the picture names,
    // which end in 1 to 6, rely on there being six.
    constexpr Point places[] = {{-186, 158}, {192, 146}, {-208, 36}, {206, 22}, {-196, -86}, {198, -100}};
    for (int i = 0; i < 6; i++) {
        const auto [x, y] = places[i];
        // The candies pop in one after another. The last starts at 0.8 and takes 0.45 seconds, so
        // it is done at 1.25, before the entry ends.
        const float start = 0.3f + 0.1f * static_cast<float>(i);
        // Candies on the left have even indices and lean by -9 degrees, those on the right by 9.
        // The rounds per loop differ too, so that neighbours do not move in step: index 4 bobs 4 %
        // 3 + 1 = 2 times and leans 4 % 2 + 1 = 1 time.
        const float lean = i % 2 ? 9 : -9;
        addPicture(stage, sheets::login, "login_candy_" + std::to_string(i + 1) + ".png", x, y, half)
            .animate(timelines.enter, "scale", popIn(start, 0.45f, half))
            .animate(timelines.idle, "position", swing(loop, i % 3 + 1, position(x, y), position(x, y + 18)))
            .animate(timelines.idle, "rotation", swing(loop, i % 2 + 1, degrees(0), degrees(lean)));
    }
}

// The logo drops from 760 to 318 in the first second and bounces there. The glints are its
// children, so they follow its breathing in the idle loop.
void addLogo(const SceneNode& stage, const Timelines& timelines) {
    const SceneNode logo =
        stage.child("CCNode")
            .set("position", position(0, 318))
            .animate(timelines.enter, "position",
                     {{0, position(0, 760), EasingType::BounceOut}, {1, position(0, 318)}})
            .animate(timelines.idle, "scale", swing(loop, 2, scaleLock(1, 1), scaleLock(1.035f, 1.035f)));
    // Each platform can have its own logo; the sample content uses the same image for both.
    for (const char* name : {"logoIOS", "logoAndroid"})
        addPicture(logo, sheets::login, "login_logo.png", 0, 0, half * 0.96f).member(name, ofRoot);

    const Point glints[] = {{-188, 62}, {18, 34}, {196, 40}};
    for (int i = 0; i < 3; i++) {
        // The glints flash in turn, at 1, 3.2 and 5.4 seconds. The last is over at 6.1, well
        // before the loop restarts. They have scale 0 outside their flash, which hides the jump of
        // the rotation back to 0.
        const float start = 1 + 2.2f * static_cast<float>(i);
        addPicture(logo, sheets::login, "login_glint.png", glints[i].x, glints[i].y, 0)
            .animate(timelines.idle, "scale", pulse(start, 0.7f, half, 0))
            .animate(timelines.idle, "rotation", {{start, degrees(0)}, {start + 0.7f, degrees(90)}});
    }
}

// The bar has the same place as the play button's holder in screen(), so the two overlap if both
// are visible. Move them together.
void addLoadingBar(const SceneNode& stage) {
    const SceneNode holder =
        stage.child("CCNode").member("loadingNd", ofRoot).set("position", position(0, -352));
    addPicture(holder, sheets::login, "login_bar_track.png", 0, 0, half);
    addPicture(holder, sheets::login, "login_bar_fill.png", 0, 0, half).member("sp_progress", ofRoot);
    addPhrase(holder, textFont, "loading", 0, 52, 0.6f, 420);
}

SceneBuilder screen() {
    SceneBuilder scene;
    const Timelines timelines{scene.sequence("enter", entry), scene.sequence("idle", loop)};
    // The idle timeline names itself as its successor, which makes it repeat without end.
    timelines.enter.then(timelines.idle);
    timelines.idle.then(timelines.idle);
    scene.autoPlay(timelines.enter);

    const SceneNode root = screenRoot(scene, "WylMainLayer");
    addSky(root);
    // Everything else is positioned relative to a centre, whatever the screen's shape. The artwork covers
    // 768 x 1136 around the screen's own.
    const SceneNode artwork = addGroup(root).set("position", percentOfParent(50, 50));
    // The order of these calls is the order of depth: the hills lie behind the jelly, and the
    // candies in front of it.
    addLand(artwork, timelines);
    addFigure(artwork, timelines);
    addCandies(artwork, timelines);
    // The game places the stage, because it scales this screen as a whole.
    const SceneNode stage = addGroup(root).member("stage", ofRoot).set("position", percentOfParent(50, 50));
    addLogo(stage, timelines);
    addLoadingBar(stage);
    const SceneNode play = stage.child("CCNode").member("btnNd", ofRoot).set("position", position(0, -352));
    addScene(play, "btnPlayGuest", "start_btn_play", 0, 0);
    addScene(stage, "btnPrivacyCheck", "start_btn_check", -112, -466);
    addScene(stage, "btnPrivacyLink", "start_btn_privacy", 30, -466);
    return scene;
}

SceneBuilder playButton() {
    SceneBuilder scene;
    const SceneSequence breathe = addLoop(scene, "pulse", loop / 4);
    scene.autoPlay(breathe);
    // The breathing has a group of its own, between the root and the button, so it does not
    // overwrite a scale that either of them gets. A round takes 8 / 4 = 2 seconds.
    const SceneNode breathing = addGroup(pointRoot(scene, "QCoreBtn"))
                                    .animate(breathe, "scale", swing(loop / 4, 1, scaled(1), scaled(1.06f)));
    const SceneNode button = addButton(breathing, 300, 112);
    addPicture(button, sheets::login, "login_button.png", 0, 0, half);
    addPhrase(button, titleFont, "btn_play", 0, 6, 0.8f, 240);
    return scene;
}

// Neither timeline starts by itself. Until one is played, the tick stands at its full scale.
SceneBuilder privacyCheck() {
    SceneBuilder scene;
    const SceneSequence checked = scene.sequence("checked", 0.3f);
    const SceneSequence unchecked = scene.sequence("unchecked", 0.15f);
    const SceneNode button = addButton(pointRoot(scene, "QCoreBtn"), 80, 80);
    addPicture(button, sheets::login, "login_check_box.png", 0, 0, half * 0.9f);
    addPicture(button, sheets::login, "login_check_tick.png", 3, 4, half)
        .animate(checked, "scale", popIn(0, 0.3f, half))
        .animate(unchecked, "scale", {{0, scaleLock(half, half)}, {0.15f, scaleLock(0, 0)}});
    return scene;
}

SceneBuilder privacyLink() {
    SceneBuilder scene;
    const SceneNode button = addButton(pointRoot(scene, "QCoreBtn"), 230, 80);
    addPhrase(button, textFont, "privacy_policy", 0, 0, 0.6f, 230);
    return scene;
}

// The keys of the three buttons must match the names that screen() passes to addScene.
Scenes startScreen() {
    Scenes scenes;
    scenes.emplace("wylMainLayer", screen());
    scenes.emplace("start_btn_play", playButton());
    scenes.emplace("start_btn_check", privacyCheck());
    scenes.emplace("start_btn_privacy", privacyLink());
    return scenes;
}

const SceneSource source(startScreen);

}  // namespace

}  // namespace content
