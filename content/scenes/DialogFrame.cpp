/*
 * Builds dialogs out of scene nodes, along with the small scenes they embed. The constructor lays
 * down the shade and the panel, and the other methods then hang banners, wells and buttons on the
 * panel or write timelines that move both. Embedded scenes are referred to by name: the close
 * button and the rays are registered once through `source`, whereas text buttons are added to the
 * caller's collection when a dialog first needs them. The methods can be const because they change
 * the scene through references and nodes, not the frame's own fields.
 */
#include "content/scenes/DialogFrame.h"

namespace content {

namespace {

// The shade's opacity at rest, out of 255. Both fades use it too, so the entrance ends and the
// exit begins at exactly the resting look.
constexpr int shadeOpacity = 190;

// Starting at -10% with a size of 120% leaves a margin of a tenth of the screen on every side.
SceneNode addShade(const SceneNode& root) {
    // It is larger than the screen, which may be shaking.
    return root.child("CCLayerColor")
        .member("shade", ofRoot)
        .set("position", percentOfParent(-10, -10))
        .set("contentSize", size(120, 120, SizeUnit::Percent, SizeUnit::Percent))
        .set("color", color3(23, 10, 58))
        .set("opacity", byte(shadeOpacity));
}

/// The size of titles and of the words on buttons.
constexpr float titleScale = 0.73f;

SceneBuilder textButton(const std::string& colour, const std::string& words, float width) {
    constexpr float height = 112;
    constexpr float roundEnd = 110;
    SceneBuilder scene;
    const SceneNode button = addButton(pointRoot(scene, "QCoreBtn"), width, height);
    addNineSlice(button, sheets::common, "common_button_" + colour + ".png", 0, 0, width, height, roundEnd,
                 half);
    // The words may take up the width less 70, which keeps 35 free at either end.
    addPhrase(button, titleFont, words, 0, 7, titleScale, width - 70);
    return scene;
}

SceneBuilder closeButton() {
    SceneBuilder scene;
    addPicture(addButton(pointRoot(scene, "QCoreBtn"), 104, 104), sheets::common, "common_close.png", 0, 0,
               half);
    return scene;
}

SceneBuilder rays() {
    constexpr float seconds = 2.5f;
    SceneBuilder scene;
    const SceneSequence turn = addLoop(scene, "turn", seconds);
    // A full turn takes 12 * 2.5 = 30 seconds. The jump from 30 degrees back to 0 goes unseen only
    // while the picture repeats every 30 degrees.
    scene.autoPlay(turn);
    // The rays look the same after a twelfth of a turn.
    addPicture(pointRoot(scene), sheets::common, "dialog_rays.png")
        .set("color", color3(255, 214, 130))
        .set("rotation", degrees(0))
        .animate(turn, "rotation", change(0, seconds, degrees(0), degrees(30)));
    return scene;
}

SceneBuilder hand() {
    // The hand arrives at 0.4, rests until 0.55 and is back at 1.05, just before the loop restarts
    // from the same position.
    constexpr float seconds = 1.1f;
    constexpr float touch = 0.4f;
    SceneBuilder scene;
    const SceneSequence tap = addLoop(scene, "Init", seconds);
    scene.autoPlay(tap);
    const SceneNode root = pointRoot(scene);
    // The ring has scale 0 until the touch. It then grows from 0.4 to 0.9 and fades from 0.55 to
    // 0.9, so both end together.
    addPicture(root, sheets::effects, "efx_ring.png", 0, 0, 0)
        .set("opacity", byte(255))
        .animate(tap, "scale", change(touch, 0.5f, scaled(0), scaled(1.1f), EasingType::CubicOut))
        .animate(tap, "opacity", fadeOut(touch + 0.15f, 0.35f));
    const SceneValue lifted = position(16, -26);
    // The anchor is a fraction of the picture's size. Turning and scaling happen around that
    // point, so it stays on the target while the hand shrinks.
    addPicture(root, sheets::common, "common_hand.png", 0, 0, half)
        .set("anchorPoint", point(38.0f / 110, 134.0f / 140))
        .set("rotation", degrees(-25))
        .animate(tap, "position",
                 change(0, touch, lifted, position(0, 0), EasingType::SineIn) +
                     change(touch + 0.15f, 0.5f, position(0, 0), lifted, EasingType::SineInOut))
        .animate(tap, "scale", pulse(touch - 0.15f, 0.45f, 0.86f * half, half));
    return scene;
}

Scenes sharedScenes() {
    Scenes scenes;
    scenes.emplace("dialog_btn_close", closeButton());
    scenes.emplace("dialog_rays", rays());
    scenes.emplace("IG_Hand", hand());
    return scenes;
}

const SceneSource source(sharedScenes);

}  // namespace

// The order matters: nodes are added from back to front, the shade before the panel and the
// backdrop before the panel's picture. `scene_` refers to an entry of `scenes`, to which
// addTextButton() adds more, so the collection must keep references valid on insertion, as
// std::map does.
DialogFrame::DialogFrame(Scenes& scenes, const std::string& name, const std::string& className, float height,
                         float y)
    : scenes_(scenes),
      scene_(scenes[name]),
      top_(height / 2),
      root_(screenRoot(scene_, className)),
      shade_(addShade(root_)),
      panel_(addGroup(addStage(root_), 0, y).member("panel", ofRoot).set("scale", scaled(1))),
      backdrop_(addGroup(panel_)) {
    addPanel(panel_, width, height);
}

// The shade is dark after 0.25 seconds, while the panel needs 0.4. A longer `duration` leaves room
// for animations that the caller adds to the returned timeline.
SceneSequence DialogFrame::addEntrance(const std::string& name, float duration) const {
    const SceneSequence timeline = scene_.sequence(name, duration);
    shade_.animate(timeline, "opacity", fadeIn(0, leaveSeconds, shadeOpacity));
    panel_.animate(timeline, "scale", popIn(0, enterSeconds));
    return timeline;
}

SceneSequence DialogFrame::addExit(const std::string& name) const {
    const SceneSequence timeline = scene_.sequence(name, leaveSeconds);
    shade_.animate(timeline, "opacity", fadeOut(0, leaveSeconds, shadeOpacity));
    panel_.animate(timeline, "scale", popOut(0, leaveSeconds));
    return timeline;
}

void DialogFrame::addMotion() const {
    scene_.autoPlay(addEntrance("in"));
    addExit();
}

// `top_` is half the panel's height, so the banner's origin lies on the upper edge. Being a child
// of the panel, it moves along.
SceneNode DialogFrame::addBanner(const std::string& colour) const {
    const SceneNode banner = addGroup(panel_, 0, top_);
    addPicture(banner, sheets::common, "common_banner_" + colour + ".png", 0, -8, half);
    return banner;
}

void DialogFrame::addTitle(const std::string& words, const std::string& colour) const {
    addPhrase(addBanner(colour), titleFont, words, 0, 6, titleScale, 330);
}

void DialogFrame::addLevelTitle(const std::string& colour) const {
    // Two lines stay centred however many digits the number has.
    const SceneNode banner = addBanner(colour);
    addPhrase(banner, textFont, "level_title", 0, 36, 0.6f, 320);
    addText(banner, titleFont, "1", 0, -8, 0.86f).member("lbLevel", ofRoot);
}

void DialogFrame::addCloseButton(const std::string& member) const {
    addScene(panel_, member, "dialog_btn_close", width / 2 - 22, top_ - 22);
}

void DialogFrame::addWell(float y, float height) const {
    constexpr float corner = 72;
    addNineSlice(panel_, sheets::common, "common_well.png", 0, y, width - 80, height, corner, half);
}

// The name holds everything the button's look depends on, for instance "dialog_WORDS_green_340".
// Equal buttons thus share one scene, as emplace() keeps the first. Widths are cut to whole
// numbers in the name, so 340 and 340.5 would share one too.
SceneNode DialogFrame::addTextButton(const std::string& member, const std::string& colour,
                                     const std::string& words, float y, float buttonWidth) const {
    const std::string name =
        "dialog_" + words + "_" + colour + "_" + std::to_string(static_cast<int>(buttonWidth));
    scenes_.emplace(name, textButton(colour, words, buttonWidth));
    return addScene(panel_, member, name, 0, y);
}

void addPanel(const SceneNode& parent, float width, float height) {
    constexpr float corner = 130;
    addNineSlice(parent, sheets::common, "common_panel.png", 0, 0, width, height, corner, half);
}

SceneNode addNote(const SceneNode& parent, const std::string& words, float y, float scale, float width) {
    return addPhrase(parent, noteFont, words, 0, y, scale, width);
}

// The outer node carries the position and is hidden, which hides the inner one as well until the
// outer is made visible.
void addHandPlace(const SceneNode& parent, const std::string& placeholder, float x, float y) {
    addGroup(parent, x, y)
        .member("nd_" + placeholder, ofRoot)
        .set("visible", check(false))
        .child("QCoreLayer")
        .member(placeholder, ofRoot)
        .set("contentSize", size(0, 0));
}

// The scale belongs to the embedding node, so it doesn't disturb the rotation, which plays inside
// the embedded scene.
SceneNode addRays(const SceneNode& parent, float x, float y, float scale) {
    return addScene(parent, "", "dialog_rays", x, y).set("scale", scaled(scale));
}

}  // namespace content
