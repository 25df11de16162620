#include "content/scenes/Scenes.h"

namespace content {

using namespace lumora;
using namespace lumora::values;

namespace {

constexpr char sheet[] = "img_game_login.plist";

// The durations, in seconds, of the entry animation and of the idle loop that follows it.
constexpr float entry = 1.4f;
constexpr float loop = 8;

// Most frames in the sprite sheet are twice their displayed size.
constexpr float half = 0.5f;

SceneNode addPicture(const SceneNode& parent, const std::string& frame, float x, float y,
                     float scale = half) {
    return parent.child("CCSprite")
        .set("displayFrame", spriteFrame(frame, sheet))
        .set("position", position(x, y))
        .set("scale", scaleLock(scale, scale));
}

SceneNode addText(const SceneNode& parent, const std::string& font, const std::string& string, float x,
                  float y, float scale) {
    return parent.child("CCLabelBMFont")
        .set("fntFile", fntFile(font))
        .set("string", text(string))
        .set("position", position(x, y))
        .set("scale", scaleLock(scale, scale));
}

// Returns keyframes that swing between two values and back, `times` times per idle loop.
std::vector<SceneKeyframe> swing(int times, const SceneValue& oneEnd, const SceneValue& otherEnd) {
    std::vector<SceneKeyframe> keyframes;
    for (int i = 0; i <= 2 * times; i++) {
        const float time = loop * static_cast<float>(i) / static_cast<float>(2 * times);
        keyframes.push_back({time, i % 2 ? otherEnd : oneEnd, EasingType::SineInOut});
    }
    return keyframes;
}

struct Timelines {
    SceneSequence enter;
    SceneSequence idle;
};

void addSky(const SceneNode& root) {
    root.child("CCLayerGradient")
        .set("contentSize", size(100, 100, SizeUnit::Percent, SizeUnit::Percent))
        .set("startColor", color3(70, 42, 186))
        .set("endColor", color3(255, 166, 218))
        .set("startOpacity", byte(255))
        .set("endOpacity", byte(255));
}

void addLand(const SceneNode& stage, const Timelines& timelines) {
    // The rays look the same after a twelfth of a turn, so the loop is seamless.
    addPicture(stage, "login_rays.png", 0, 290, 2)
        .set("opacity", byte(150))
        .animate(timelines.idle, "rotation", {{0, degrees(0)}, {loop, degrees(30)}});
    addPicture(stage, "login_cloud.png", -230, 476, 0.8f)
        .animate(timelines.idle, "position", swing(1, position(-230, 476), position(-180, 470)));
    addPicture(stage, "login_cloud.png", 270, 216, 1)
        .animate(timelines.idle, "position", swing(1, position(270, 216), position(215, 224)));
    addPicture(stage, "login_hills.png", 0, -288, 1);
}

void addFigure(const SceneNode& stage, const Timelines& timelines) {
    constexpr float grown = 1.75f;
    stage.child("SkeletonAnimation")
        .set("dataFile", spineSkel("jelly.skel"))
        .set("atlasFile", spineAtlas("jelly.atlas"))
        .set("position", position(0, -258))
        .set("scale", scaleLock(grown, grown))
        .animate(timelines.enter, "scale",
                 {{0, scaleLock(0, 0)},
                  {0.3f, scaleLock(0, 0), {EasingType::ElasticOut, 0.5f}},
                  {1.3f, scaleLock(grown, grown)}})
        .animate(timelines.enter, "frame", {{0, skelFrame("idle", 0, true)}, {0.4f, skelFrame("jump")}})
        .animate(timelines.idle, "frame",
                 {{0, skelFrame("wave")},
                  {1.6f, skelFrame("idle", 0, true)},
                  {6.4f, skelFrame("jump")},
                  {7.4f, skelFrame("idle", 0, true)}});
}

void addCandies(const SceneNode& stage, const Timelines& timelines) {
    constexpr Point places[] = {{-186, 158}, {192, 146}, {-208, 36}, {206, 22}, {-196, -86}, {198, -100}};
    for (int i = 0; i < 6; i++) {
        const auto [x, y] = places[i];
        const float start = 0.3f + 0.1f * static_cast<float>(i);
        const float lean = i % 2 ? 9 : -9;
        addPicture(stage, "login_candy_" + std::to_string(i + 1) + ".png", x, y)
            .animate(timelines.enter, "scale",
                     {{0, scaleLock(0, 0)},
                      {start, scaleLock(0, 0), EasingType::BackOut},
                      {start + 0.45f, scaleLock(half, half)}})
            .animate(timelines.idle, "position", swing(i % 3 + 1, position(x, y), position(x, y + 18)))
            .animate(timelines.idle, "rotation", swing(i % 2 + 1, degrees(0), degrees(lean)));
    }
}

void addLogo(const SceneNode& stage, const Timelines& timelines) {
    const SceneNode logo =
        stage.child("CCNode")
            .set("position", position(0, 318))
            .animate(timelines.enter, "position",
                     {{0, position(0, 760), EasingType::BounceOut}, {1, position(0, 318)}})
            .animate(timelines.idle, "scale", swing(2, scaleLock(1, 1), scaleLock(1.035f, 1.035f)));
    // Each platform can have its own logo; the sample content uses the same image for both.
    for (const char* name : {"logoIOS", "logoAndroid"})
        addPicture(logo, "login_logo.png", 0, 0, half * 0.96f).member(name, TargetType::DocumentRoot);

    const Point glints[] = {{-188, 62}, {18, 34}, {196, 40}};
    for (int i = 0; i < 3; i++) {
        const float start = 1 + 2.2f * static_cast<float>(i);
        addPicture(logo, "login_glint.png", glints[i].x, glints[i].y, 0)
            .animate(timelines.idle, "scale",
                     {{start, scaleLock(0, 0), EasingType::SineOut},
                      {start + 0.35f, scaleLock(half, half), EasingType::SineIn},
                      {start + 0.7f, scaleLock(0, 0)}})
            .animate(timelines.idle, "rotation", {{start, degrees(0)}, {start + 0.7f, degrees(90)}});
    }
}

void addLoadingBar(const SceneNode& stage) {
    const SceneNode holder = stage.child("CCNode")
                                 .member("loadingNd", TargetType::DocumentRoot)
                                 .set("position", position(0, -352));
    addPicture(holder, "login_bar_track.png", 0, 0);
    addPicture(holder, "login_bar_fill.png", 0, 0).member("sp_progress", TargetType::DocumentRoot);
    addText(holder, "fnt_text.fnt", "Loading...", 0, 52, 0.6f);
}

void addButtonScene(const SceneNode& parent, const std::string& member, const std::string& scene, float x,
                    float y) {
    parent.child("ORVFile")
        .member(member, TargetType::DocumentRoot)
        .set("orvFile", orvFile(scene))
        .set("position", position(x, y));
}

SceneBuilder screen() {
    SceneBuilder scene;
    const Timelines timelines{scene.sequence("enter", entry), scene.sequence("idle", loop)};
    timelines.enter.then(timelines.idle);
    timelines.idle.then(timelines.idle);
    scene.autoPlay(timelines.enter);

    const SceneNode root = scene.root("WylMainLayer")
                               .baseClass("QCoreLayer")
                               .set("contentSize", size(100, 100, SizeUnit::Percent, SizeUnit::Percent));
    addSky(root);
    // Everything else is positioned relative to the centre, whatever the screen's shape. The artwork covers
    // 768 x 1136, and the central 520 x 1020 is visible on every screen.
    const SceneNode stage = root.child("CCNode").set(
        "position",
        position(50, 50, PositionReferenceCorner::BottomLeft, PositionUnit::Percent, PositionUnit::Percent));
    addLand(stage, timelines);
    addFigure(stage, timelines);
    addCandies(stage, timelines);
    addLogo(stage, timelines);
    addLoadingBar(stage);
    const SceneNode play =
        stage.child("CCNode").member("btnNd", TargetType::DocumentRoot).set("position", position(0, -352));
    addButtonScene(play, "btnPlayGuest", "start_btn_play", 0, 0);
    addButtonScene(stage, "btnPrivacyCheck", "start_btn_check", -112, -466);
    addButtonScene(stage, "btnPrivacyLink", "start_btn_privacy", 30, -466);
    return scene;
}

// A button's root has zero size, so its position is the button's centre.
SceneNode buttonRoot(SceneBuilder& scene) {
    return scene.root("QCoreBtn").set("contentSize", size(0, 0));
}

SceneBuilder playButton() {
    SceneBuilder scene;
    const SceneSequence pulse = scene.sequence("pulse", loop / 4);
    pulse.then(pulse);
    scene.autoPlay(pulse);
    const SceneNode breathing =
        buttonRoot(scene).child("CCNode").animate(pulse, "scale",
                                                  {{0, scaleLock(1, 1), EasingType::SineInOut},
                                                   {loop / 8, scaleLock(1.06f, 1.06f), EasingType::SineInOut},
                                                   {loop / 4, scaleLock(1, 1)}});
    const SceneNode button = addButton(breathing, 300, 112);
    addPicture(button, "login_button.png", 0, 0);
    addText(button, "fnt_title.fnt", "Play", 0, 6, 0.8f);
    return scene;
}

SceneBuilder privacyCheck() {
    SceneBuilder scene;
    const SceneSequence checked = scene.sequence("checked", 0.3f);
    const SceneSequence unchecked = scene.sequence("unchecked", 0.15f);
    const SceneNode button = addButton(buttonRoot(scene), 80, 80);
    addPicture(button, "login_check_box.png", 0, 0, half * 0.9f);
    addPicture(button, "login_check_tick.png", 3, 4)
        .animate(checked, "scale", {{0, scaleLock(0, 0), EasingType::BackOut}, {0.3f, scaleLock(half, half)}})
        .animate(unchecked, "scale", {{0, scaleLock(half, half)}, {0.15f, scaleLock(0, 0)}});
    return scene;
}

SceneBuilder privacyLink() {
    SceneBuilder scene;
    const SceneNode button = addButton(buttonRoot(scene), 230, 72);
    addText(button, "fnt_text.fnt", "Privacy policy", 0, 0, 0.6f);
    return scene;
}

}  // namespace

Scenes startScreen() {
    Scenes scenes;
    scenes.emplace("wylMainLayer", screen());
    scenes.emplace("start_btn_play", playButton());
    scenes.emplace("start_btn_check", privacyCheck());
    scenes.emplace("start_btn_privacy", privacyLink());
    return scenes;
}

}  // namespace content
