#include "engine/files/FailedFiles.h"

#include <gmock/gmock.h>

#include <ctime>

#include "engine/app/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

// A scene may have two thousand sprites, and each of them asks for its picture.
TEST(FailedFilesTest, ADamagedFileIsReadOnlyOnce) {
    const TestAssets assets;
    constexpr int side = 1024;
    assets.paint("a.png", side, side, [](int x, int y) { return Color4B{uint8_t(x * y), 0, 0, 255}; });
    const std::string png = assets.read("a.png");
    assets.write("a.png", std::string_view(png).substr(0, png.size() - 100));
    std::string sheet = "<plist><array>";
    for (int i = 0; i < 100'000; ++i)
        sheet += "<true/>";
    assets.write("damaged.plist", sheet);
    assets.write("missing.plist", "<plist><dict><key>a</key>" + sheet.substr(7) + "</array></dict></plist>");
    std::string font = "common lineHeight=10\npage id=0 file=\"missing.png\"\n";
    for (int i = 0; i < 10'000; ++i)
        font += "char id=1 x=0 y=0 width=4 height=4 xoffset=0 yoffset=4 xadvance=1 page=0\n";
    assets.write("a.fnt", font);

    const std::clock_t begin = std::clock();
    for (int i = 0; i < 1000; ++i) {
        EXPECT_FALSE(Director::getInstance()->getTextureCache()->addImage("a.png"));
        EXPECT_FALSE(FontAtlasCache::getInstance()->getBitmapFont("a.fnt"));
        for (const char* const name : {"damaged.plist", "missing.plist"})
            SpriteFrameCache::getInstance()->addSpriteFramesWithFile(name);
    }
    EXPECT_LT(std::clock() - begin, 2 * CLOCKS_PER_SEC);
}

TEST(FailedFilesTest, ACorrectedFileCountsAtOnce) {
    const TestAssets assets;
    assets.write("a.plist", "<plist>");
    EXPECT_TRUE(FileUtils::getInstance()->getValueMapFromFile("a.plist").empty());
    assets.write("a.plist", "<plist><dict><key>a</key><true/></dict></plist>");
    EXPECT_FALSE(FileUtils::getInstance()->getValueMapFromFile("a.plist").empty());
}

}  // namespace
}  // namespace engine
