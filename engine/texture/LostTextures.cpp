#include "engine/texture/LostTextures.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <unordered_map>

#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/TaskPool.h"
#include "engine/texture/DecodeImages.h"
#include "engine/texture/Image.h"
#include "engine/texture/Texture.h"

namespace engine {

namespace {

struct State {
    // May still name textures that have been restored or destroyed since.
    std::vector<WeakPtr<Texture>> textures;
    bool isDecoding = false;

    // Guards the new paths of moved files, by their old ones.
    std::mutex mutex;
    std::unordered_map<std::string, std::string> movedFiles;
};

// Never destroyed: textures may outlive every static object.
State& state() {
    static auto* const instance = new State();
    return *instance;
}

// Returns where the file is now.
std::string findFile(const std::string& file) {
    if (FileUtils::getInstance()->isFileExist(file))
        return file;
    const std::lock_guard lock(state().mutex);
    const auto moved = state().movedFiles.find(file);
    return moved == state().movedFiles.end() ? file : moved->second;
}

// Returns an empty image if the file is missing or damaged.
RefPtr<Image> decode(const std::string& file) {
    RefPtr<Image> image = adopt(new Image());
    image->initWithImageFile(findFile(file));
    return image;
}

int64_t countPixels(const Texture* texture) {
    return int64_t(texture->getPixelsWide()) * texture->getPixelsHigh();
}

}  // namespace

void LostTextures::add(Texture* texture) {
    state().textures.emplace_back(texture);
}

bool LostTextures::isEmpty() {
    return state().textures.empty();
}

void LostTextures::followFile(const std::string& from, const std::string& to) {
    const std::lock_guard lock(state().mutex);
    state().movedFiles[from] = to;
}

void LostTextures::restore(const std::vector<Texture*>& textures) {
    std::vector<Texture*> lost;
    for (Texture* const texture : textures) {
        if (texture && texture->isLost() && std::find(lost.begin(), lost.end(), texture) == lost.end())
            lost.push_back(texture);
    }
    // Start with the images that take longest, so that no thread has to finish one alone.
    std::sort(lost.begin(), lost.end(),
              [](const Texture* a, const Texture* b) { return countPixels(a) > countPixels(b); });

    std::vector<std::string> files;
    for (const Texture* const texture : lost)
        files.push_back(texture->getPath());
    decodeImages(files, decode, [&](size_t index, const Image& image) { lost[index]->restore(&image); });
}

void LostTextures::restoreNext() {
    std::vector<WeakPtr<Texture>>& textures = state().textures;
    if (state().isDecoding)
        return;
    while (!textures.empty() && !(textures.back() && textures.back()->isLost()))
        textures.pop_back();
    if (textures.empty())
        return;

    struct Job {
        WeakPtr<Texture> texture;
        std::string file;
        RefPtr<Image> image;
    };
    const auto job = std::make_shared<Job>(Job{textures.back(), textures.back()->getPath(), nullptr});
    textures.pop_back();
    state().isDecoding = true;
    TaskPool::getInstance()->enqueue(
        TaskPool::Queue::Other, [job] { job->image = decode(job->file); },
        [job] {
            state().isDecoding = false;
            // It may have been destroyed or drawn in the meantime.
            if (job->texture && job->texture->isLost())
                job->texture->restore(job->image.get());
        });
}

}  // namespace engine
