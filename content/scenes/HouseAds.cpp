#include "content/scenes/Scenes.h"

namespace content {

namespace {

constexpr float iconSize = 120;
/// The room on either side of an icon in the strip, which shows four at once.
constexpr float iconMargin = 10;

/// Adds a scene that is an empty frame, which the ads fill.
SceneNode addFrame(Scenes& scenes, const std::string& className, const std::string& member, float width,
                   float margin = 0) {
    const SceneNode root =
        pointRoot(scenes[className], className).set("contentSize", size(width + 2 * margin, iconSize));
    root.child("CCNode")
        .member(member, ofRoot)
        .set("contentSize", size(width, iconSize))
        .set("position", position(margin, 0));
    return root;
}

Scenes houseAds() {
    Scenes scenes;
    addFrame(scenes, "TorvexMapIconAdLayer", "nodeIconAd", iconSize)
        .child("CCControlButton")
        .member("btnOpen", ofRoot)
        .set("preferedSize", size(iconSize, iconSize));
    addFrame(scenes, "TorvexGameOverIconAdLayer", "nodeSlide", 4 * (iconSize + 2 * iconMargin));
    addFrame(scenes, "TorvexGameOverIconAdCell", "nodeIconAd", iconSize, iconMargin);
    return scenes;
}

const SceneSource source(houseAds);

}  // namespace

}  // namespace content
