/*
 * Turns a PackCfg into atlas pages on disk and reports the outcome through a callback.
 * packImages() looks up the inputs before it returns, then queues two steps that share one Params:
 * pack_imp() loads, lays out and saves, and packCallBackImp() reports afterwards. The result is
 * filled page by page into parallel vectors, where one index stands for one page.
 * cacheParamsImages() relies on that order when it registers the pages, so it has to run while the
 * result is still valid.
 */
#include "engine_ext/texmerge/pkr/PackImages.h"

#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <utility>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/TaskPool.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "engine_ext/texmerge/pkr/LoadSprites.h"
#include "engine_ext/texmerge/pkr/Packer.h"
#include "engine_ext/texmerge/pkr/Page.h"

namespace pkr {

namespace {

using Status = CallBackParam::Status;

// Handed to saveToFile() for PNG pages too, since savePage() makes no distinction.
constexpr float webpQuality = 100;

/// Everything that one run owns. The main thread makes it and destroys it; in between it belongs to the
/// worker.
struct Params {
    PackCfg cfg;
    std::vector<Image_st> images;
    std::function<void(const CallBackParam&)> callback;
    // Filled by pack_imp() and read by packCallBackImp(). No lock guards it, because the second
    // step starts only after the first has ended.
    CallBackParam result;
};

/// Leaves out images that would have the same name on the pages, where names have no folders.
void removeSharedNames(std::vector<Image_st>* images) {
    // The transparent comparator lets the lookup below use a path component without building a
    // string for it.
    std::map<std::string, int, std::less<>> uses;
    for (const Image_st& image : *images)
        ++uses[std::string(engine::lastPathComponent(image.name))];
    for (const auto& [name, count] : uses) {
        if (count > 1)
            engine::log("Packer: several images are called %s, so none of them is packed", name.c_str());
    }
    // All names must be counted before the first image goes. With "a/x.png" and "b/x.png", x.png
    // has a count of 2 and both are dropped, so the result doesn't depend on their order. The
    // lookup cannot fail, as each name was counted above.
    std::erase_if(*images, [&uses](const Image_st& image) {
        return uses.find(engine::lastPathComponent(image.name))->second > 1;
    });
}

std::vector<Image_st> findImages(const PackCfg& cfg) {
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    std::vector<Image_st> images;
    // Frames of sheets and single files go into the same vector, so that removeSharedNames() also
    // finds clashes between the two kinds.
    for (const ImagesInPlist& sheet : cfg.plists)
        Image_st::CreateImages(sheet.plistPath, sheet.frameNames, cfg.scale, &images);
    for (const std::string& name : cfg.images) {
        Image_st image;
        image.texturePath = files.fullPathForFilename(name);
        image.name = name;
        image.scaleRatio = cfg.scale;
        if (image.texturePath.empty())
            engine::log("Packer: image %s is missing", name.c_str());
        else
            images.push_back(std::move(image));
    }
    removeSharedNames(&images);
    return images;
}

/// Composes a page, adds it to the result and writes its files, whose paths start with `base`. Returns false
/// if that fails.
bool savePage(const Result& page, const std::string& base, const PackCfg& cfg, CallBackParam* result) {
    const std::string plistFile = base + ".plist", imageFile = base + (cfg.useWebp ? ".webp" : ".png");
    const engine::RefPtr<engine::Image> image = create_png_data(page, imageFile, cfg.scale);
    engine::ValueMap sheet =
        create_plist_data(page, std::string(engine::lastPathComponent(imageFile)), cfg.scale);
    // Both files are attempted before either outcome is looked at, so a sheet that fails doesn't
    // keep the image from being written.
    const bool isSheetSaved = engine::FileUtils::getInstance()->writeValueMapToFile(sheet, plistFile);
    const bool isImageSaved = image->saveToFile(imageFile, webpQuality);
    if (!isSheetSaved || !isImageSaved)
        engine::log("Packer: page %s cannot be written", base.c_str());

    // The page is recorded even if a write failed. The five vectors must grow together, or the
    // indices in cacheParamsImages() would no longer match.
    result->pageSizes.emplace_back(float(image->getWidth()), float(image->getHeight()));
    result->plistFiles.push_back(plistFile);
    result->imageFiles.push_back(imageFile);
    result->pageBuffers.push_back(image);
    result->plistData.push_back(std::move(sheet));
    return isSheetSaved && isImageSaved;
}

Status savePages(std::vector<Result> pages, const PackCfg& cfg, CallBackParam* result) {
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    // The parts are joined without a separator, which is why outputDir has to end in "/". With
    // "out/" and "ui/atlas", the base is "out/ui/atlas", and the directory made below includes the
    // folder from the file name.
    const std::string base = (cfg.outputDir.empty() ? files.getInsyncPath() : cfg.outputDir) + cfg.fileName;
    files.createDirectory(std::string(engine::directoryOf(base)));
    // Once set to WriteFailed, the status stays so, but the remaining pages are still composed and
    // written.
    Status status = Status::Ready;
    for (size_t i = 0; i < pages.size(); ++i) {
        // Destroyed after its turn, because its sprites take as much memory as the finished page.
        const Result page = std::move(pages[i]);
        // A single page keeps the plain base name, while several are numbered from 0: "atlas-0",
        // "atlas-1". Moving pages out of the vector leaves its size unchanged, so the test gives
        // the same answer for every page.
        if (!savePage(page, pages.size() > 1 ? engine::format("%s-%zu", base.c_str(), i) : base, cfg, result))
            status = Status::WriteFailed;
    }
    return status;
}

void pack_imp(Params* params) {
    const PackCfg& cfg = params->cfg;
    CallBackParam& result = params->result;
    std::vector<Result> pages = Packer(cfg).compute_results(loadSprites(params->images, cfg.trim));
    // An unknown mode also ends here, because compute_results() then returns no pages, just as
    // when no sprite was loaded or none fits.
    if (pages.empty()) {
        engine::log("Packer: there is nothing to pack for %s", cfg.fileName.c_str());
        result.status = Status::NothingPacked;
    } else if (cfg.sizesOnly) {
        for (const Result& page : pages)
            result.pageSizes.emplace_back(float(page.width), float(page.height));
        result.status = Status::LaidOut;
    } else {
        result.status = savePages(std::move(pages), cfg, &result);
    }
}

void packCallBackImp(Params* params) {
    CallBackParam& result = params->result;
    params->callback(result);
    // The same result is passed again with only its status changed, so the second call sees the
    // same pages. After LaidOut, Saved merely marks the end of the run, as no file was written.
    if (result.status == Status::Ready || result.status == Status::LaidOut) {
        result.status = Status::Saved;
        params->callback(result);
    }
}

}  // namespace

void packImages(const PackCfg& cfg, std::function<void(const CallBackParam&)> callback) {
    // Both tasks hold a reference, which keeps the configuration, the images and the result alive
    // until the later one is done.
    const auto params = std::make_shared<Params>();
    params->cfg = cfg;
    // NaN needs the isfinite() test, since it would pass a comparison with 0. The correction goes
    // into the copy, and from here on only params->cfg may be used.
    if (!std::isfinite(cfg.scale) || cfg.scale <= 0) {
        engine::log("Packer: %g is no scale", double(cfg.scale));
        params->cfg.scale = 1;
    }
    params->images = findImages(params->cfg);
    params->callback = std::move(callback);
    engine::TaskPool::getInstance()->enqueue(
        engine::TaskPool::Queue::Other, [params] { pack_imp(params.get()); },
        [params] { packCallBackImp(params.get()); });
}

bool cacheParamsImages(const CallBackParam& result) {
    engine::TextureCache& textures = *engine::Director::getInstance()->getTextureCache();
    engine::SpriteFrameCache& frames = *engine::SpriteFrameCache::getInstance();
    // After a sizesOnly run there are no page buffers, so the loop does nothing and the function
    // returns true.
    for (size_t i = 0; i < result.pageBuffers.size(); ++i) {
        textures.removeTextureForKey(result.imageFiles[i]);
        engine::Texture* const texture = textures.addImage(result.pageBuffers[i].get(), result.imageFiles[i]);
        // Pages before this one stay registered when the function gives up here.
        if (!texture)
            return false;
        const std::string sheet(engine::lastPathComponent(result.plistFiles[i]));
        frames.removeSpriteFramesFromFile(sheet, true);
        frames.addSpriteFramesWithDictionary(result.plistData[i], texture, sheet);
    }
    return true;
}

}  // namespace pkr
