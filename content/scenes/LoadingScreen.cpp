/*
 * Builds the scene "lyGameLoading": a curtain of icing that comes down over the screen and a tip
 * that pops up in front of it. loadingScreen() creates the timelines "in" and "out" and passes
 * both to addCurtain() and addTip(), so that the two parts move on the same clock. The SceneSource
 * at the end receives this function.
 */
#include "content/scenes/DialogFrame.h"

namespace content {

namespace {

// Both timelines last this long, and the motions below are cut to end within it.
constexpr float seconds = 0.45f;

SceneNode addLoadingPicture(const SceneNode& parent, const std::string& name, float x, float y, float scale) {
    return addPicture(parent, sheets::loading, "loading_" + name + ".png", x, y, scale);
}

/// Adds the icing that runs down over the screen and is drawn up again. Its origin is its lower edge.
void addCurtain(const SceneNode& root, const SceneSequence& in, const SceneSequence& out) {
    // In percent of the screen's height: the raised lower edge waits 12 percent above the top,
    // which leaves room for the drips that hang below it.
    constexpr float raised = 112;
    const SceneNode curtain = addGroup(root)
                                  .member("bgNdDown", ofRoot)
                                  .set("contentSize", wholeParent())
                                  .set("position", percentOfParent(0, raised));
    curtain
        .animate(in, "position",
                 change(0, seconds - 0.05f, position(0, raised), position(0, 0), EasingType::SineOut))
        .animate(out, "position",
                 change(0.1f, seconds - 0.1f, position(0, 0), position(0, raised), EasingType::SineIn));
    // The pictures are large enough for a screen of 1024 x 1664 points.
    addLoadingPicture(curtain, "icing", 0, 0, 16)
        .member("spBg", ofRoot)
        .set("anchorPoint", point(0.5f, 0.01f))
        .set("position", percentOfParent(50, 0));
    addLoadingPicture(curtain, "drips", 0, 0, 1)
        .set("anchorPoint", point(0.5f, 1))
        .set("position", percentOfParent(50, 0));
}

void addTip(const SceneNode& root, const SceneSequence& in, const SceneSequence& out) {
    const SceneNode stage = addGroup(addStage(root).member("bgNdUp", ofRoot));
    // The tip grows from 0.15 s to 0.45 s, behind the falling curtain's start. On the way out it
    // is gone at 0.22 s, while the curtain begins to rise at 0.1 s.
    stage.animate(in, "scale", popIn(0.15f, seconds - 0.15f)).animate(out, "scale", popOut(0, 0.22f));
    addPicture(stage, sheets::common, "dialog_rays.png", 0, 60, 1.7f);
    addSkeleton(stage, "jelly", 0, 134, 1.1f).animate(in, "frame", hold(skelFrame("wave")));
    addPanel(stage, 480, 290);
    addLoadingPicture(stage, "1", 0, 4, 0.6f).member("spTip", ofRoot);
    addPhrase(stage, titleFont, "loading", 0, -220, 0.7f, 480);
}

Scenes loadingScreen() {
    SceneBuilder scene;
    const SceneSequence in = scene.sequence("in", seconds);
    const SceneSequence out = scene.sequence("out", seconds);
    const SceneNode root = screenRoot(scene, "WylLoading");
    addCurtain(root, in, out);
    addTip(root, in, out);

    Scenes scenes;
    scenes.emplace("lyGameLoading", std::move(scene));
    return scenes;
}

const SceneSource source(loadingScreen);

}  // namespace

}  // namespace content
