/*
 * Packs small files with PackageWriter, installs a BigFile over the package, and lets the engine's
 * loaders open files that name others beside them. The manifest is written after the last file and
 * before the BigFile is created. Each test ends by removing the redirector from the shared
 * FileUtils, which outlives the local BigFile.
 */
#include "engine/label/FontAtlasCache.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/resources/BigFile.h"
#include "engine_ext/sprite/CustomMaterial.h"
#include "engine_ext/tools/PackageWriter.h"
#include "offscreen/Context.h"
#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/TestAssets.h"

namespace {

using EncipheredPicturesTest = DeviceFolderTest;

/// A file that refers to another in its folder must find it, although the package stores the two
/// in different locations.
TEST_F(EncipheredPicturesTest, SheetsAndFontsFindTheirPictures) {
    PackageWriter writer(package, "");
    {
        const TestAssets pictures;
        pictures.paint("page.png", 8, 8, engine::quarters(8, 8));
        const std::string png = pictures.read("page.png");
        writer.addFile("packed/sheet.png", png);
        writer.addFile("packed/page.png", png);
    }
    // The sheet names no picture, so the loader has to derive "packed/sheet.png" from the name of
    // the list.
    writer.addFile("packed/sheet.plist",
                   "<plist><dict><key>frames</key><dict><key>packed candy</key><dict><key>textureRect</key>"
                   "<string>{{0,0},{4,4}}</string></dict></dict></dict></plist>");
    // The page is given without a folder and must be looked for beside the font, as
    // "packed/page.png".
    writer.addFile("packed/font.fnt",
                   "common lineHeight=8 base=8\npage id=0 file=\"page.png\"\n"
                   "char id=65 x=0 y=0 width=4 height=4 xoffset=0 yoffset=0 xadvance=4 page=0\n");
    writer.writeManifest();
    BigFile bigFile(false);
    bigFile.install();

    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("packed/sheet.plist");
    EXPECT_TRUE(engine::Sprite::createWithSpriteFrameName("packed candy"));
    EXPECT_TRUE(engine::FontAtlasCache::getInstance()->getBitmapFont("packed/font.fnt"));
    files.setRedirector(nullptr);
}

TEST_F(EncipheredPicturesTest, MaterialsFindTheirShaders) {
    // Compiling shaders needs a current GL context; one pixel is enough because nothing is drawn.
    const offscreen::Context context(1, 1);
    PackageWriter writer(package, "");
    writer.addFile("packed/red.vert", "void main() { gl_Position = vec4(0.0); }");
    writer.addFile("packed/red.frag", "void main() { gl_FragColor = vec4(1.0, 0.0, 0.0, 1.0); }");
    writer.addFile("packed/red.material",
                   "material { technique { pass { shader {\n"
                   "vertexShader = red.vert\n fragmentShader = red.frag\n } } } }");
    writer.writeManifest();
    BigFile bigFile(false);
    bigFile.install();

    // Sprite gets materials from file names through this function, which is what makes
    // setCustomMaterial() below yield a CustomMaterial.
    engine::Sprite::setMaterialLoader([](const std::string& path) -> engine::Material* {
        return CustomMaterial::createWithFilename(path);
    });
    engine::Sprite* const sprite = engine::Sprite::create();
    sprite->setCustomMaterial("packed/red.material");
    files.setRedirector(nullptr);
    const auto* const material = dynamic_cast<CustomMaterial*>(sprite->getCustomMaterial());
    ASSERT_TRUE(material);
    // The program state shows that both shaders, named without their folder, were found.
    EXPECT_TRUE(material->_getGLProgramState());
}

}  // namespace
