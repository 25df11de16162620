#pragma once

#include <string>

namespace engine {
class Texture;
}

namespace skeleton {

/// Gives the pages of an atlas their textures.
class TextureLoader {
public:
    virtual ~TextureLoader() = default;

    /// The texture of the picture file, or null. The caller retains what it keeps.
    virtual engine::Texture* load(const std::string& path) = 0;

    /// The one that takes textures from the engine's texture cache.
    static TextureLoader& fromCache();
};

}  // namespace skeleton
