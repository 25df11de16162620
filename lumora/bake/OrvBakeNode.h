#pragma once

#include <string>

#include "engine/scene/Node.h"

namespace engine {
class Texture;
}

/// A point in time in a baked animation.
struct OrvBakeNodeFrame {
    std::string animation;
    float time = 0;
    bool loop = false;
};

/// A node for skeleton animations that were baked into frames. Playback is not implemented yet: the node
/// draws nothing, and a message is logged once.
class OrvBakeNode : public engine::Node {
public:
    static OrvBakeNode* create();
    bool init() override;

    void setTexture(engine::Texture* /*texture*/) {}
    void setBakeDataFile(const std::string& /*path*/) {}
    /// Sets the frame to show; an empty animation name stops playback. Not implemented yet.
    void setBakeFrame(const OrvBakeNodeFrame& /*frame*/) {}
    void playAnimation(const std::string& /*name*/, bool /*loop*/, float /*speed*/) {}
};
