/*
 * Points the engine's file search at a temporary folder and undoes this at the end, along with
 * what the engine has cached meanwhile. It can also paint pictures into that folder.
 */
#include "tests/tools/TestAssets.h"

#include <gtest/gtest.h>

#include <cstdint>

#include "engine/app/Director.h"
#include "engine/base/RefPtr.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/texture/Image.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"

using namespace engine;

TestAssets::TestAssets() : previousSearchPaths_(FileUtils::getInstance()->getSearchPaths()) {
    // The member initializer has already saved the old paths by now.
    FileUtils::getInstance()->setSearchPaths({path()});
}

TestAssets::~TestAssets() {
    // Emptying the caches keeps a later test from getting this one's content for a file of the
    // same name.
    FontAtlasCache::getInstance()->clear();
    SpriteFrameCache::getInstance()->removeSpriteFrames();
    Director::getInstance()->getTextureCache()->removeAllTextures();
    FileUtils::getInstance()->setSearchPaths(previousSearchPaths_);
}

void TestAssets::paint(const std::string& name, int width, int height,
                       const std::function<Color4B(int, int)>& colorAt) const {
    std::vector<uint8_t> pixels;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Color4B color = colorAt(x, y);
            // Pixels are stored row by row with four bytes each, so a 2 x 1 picture takes 8 bytes.
            pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
        }
    }
    const RefPtr<Image> image = adopt(new Image());
    image->initWithRawData(pixels.data(), width, height, false);
    // "a/b.png" gives "a/". Without a slash, npos + 1 wraps to 0, and the empty name stands for
    // the folder itself.
    makeFolder(name.substr(0, name.rfind('/') + 1));
    EXPECT_TRUE(image->saveToFile(path(name))) << name;
}
