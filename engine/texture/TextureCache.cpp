/*
 * Keeps textures in a table by full path or custom key and loads those that are not there yet.
 * findPicture() turns a requested path into the file that is really used, and that file is the
 * key, so different names for one file share a texture. addImage() decodes and uploads at once;
 * addImageAsync() decodes on a loader thread, and deliver() then uploads on the main thread and
 * runs the waiting callbacks. The table holds one reference to each texture, so a reference count
 * of 1 means that nobody else uses it.
 */
#include "engine/texture/TextureCache.h"

#include <array>
#include <string_view>
#include <unordered_map>

#include "engine/app/MainThread.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/RefPtr.h"
#include "engine/files/FailedFiles.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/WorkerThread.h"
#include "engine/texture/DecodeImages.h"
#include "engine/texture/Image.h"
#include "engine/texture/Texture.h"

namespace engine {

namespace {

constexpr std::string_view nameWithoutReplacement = "(null).tiff";

std::string withExtension(const std::string& path, const char* extension) {
    // Searching for both characters finds a dot only in the file name: "a/b.png" becomes
    // "a/b.webp", but "a.b/c" becomes "a.b/c.webp".
    const size_t dot = path.find_last_of("./");
    return (dot == std::string::npos || path[dot] == '/' ? path : path.substr(0, dot)) + extension;
}

// Returns the full path of the image or its replacement, or "" if all of them are missing.
std::string findPicture(const std::string& path) {
    const FileUtils* files = FileUtils::getInstance();
    std::string found = files->fullPathForFilename(path);
    // A folder of that name counts as missing, so the search goes on.
    if (!found.empty() && !files->isRegularFile(found))
        found.clear();
    if (found.empty() && EngineConfig::isPictureReplaceAstc())
        found = files->fullPathForFilename(withExtension(path, ".astc"));
    if (found.empty() && EngineConfig::isPictureReplaceWebp())
        found = files->fullPathForFilename(withExtension(path, ".webp"));
    if (!found.empty())
        return found;

    const std::string replacement = EngineConfig::getDefaultEmptyPic();
    // This ends the recursion below. The replacement is looked for in the same way, and if it is
    // missing too, the path equals the replacement and the result is "".
    if (replacement.empty() || path == replacement || path == nameWithoutReplacement)
        return {};
    return findPicture(replacement);
}

// Returns an empty image if the file is missing or damaged.
RefPtr<Image> decode(const std::string& file) {
    RefPtr<Image> image = adopt(new Image());
    // The result can be ignored, because initWithImage() refuses an image without data and store()
    // then returns null.
    image->initWithImageFile(file);
    return image;
}

}  // namespace

struct TextureCache::State {
    using Callback = std::function<void(Texture*)>;

    // Returns the texture cached under exactly this key, or null.
    Texture* find(const std::string& key) const;
    Texture* store(const std::string& key, const Image* image);
    void deliver(const std::string& path, const Image* image);
    // Returns the thread that should decode the next image.
    WorkerThread& nextLoader() {
        // With two threads the counter gives loaders 1, 0, 1, 0 and so on. Otherwise loader 0
        // decodes everything.
        return loaders[EngineConfig::isAddImageAsyncWith2Threads() ? ++picturesLoaded % loaders.size() : 0];
    }

