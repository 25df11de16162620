#include "content/scenes/Scenes.h"

namespace content {

namespace {

/// The developer's overlay that counts what is alive. It leaves the touches to the screen below it.
Scenes instanceCounter() {
    constexpr float width = 216, height = 132, line = 24;
    Scenes scenes;
    SceneBuilder& scene = scenes["lyMemCheck"];
    const SceneNode plate = addSafeArea(screenRoot(scene, "LyMemCheck"))
                                .child("CCLayerColor")
                                .set("contentSize", size(width, height))
                                .set("position", position(6, 6))
                                .set("color", color3(23, 10, 58))
                                .set("opacity", byte(190));
    // The game writes into all labels but the first, which is the heading.
    float y = height - 18;
    for (const char* name :
         {"lb_GameSprite", "lb_QCoreLayer", "lb_GameCandy", "lb_EfxCandyDie", "lb_GameBoost"}) {
        addText(plate, textFont, "Alive:", 10, y, 0.36f)
            .set("anchorPoint", point(0, 0.5f))
            .member(name, ofRoot);
        y -= line;
    }
    return scenes;
}

const SceneSource source(instanceCounter);

}  // namespace

}  // namespace content
