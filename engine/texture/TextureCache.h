#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Image;
class Texture;

/// A cache of textures by file. Main thread only; addImageAsync() decodes images on loader threads.
///
/// A missing image is looked for as ".astc" and ".webp" (see EngineConfig), and then replaced by the default
/// empty image. Loading therefore fails only if the replacement is missing too, or if the file that was found
/// cannot be decoded or uploaded.
class TextureCache {
public:
    TextureCache();
    ~TextureCache();

    /// Returns the file's texture, loading it if it is not cached. The cache owns the texture. Logs a message
    /// and returns null if it cannot be loaded.
    Texture* addImage(const std::string& path);
    /// Loads the textures of several files, which takes less time than one after the other.
    void addImages(const std::vector<std::string>& paths);
    /// Loads the image in the background and passes the texture, or null on failure, to `callback`. The
    /// callback runs once per request, on the main thread and never during this call, even if the image
    /// is already cached.
    void addImageAsync(const std::string& path, std::function<void(Texture*)> callback);
    /// Uploads `image`, caches it under `key` and returns the texture, or null on failure. If the key is
    /// already in use, returns the existing texture instead.
    Texture* addImage(Image* image, const std::string& key);

    /// Returns the cached texture for a full path, a relative file name or a custom key, or null.
    Texture* getTextureForKey(const std::string& key) const;
    /// Reloads the file into its existing texture object, or loads it if it is not cached. Returns
    /// false on failure.
    bool reloadTexture(const std::string& path);

    void removeTexture(Texture* texture);
    /// Removes a texture from the cache. A relative file name is resolved with the current search paths.
    void removeTextureForKey(const std::string& key);
    /// Removes the textures of all files in this folder, a full path that ends in "/", but for those with
    /// `exception` in their names.
    void removeTexturesIn(const std::string& folder, std::string_view exception);
    /// Removes each of the named textures that nothing but the cache retains.
    void checkAndRemoveWithKeys(const std::vector<std::string>& keys);
    /// Removes all textures that nothing but the cache retains.
    void removeUnusedTextures();
    void removeAllTextures();

private:
    struct State;
    // Shared so that a pending load can check, through a weak pointer, whether the cache still exists.
    std::shared_ptr<State> state_;
};

}  // namespace engine
