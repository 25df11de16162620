#pragma once

#include <string>

#include "engine/scene/Node.h"

/// The animated icon of a house ad.
class TorvexIconLayer : public engine::Node {
public:
    /// Reads the icon's scene. Its sprite sheet must be loaded. Returns a node owned by the release pool, or
    /// null if the scene cannot be read.
    static TorvexIconLayer* Layer(const std::string& ccbiPath);

    /// Adds the icon to a frame, cut to the frame's rectangle and as wide as it, and plays its opening.
    void toParentLayer(engine::Node* parent);
};