    std::unordered_map<std::string, RefPtr<Texture>> textures;
    // Pending callbacks by full path, so that each file is decoded only once.
    std::unordered_map<std::string, std::vector<Callback>> waiting;
    std::array<WorkerThread, 2> loaders;
    size_t picturesLoaded = 0;
};

Texture* TextureCache::State::find(const std::string& key) const {
    const auto found = textures.find(key);
    return found == textures.end() ? nullptr : found->second.get();
}

// Leaves the table unchanged if the upload fails. An existing entry would be replaced and its
// texture released, so both addImage() methods and deliver() call find() first.
Texture* TextureCache::State::store(const std::string& key, const Image* image) {
    const RefPtr<Texture> texture = adopt(new Texture());
    if (!texture->initWithImage(image))
        return nullptr;
    return (textures[key] = texture).get();
}

void TextureCache::State::deliver(const std::string& path, const Image* image) {
    // The texture may have been loaded synchronously in the meantime.
    RefPtr<Texture> texture = find(path);
    if (!texture)
        texture = store(path, image);
    // The list leaves the table before the callbacks run, so one that requests the same file again
    // starts a new list instead of changing this one. The entry must exist, which addImageAsync()
    // ensures before it starts a load. After a failed upload the callbacks get null.
    const auto callbacks = waiting.extract(path);
    for (const Callback& callback : callbacks.mapped())
        callback(texture.get());
}

TextureCache::TextureCache() : state_(std::make_shared<State>()) {}
TextureCache::~TextureCache() = default;

Texture* TextureCache::addImage(const std::string& path) {
    // The path may itself be a key, which saves the search for the file.
    if (Texture* cached = state_->find(path))
        return cached;
    const std::string file = findPicture(path);
    if (Texture* cached = state_->find(file))
        return cached;
    if (file.empty())
        return nullptr;
    const RefPtr<Image> image = decode(file);
    Texture* const texture = state_->store(file, image.get());
    // A positive width shows that decoding worked and only the upload failed. Damaged files are
    // not added here.
    if (!texture && image->getWidth() > 0)  // It is too large for the phone.
        FailedFiles::add(file);
    return texture;
}

void TextureCache::addImages(const std::vector<std::string>& paths) {
    std::vector<std::string> files;
    for (const std::string& path : paths) {
        const std::string file = findPicture(path);
        if (!file.empty() && !state_->find(file))
            files.push_back(file);
    }
    // The index leads each image back to its key. The lambda refers to the local list, so it must
    // not run after this method has returned.
    decodeImages(files, decode,
                 [&](size_t index, const Image& image) { state_->store(files[index], &image); });
}

void TextureCache::addImageAsync(const std::string& path, std::function<void(Texture*)> callback) {
    if (!callback)
        callback = [](Texture*) {};
    const std::string file = state_->find(path) ? path : findPicture(path);
    const RefPtr<Texture> cached = state_->find(file);
    if (cached || file.empty()) {
        // The lambda holds its own reference, so the texture survives until the callback even if
        // it is removed from the cache before then.
        performOnMainThread([=] { callback(cached.get()); });
        return;
    }

    auto& callbacks = state_->waiting[file];
    callbacks.push_back(std::move(callback));
    // Only the first request starts a load. Three requests for a file before its delivery mean one
    // decoding and three callbacks.
    if (callbacks.size() > 1)
        return;
    // The weak pointer does not keep the cache alive. If it is gone by the time of delivery, the
    // image is dropped and the callbacks do not run.
    state_->nextLoader().run([cache = std::weak_ptr(state_), file] {
        auto image = std::make_shared<RefPtr<Image>>(decode(file));
        // Move the only reference, so that from here on only the main thread touches the reference count.
        performOnMainThread([cache, file, image = std::move(image)] {
            if (const auto state = cache.lock())
                state->deliver(file, image->get());
        });
    });
}

Texture* TextureCache::addImage(Image* image, const std::string& key) {
    Texture* cached = state_->find(key);
    return cached ? cached : state_->store(key, image);
}

Texture* TextureCache::getTextureForKey(const std::string& key) const {
    Texture* texture = state_->find(key);
    return texture ? texture : state_->find(FileUtils::getInstance()->fullPathForFilename(key));
}

bool TextureCache::reloadTexture(const std::string& path) {
    Texture* texture = getTextureForKey(path);
    if (!texture)
        return addImage(path) != nullptr;
    const RefPtr<Image> image = adopt(new Image());
    const std::string file = FileUtils::getInstance()->fullPathForFilename(path);
    // The texture object is filled again in place, so whoever holds it sees the new picture. If
    // the file is missing or cannot be decoded, the old content stays.
    return !file.empty() && image->initWithImageFile(file) && texture->initWithImage(image.get());
}

// Gives up only the cache's reference. A texture that others retain lives on, but the next
// addImage() for its file creates a second one.
void TextureCache::removeTexture(Texture* texture) {
    std::erase_if(state_->textures, [=](const auto& entry) { return entry.second == texture; });
}

void TextureCache::removeTextureForKey(const std::string& key) {
    if (Texture* texture = getTextureForKey(key))
        removeTexture(texture);
}

void TextureCache::removeTexturesIn(const std::string& folder, std::string_view exception) {
    std::erase_if(state_->textures, [&](const auto& entry) {
        // The exception is searched for behind the folder, so "hd" does not spare all of
        // "/res/hd/": "/res/hd/a.png" goes and "/res/hd/b_hd.png" stays. Subfolders are included.
        return entry.first.starts_with(folder) &&
               entry.first.find(exception, folder.size()) == std::string::npos;
    });
}

void TextureCache::checkAndRemoveWithKeys(const std::vector<std::string>& keys) {
    for (const std::string& key : keys) {
        Texture* texture = getTextureForKey(key);
        if (texture && texture->getReferenceCount() == 1)
            removeTexture(texture);
    }
}

void TextureCache::removeUnusedTextures() {
    std::erase_if(state_->textures, [](const auto& entry) { return entry.second->getReferenceCount() == 1; });
}

void TextureCache::removeAllTextures() {
    // Pending loads are not cancelled. They still deliver their textures and fill the table again.
    state_->textures.clear();
}

}  // namespace engine
