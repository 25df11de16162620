#include "content/scenes/Scenes.h"

namespace content {

namespace {

/// Adds the jelly that seems to speak the text.
void addSpeaker(SceneBuilder& scene, const SceneNode& note) {
    const SceneSequence talk = addLoop(scene, "talk", 6.4f);
    scene.autoPlay(talk);
    addSkeleton(note, "jelly", -216, -80, 0.84f)
        .animate(talk, "frame", {{0, skelFrame("wave")}, {1.6f, skelFrame("idle", 0, true)}});
}

/// Adds a strip in the colour of the letters' outline, which keeps the line on it readable in front of the
/// board.
void addContinueStrip(const SceneNode& note) {
    const SceneNode strip = addGroup(note, 0, -126).member("continue_node", ofRoot);
    addNineSlice(strip, sheets::common, "common_well.png", 0, 0, 540, 60, 72, 0.4f)
        .set("color", color3(78, 184, 30));
    addGroup(strip).member("label_node2", ofRoot);
}

Scenes tutorialScenes() {
    // The note hangs below the place that a step gives it, which keeps it clear of the lit cells and the
    // hand.
    constexpr float drop = 90;
    Scenes scenes;
    SceneBuilder& scene = scenes["lyTutorial"];
    const SceneNode note = addGroup(addGroup(screenRoot(scene)).member("root_node", ofRoot), 0, -drop);
    addNineSlice(note, sheets::level, "tutorial_note.png", 0, 0, 512, 170, 48).member("scaleSprite", ofRoot);
    addSpeaker(scene, note);
    addGroup(note, 48, 3).member("label_node", ofRoot);
    addContinueStrip(note);
    return scenes;
}

const SceneSource source(tutorialScenes);

}  // namespace

}  // namespace content
