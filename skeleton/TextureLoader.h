#pragma once

#include <string>

namespace engine {
class Texture;
}

namespace skeleton {

/// Loads the textures of an atlas's pages.
class TextureLoader {
public:
    virtual ~TextureLoader() = default;

    /// Returns the texture for an image file, or null if it cannot be loaded. The caller must retain the
    /// texture to keep it.
    virtual engine::Texture* load(const std::string& path) = 0;

    /// Returns the shared loader that uses the engine's texture cache.
    static TextureLoader& fromCache();
};

}  // namespace skeleton
