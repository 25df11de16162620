#pragma once

#include <string>

#include "engine/scene/Node.h"

namespace engine {
class Texture;
}

/// A place in a baked animation.
struct OrvBakeNodeFrame {
    std::string animation;
    float time = 0;
    bool loop = false;
};

/// Shows skeletons that were baked into frames. It cannot play them yet, which the log says once, and draws
/// nothing.
class OrvBakeNode : public engine::Node {
public:
    static OrvBakeNode* create();
    bool init() override;

    void setTexture(engine::Texture* /*texture*/) {}
    void setBakeDataFile(const std::string& /*path*/) {}
    /// Without a name it stops playing.
    void setBakeFrame(const OrvBakeNodeFrame& /*frame*/) {}
    void playAnimation(const std::string& /*name*/, bool /*loop*/, float /*speed*/) {}
};
