#include "content/scenes/Scenes.h"

namespace content {

namespace {

constexpr float iconSize = 120;

/// Adds a scene that is an empty frame, which the ads fill.
SceneNode addFrame(Scenes& scenes, const std::string& className, const std::string& member, float width) {
    const SceneNode root = pointRoot(scenes[className], className).set("contentSize", size(width, iconSize));
    root.child("CCNode").member(member, ofRoot).set("contentSize", size(width, iconSize));
    return root;
}

Scenes houseAds() {
    Scenes scenes;
    addFrame(scenes, "TorvexMapIconAdLayer", "nodeIconAd", iconSize)
        .child("CCControlButton")
        .member("btnOpen", ofRoot)
        .set("preferedSize", size(iconSize, iconSize));
    addFrame(scenes, "TorvexGameOverIconAdLayer", "nodeSlide", 560);
    addFrame(scenes, "TorvexGameOverIconAdCell", "nodeIconAd", iconSize);
    return scenes;
}

const SceneSource source(houseAds);

}  // namespace

}  // namespace content
