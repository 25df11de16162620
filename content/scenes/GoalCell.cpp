/*
 * Describes one goal of a level: a picture with a glow behind it and a count below. Three
 * timelines move these parts: "enable" pops the figure in, "collect" flashes the glow, and
 * "finish" flashes it wider, rocks the picture and pops the count.
 */
#include "content/scenes/Scenes.h"

namespace content {

namespace {

SceneBuilder goalCell() {
    SceneBuilder scene;
    const SceneSequence enable = scene.sequence("enable", 0.4f);
    const SceneSequence collect = scene.sequence("collect", 0.3f);
    const SceneSequence finish = scene.sequence("finish", 0.6f);
    const SceneNode root = pointRoot(scene, "CellGoal");
    const SceneNode figure =
        addGroup(root, 0, 13).set("scale", scaled(1)).animate(enable, "scale", popIn(0, 0.4f));
    addPicture(figure, sheets::effects, "efx_glow.png", 0, 0, 0)
        .set("color", color3(255, 220, 90))
        .animate(collect, "scale", pulse(0, 0.3f, 1.1f, 0))
        .animate(finish, "scale", pulse(0, 0.6f, 1.7f, 0));
    addPicture(figure, sheets::level, "goal_nor_yellow.png", 0, 0, 0.87f)
        .member("spGoal", ofRoot)
        .set("rotation", degrees(0))
        .animate(finish, "rotation", swing(0.6f, 2, degrees(0), degrees(14)));
    // LevelScreen.cpp repeats this drop of 33 as goalCountDrop and the text size 0.48 to lay its
    // own counts in the same places. Change them together.
    const SceneNode count = addGroup(root, 0, -33).member("lbroot", ofRoot).set("scale", scaled(1));
    count.animate(finish, "scale", popIn(0, 0.4f));
    addText(count, titleFont, "0", 0, 0, 0.48f).member("lbGoal", ofRoot);
    return scene;
}

Scenes goalScenes() {
    Scenes scenes;
    scenes.emplace("IG_CellGoal", goalCell());
    return scenes;
}

const SceneSource source(goalScenes);

}  // namespace

}  // namespace content
