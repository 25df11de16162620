#include "engine/label/FontAtlasCache.h"

#include "tests/engine/EngineTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

/// Finds the font in any folder.
class InstalledFonts : public BlockFonts {
public:
    std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) override {
        return BlockFonts::openFile(std::string(lastPathComponent(path)), size, outlineSize);
    }
};

using FontAtlasCacheTest = EngineTest;

TEST_F(FontAtlasCacheTest, ReadsAFontAgainOnceAHotUpdateHasReplacedIt) {
    const TestAssets assets;
    InstalledFonts fonts;
    FontAtlasCache& cache = *FontAtlasCache::getInstance();
    assets.write("blocks.ttf", "old");
    FontAtlas* const old = cache.getFontFile("blocks.ttf", 10, 0);
    ASSERT_TRUE(old);
    EXPECT_EQ(cache.getFontFile("blocks.ttf", 10, 0), old);
    assets.write("patch/blocks.ttf", "new");
    FileUtils::getInstance()->addSearchPath(assets.path("patch"), true);
    EXPECT_NE(cache.getFontFile("blocks.ttf", 10, 0), old);
}

}  // namespace
}  // namespace engine
