/*
 * Builds one scene for each booster icon, where a single name picks both the scene's key and its
 * picture's frame.
 */
#include "content/scenes/Scenes.h"

namespace content {

namespace {

/// Each icon is 240 wide.
Scenes boosterIcons() {
    Scenes scenes;
    // At a scale of 2/3, a width of 240 calls for a frame 360 wide.
    for (const std::string name :
         {"Single", "Hor", "Ver", "Change", "SameColor", "BigBoom", "Xcross", "Reroll"})
        addPicture(pointRoot(scenes["Boost_" + name]), sheets::boosters, "boost_icon_" + name + ".png", 0, 0,
                   2.0f / 3);
    return scenes;
}

const SceneSource source(boosterIcons);

}  // namespace

}  // namespace content
