// Loads the input as a sprite sheet, draws each of its frames, and packs them onto a new page.

#include <cstdlib>
#include <string>
#include <vector>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"
#include "engine_ext/texmerge/pkr/LoadSprites.h"
#include "engine_ext/texmerge/pkr/Packer.h"
#include "engine_ext/texmerge/pkr/Page.h"
#include "tests/tools/TemporaryFolder.h"

using namespace engine;

namespace {

// Draws the frame once as a plain sprite and once as a nine-slice sprite, since the two classes
// build their geometry separately.
void drawFrame(SpriteFrame* frame) {
    Renderer* renderer = Director::getInstance()->getRenderer();
    // The references in the list keep both nodes alive until the loop ends.
    for (const RefPtr<Node>& node : {RefPtr<Node>(Sprite::createWithSpriteFrame(frame)),
                                     RefPtr<Node>(Scale9Sprite::createWithSpriteFrame(frame))}) {
        node->visit(renderer, Mat4::identity, 0);
        renderer->render();
    }
}

// Writes the input to disk because the packer loads sheets by path. The sheet is replaced on each
// call, while its picture is made once.
void packFrames(const uint8_t* bytes, size_t length) {
    // The folder is declared first because the initializers of the next two statics use it.
    static const TemporaryFolder folder;
    static const std::string sheet = folder.path("sheet.plist");
    static const bool hasPicture = [] {
        // Four bytes for each of 16 by 16 pixels make 1024 bytes, all of the same value.
        const std::vector<uint8_t> pixels(16 * 16 * 4, 200);
        const RefPtr<Image> image = adopt(new Image());
        image->initWithRawData(pixels.data(), 16, 16, false);
        return image->saveToFile(folder.path("sheet.png"));
    }();
    // Without both files the packer would have nothing to read and the run would prove nothing, so
    // a failed write stops the fuzzer.
    if (!hasPicture || !FileUtils::getInstance()->writeDataToFile({bytes, bytes + length}, sheet))
        std::abort();

    std::vector<pkr::Image_st> images;
    pkr::Image_st::CreateImages(sheet, {}, 0.5f, &images);
    const pkr::PackCfg cfg;
    for (const pkr::Result& page : pkr::Packer(cfg).compute_results(pkr::loadSprites(images, cfg.trim))) {
        pkr::create_png_data(page, "page.png", 0.5f);
        pkr::create_plist_data(page, "page.png", 0.5f);
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    // Runs for the first input only. The view is set before anything is drawn, and later inputs
    // reuse the texture, which is made without pixel data.
    static const RefPtr<Texture> texture = [] {
        Director::getInstance()->setView(View::create({64, 64}));
        const RefPtr<Texture> made = adopt(new Texture());
        made->initWithData(nullptr, 16, 16, {16, 16});
        return made;
    }();

    const ValueMap sheet =
        FileUtils::getInstance()->getValueMapFromData(reinterpret_cast<const char*>(bytes), length);
    SpriteFrameCache* cache = SpriteFrameCache::getInstance();
    cache->addSpriteFramesWithDictionary(sheet, texture.get(), "sheet");
    if (const auto frames = sheet.find("frames"); frames != sheet.end()) {
        // Names come from the parsed sheet but frames from the cache, so this also exercises the
        // lookup of what was just added.
        for (const auto& [name, description] : frames->second.asValueMap())
            drawFrame(cache->getSpriteFrameByName(name));
    }
    // Uses the same name as the call that added the frames. Frames that stayed behind could be
    // found by a later input, and a crash would then depend on the order of inputs.
    cache->removeSpriteFramesFromFile("sheet");
    packFrames(bytes, length);
    // No main loop runs here, so objects waiting in the pool would pile up from input to input.
    ReleasePool::instance().drain();
    return 0;
}
