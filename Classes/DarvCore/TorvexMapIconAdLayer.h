#pragma once

#include "Classes/DarvCore/SceneClassLoader.h"
#include "engine/scene/Layer.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"

/// The icon of a house ad on the map; a tap opens the ad. Each time it enters the scene it shows the next
/// ad's icon, or hides if there is none.
class TorvexMapIconAdLayer : public engine::Layer, public AdScene {
public:
    /// Returns an icon owned by the release pool, or null if its scene cannot be read. The map's own scene
    /// embeds one instead.
    static TorvexMapIconAdLayer* Layer();

    TorvexMapIconAdLayer() : AdScene{"btnOpen", "nodeIconAd"} {}

    void onNodeLoaded(engine::Node* root, lumora::NodeLoader* loader) override;
    void onEnter() override;

private:
    void listenToTouches();
};

class TorvexMapIconAdLayerLoader : public SceneClassLoader<TorvexMapIconAdLayer> {};
