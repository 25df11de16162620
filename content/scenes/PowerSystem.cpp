#include "content/scenes/DialogFrame.h"

// What the map shows while the power system is on: fruits, which a mixer turns into lives.
namespace content {

namespace {

SceneNode addPowerPicture(const SceneNode& parent, const std::string& name, float x, float y,
                          float scale = 1) {
    return addPicture(parent, sheets::loose, "power_" + name + ".png", x, y, scale);
}

// ---- The power screen

/// How long the game lets the mixer run.
constexpr float mixingSeconds = 4;

// The game shrinks the fruits from their full size, so the mixer and all around it are placed in the pixels
// of their pictures, on a node that has half their size.
constexpr float mixerY = -224;

/// Adds the mixer. The game puts "boxNode" behind the fruits while they fly, and before them when they drop.
void addMixer(const SceneNode& stage, const SceneSequence& in) {
    addPowerPicture(stage, "mixer_back", 0, mixerY);
    addPicture(stage, sheets::effects, "efx_glow.png", 0, mixerY + 80, 3.2f).member("powerBornPos", ofRoot);

    // The base hides the juice until it rises, and when it has become a life.
    const SceneValue full = position(0, mixerY), empty = position(0, mixerY - 200);
    addPowerPicture(stage, "mixer_juice", 0, mixerY)
        .set("position", empty)
        .animate(in, "position",
                 change(1.2f, 1.6f, empty, full, EasingType::SineInOut) +
                     change(mixingSeconds - 0.5f, 0.5f, full, empty, EasingType::SineIn));
    // The life grows while it flies to the counter.
    const SceneNode life = addGroup(stage, 0, mixerY).member("powerBornNode", ofRoot).set("scale", scaled(0));
    addPicture(life, sheets::common, "dialog_heart.png");
    addPowerPicture(addGroup(stage, 0, mixerY).member("boxNode", ofRoot), "mixer_front", 0, 0);
}

void addFruits(const SceneNode& stage) {
    struct Fruit {
        const char* colour;
        Point place;
        /// Where it drops from, beside the middle of the mixer.
        float dropX;
    };
    // If there are fewer than five, the last ones are missing.
    const Fruit fruits[] = {{"red", {0, 344}, 0},
                            {"yellow", {-212, 286}, -50},
                            {"blue", {212, 286}, 50},
                            {"purple", {-366, 120}, -84},
                            {"orange", {366, 120}, 84}};
    int number = 0;
    for (const auto& [colour, place, dropX] : fruits) {
        const std::string suffix = std::to_string(++number);
        addPowerPicture(stage, std::string("fruit_") + colour, place.x, place.y)
            .member("fruit" + suffix, ofRoot);
        addGroup(stage, dropX, 190).member("fruitTargetPos" + suffix, ofRoot);
    }
    addGroup(stage, 0, mixerY).member("fruitTargetPos", ofRoot);
}

void addPowerScreen(Scenes& scenes) {
    constexpr float livesY = 292;
    constexpr float barY = -320;
    constexpr float closeY = -425;
    const DialogFrame dialog(scenes, "lyPower", "LyPower", 820);
    const SceneNode& panel = dialog.panel();
    addRays(addGroup(dialog.backdrop()).member("imgBg", ofRoot), 0, 0, 3.6f);
    dialog.addTitle("power_title");
    dialog.addWell(-20, 500);
    addRays(panel, 0, 0, 0.9f);
    addPicture(panel, sheets::common, "dialog_heart.png", 0, livesY, half).member("powerTargetPos", ofRoot);
    addText(panel, titleFont, "5", 0, livesY + 6, 0.8f).member("lbPowerNum", ofRoot);
    addPicture(panel, sheets::common, "common_bar_track.png", 0, barY, half);
    addPicture(panel, sheets::common, "common_bar_fill.png", 0, barY, half).member("spTimeProgress", ofRoot);
    // The button appears at the end, so it hangs over the edge, where it leaves no gap.
    dialog.addTextButton("btnClose", "orange", "btn_continue", closeY, 380);
    addGroup(panel, 150, closeY).member("guideNodeClose", ofRoot);
    for (const char* name : {"guideNodeSpeed", "adsNode"})
        addGroup(panel).member(name, ofRoot);

    // The first fruit takes off at once. Its way cannot be measured on a panel that has no size yet.
    const SceneSequence in = dialog.addEntrance("in", mixingSeconds);
    dialog.scene().sequence("static", 0);
    const SceneNode stage = addStage(dialog.root()).set("scale", scaled(half));
    stage.animate(in, "scale",
                  change(0, DialogFrame::enterSeconds, scaled(0.02f), scaled(half), EasingType::BackOut));
    addMixer(stage, in);
    addFruits(stage);
}

// ---- On the map

/// Tells about the fruits before the power screen opens for the first time.
SceneBuilder tip() {
    constexpr float readingTime = 3.5f;
    SceneBuilder scene;
    const SceneSequence in = scene.sequence("in", readingTime);
    // It leaves the new level in the middle of the screen uncovered.
    const SceneNode notice = addGroup(addStage(screenRoot(scene)), 0, -280);
    notice.animate(in, "scale", popIn(0, 0.3f) + popOut(readingTime - 0.25f, 0.25f));
    addPanel(notice, 520, 400);
    addRays(notice, 0, 70, 0.5f);
    addPowerPicture(notice, "fruit_yellow", -92, 62, 0.38f);
    addPowerPicture(notice, "fruit_blue", 92, 62, 0.38f);
    addPowerPicture(notice, "fruit_red", 0, 78, 0.6f);
    addParagraph(notice, noteFont, "power_tip", 0, -80, 0.75f, 460);
    return scene;
}

SceneBuilder widget() {
    constexpr float sway = 2.4f;
    SceneBuilder scene;
    const SceneSequence idle = addLoop(scene, "idle", sway);
    scene.autoPlay(idle);
    const SceneNode root = pointRoot(scene, "IG_MapPower");
    constexpr float border = 130;
    addNineSlice(root, sheets::common, "common_panel.png", 0, 0, 92, 92, border, 0.33f);
    // The map has this widget even while the system is off, so its picture is on the map's sheet.
    addPicture(root, sheets::loading, "map_power.png", 0, 1, half)
        .set("rotation", degrees(0))
        .animate(idle, "rotation", swing(sway, 1, degrees(-8), degrees(8)));
    return scene;
}

Scenes powerSystem() {
    Scenes scenes;
    addPowerScreen(scenes);
    scenes.emplace("lyMapTip", tip());
    scenes.emplace("IG_MapPower", widget());
    return scenes;
}

const SceneSource source(powerSystem);

}  // namespace

}  // namespace content
