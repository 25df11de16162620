/*
 * Checks when FontAtlasCache hands out a remembered atlas and when it must let go of one: after an
 * update has put another file in front, and when the fonts of a folder are removed. The fonts are
 * written as files, requested through the cache and compared by pointer or watched through weak
 * pointers.
 */
#include "engine/label/FontAtlasCache.h"

#include "engine/base/WeakPtr.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

using FontAtlasCacheTest = EngineTest;

TEST_F(FontAtlasCacheTest, ReadsAFontAgainOnceAHotUpdateHasReplacedIt) {
    const TestAssets assets;
    BlockFonts fonts;
    FontAtlasCache& cache = *FontAtlasCache::getInstance();
    assets.write("blocks.ttf", "old");
    FontAtlas* const old = cache.getFontFile("blocks.ttf", 10, 0);
    ASSERT_TRUE(old);
    EXPECT_EQ(cache.getFontFile("blocks.ttf", 10, 0), old);
    assets.write("patch/blocks.ttf", "new");
    FileUtils::getInstance()->addSearchPath(assets.path("patch"), true);
    EXPECT_NE(cache.getFontFile("blocks.ttf", 10, 0), old);
}

TEST_F(FontAtlasCacheTest, ForgetsTheFontsOfAFolder) {
    const TestAssets assets;
    BlockFonts fonts;
    FontAtlasCache& cache = *FontAtlasCache::getInstance();
    assets.write("blocks.ttf", "the game's own");
    assets.write("ad/blocks.ttf", "");
    // Weak pointers do not keep an atlas alive, so they show whether the cache has let go of it.
    const WeakPtr<FontAtlas> own = cache.getFontFile("blocks.ttf", 10, 0),
                             ad = cache.getFontFile("ad/blocks.ttf", 10, 0),
                             named = cache.getSystemFont("ad/blocks.ttf", 10, 0);
    // The letters of one bitmap font lie beside it. Those of the other are a frame that the ad has brought.
    const std::string letters = "common lineHeight=1\npage id=0 file=";
    assets.write("own.fnt", letters + "\"own.png\"");
    assets.write("packed.fnt", letters + "\"packed.png\"");
    for (const char* const picture : {"own.png", "ad/sheet.png"})
        assets.paint(picture, 1, 1, [](int, int) { return white; });
    // The font file packed.fnt lies outside the folder, but its page name leads to this frame,
    // whose picture is in "ad/". It must therefore go with the folder, while own.fnt stays.
    SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::create("ad/sheet.png"), "packed.png");
    const WeakPtr<FontAtlas> drawn = cache.getBitmapFont("own.fnt"),
                             packed = cache.getBitmapFont("packed.fnt");
    ASSERT_TRUE(own && ad && named && drawn && packed);
    cache.removeFontsIn(assets.path("ad/"));
    step();
    EXPECT_TRUE(own && drawn);
    EXPECT_FALSE(ad);
    EXPECT_FALSE(named);
    EXPECT_FALSE(packed);
}

}  // namespace
}  // namespace engine
