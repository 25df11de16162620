#include "engine/label/BitmapFont.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/resources/BigFile.h"
#include "engine_ext/tools/PackageWriter.h"
#include "tests/engine/PictureFolder.h"
#include "tests/engine_ext/DeviceFolderTest.h"

namespace {

using EncipheredPicturesTest = DeviceFolderTest;

/// Files that name others beside them find those, though the package keeps each in a place of its own.
TEST_F(EncipheredPicturesTest, SheetsAndFontsFindTheirPictures) {
    PackageWriter writer(package, "");
    {
        const engine::PictureFolder pictures;
        pictures.paint("page.png", 8, 8, engine::quarters(8, 8));
        const std::string png = files.getStringFromFile("page.png");
        writer.addFile("packed/sheet.png", png);
        writer.addFile("packed/page.png", png);
    }
    writer.addFile("packed/sheet.plist",
                   "<plist><dict><key>frames</key><dict><key>packed candy</key><dict><key>textureRect</key>"
                   "<string>{{0,0},{4,4}}</string></dict></dict></dict></plist>");
    writer.addFile("packed/font.fnt",
                   "common lineHeight=8 base=8\npage id=0 file=\"page.png\"\n"
                   "char id=65 x=0 y=0 width=4 height=4 xoffset=0 yoffset=0 xadvance=4 page=0\n");
    writer.writeManifest();
    BigFile bigFile(false);
    files.setRedirector(&bigFile);

    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("packed/sheet.plist");
    EXPECT_TRUE(engine::Sprite::createWithSpriteFrameName("packed candy"));
    EXPECT_TRUE(engine::FontAtlasCache::getInstance()->getBitmapFont("packed/font.fnt"));
    files.setRedirector(nullptr);
}

}  // namespace
