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
#include "engine_ext/texmerge/ReducedFont.h"

using namespace engine;

namespace {

/// Caches the font's atlas page so that it is always found, and returns the path for each run's font file.
std::string prepare() {
    setLogSink([](int, const char*, const char*) {});
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(nullptr, 16, 16, {16, 16});
    SpriteFrameCache::getInstance()->addSpriteFrame(
        SpriteFrame::createWithTexture(texture.get(), {0, 0, 16, 16}), "page.png");
    return "/dev/shm/bmfont_fuzz-" + std::to_string(::getpid()) + ".fnt";
}

/// Describes a font that has only some of the letters.
void reduce(const std::string& path) {
    BitmapFont* const font = BitmapFont::create(path);
    FontAtlas* const atlas = font ? font->createFontAtlas() : nullptr;
    if (!atlas)
        return;
    const mtp::LetterMap letters = mtp::findLetters("0123 ABC abc", atlas);
    mtp::generateFNTContent(
        "page.png", *font,
        mtp::generateCharacterMapMinimum(letters, font->getSpacingX(), font->getSpacingY()));
}

}  // namespace

/// Loads the input as a bitmap font, lays out a string with it, and makes a reduced font from it.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const std::string path = prepare();
    const std::string text(reinterpret_cast<const char*>(data), size);
    FileUtils::getInstance()->writeStringToFile(text + "\npage id=0 file=\"page.png\"\n", path);
    if (Label* const label = Label::createWithBMFont(path, "0123 ABC abc", TextHAlignment::Center, 50)) {
        label->setBMFontSize(20);
        label->getContentSize();
    }
    reduce(path);
    ReleasePool::instance().drain();
    FontAtlasCache::getInstance()->clear();
    FileUtils::getInstance()->removeFile(path);
    return 0;
}
