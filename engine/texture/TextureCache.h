#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Image;
class Texture;

/// Textures by file. Main thread only; pictures are decoded on loader threads on request.
///
/// A picture that is not found is tried as ".astc" and ".webp" (see EngineConfig) and then replaced by the
/// default empty picture, so null means that the replacement is missing too.
class TextureCache {
public:
    TextureCache();
    ~TextureCache();

    /// The texture of the file, loaded when absent; null, with a log line, when there is none. Owned by the
    /// cache.
    Texture* addImage(const std::string& path);
    /// Calls back on the main thread, once a request and never inside this call, also for a failed or already
    /// cached picture.
    void addImageAsync(const std::string& path, std::function<void(Texture*)> callback);
    /// Uploads `image` under `key`, unless the key is taken: then that texture answers.
    Texture* addImage(Image* image, const std::string& key);

    /// The cached texture under a full path, a bare name or a key; null when absent.
    Texture* getTextureForKey(const std::string& key) const;
    /// Loads the file's picture again into the same texture object, or loads it when absent.
    bool reloadTexture(const std::string& path);

    void removeTexture(Texture* texture);
    /// A bare name is resolved through the search paths of this moment.
    void removeTextureForKey(const std::string& key);
    /// Removes those of the textures that only the cache still holds.
    void checkAndRemoveWithKeys(const std::vector<std::string>& keys);
    void removeAllTextures();

private:
    struct State;
    // Pictures on their way from a loader thread look whether the cache still lives.
    std::shared_ptr<State> state_;
};

}  // namespace engine
