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
    const WeakPtr<FontAtlas> own = cache.getFontFile("blocks.ttf", 10, 0),
                             ad = cache.getFontFile("ad/blocks.ttf", 10, 0),
                             named = cache.getSystemFont("ad/blocks.ttf", 10, 0);
    ASSERT_TRUE(own && ad && named);
    cache.removeFontsIn(assets.path("ad/"));
    EXPECT_TRUE(own);
    EXPECT_FALSE(ad);
    EXPECT_FALSE(named);
}

}  // namespace
}  // namespace engine
