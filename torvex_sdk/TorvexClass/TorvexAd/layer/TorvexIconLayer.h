#pragma once

#include <string>

#include "engine/scene/Node.h"
#include "lumora/loaders/NodeLoader.h"

/// The animated icon of a house ad. It plays its opening whenever it enters the scene.
class TorvexIconLayer : public engine::Node {
public:
    static TorvexIconLayer* create();
    /// Reads the icon's scene. Its sprite sheet must be loaded. Returns a node owned by the release pool, or
    /// null if the scene cannot be read.
    static TorvexIconLayer* Layer(const std::string& ccbiPath);

    /// Adds the icon to a frame, cut to the frame's rectangle and as wide as it.
    void toParentLayer(engine::Node* parent);

    void onEnter() override;
};

class TorvexIconLayerLoader : public lumora::LoaderOf<TorvexIconLayer> {};
