#include <unistd.h>

#include <cstdint>
#include <string>

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/label/Label.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"

using namespace engine;

namespace {

/// Caches the font's atlas page so that it is always found, and returns the path for each run's font file.
std::string prepare() {
    setLogSink([](int, const char*, const char*) {});
    const uint8_t pixel[4] = {};
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(pixel, 1, 1, {1, 1});
    SpriteFrameCache::getInstance()->addSpriteFrame(
        SpriteFrame::createWithTexture(texture.get(), {0, 0, 1, 1}), "page.png");
    return "/dev/shm/bmfont_fuzz-" + std::to_string(::getpid()) + ".fnt";
}

}  // namespace

/// Loads the input as a bitmap font and lays out a string with it.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const std::string path = prepare();
    const std::string text(reinterpret_cast<const char*>(data), size);
    FileUtils::getInstance()->writeStringToFile(text + "\npage id=0 file=\"page.png\"\n", path);
    if (Label* const label = Label::createWithBMFont(path, "0123 ABC abc", TextHAlignment::Center, 50)) {
        label->setBMFontSize(20);
        label->getContentSize();
    }
    ReleasePool::instance().drain();
    FontAtlasCache::getInstance()->clear();
    FileUtils::getInstance()->removeFile(path);
    return 0;
}
