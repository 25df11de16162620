/*
 * Packs painted pictures into sheets, loads these through SpriteFrameCache and checks the frames
 * that come out. One test compares the drawn pixels of each frame with those of its original
 * picture, another measures the gaps between the frames, and the last covers input that must be
 * refused. Frames are looked up by file name without the folder, while packSheet() takes full
 * paths.
 */
#include "content/SheetPacker.h"

#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class SheetPackerTest : public PictureTest {
protected:
    /// Draws the sprite in the centre of the screen and returns the pixels.
    std::vector<Color4B> look(Sprite* sprite) {
        sprite->setPosition(20, 20);
        draw(sprite);
        std::vector<Color4B> pixels;
        for (int i = 0; i < 40 * 40; ++i)
            pixels.push_back(pixel(i % 40, i / 40));
        return pixels;
    }

    TestAssets folder;
};

TEST_F(SheetPackerTest, FramesLookLikeTheirPictures) {
    openPicture(40, 40);
    // Images of increasing width, with a different transparent border on each side. The last one
    // is fully transparent.
    std::vector<std::string> pictures;
    for (int i = 0; i < 9; ++i) {
        const std::string name = "picture" + std::to_string(i) + ".png";
        // Widths go from 6 to 38 while heights go from 38 to 6, so both tall and wide pictures
        // occur and each fits the screen of 40 x 40.
        const int width = 6 + 4 * i, height = 38 - 4 * i;
        folder.paint(name, width, height, [&](int x, int y) {
            // For picture 5 this leaves two clear columns on the left, one on the right, two rows
            // at the top and one at the bottom.
            const bool visible = i < 8 && x >= i % 3 && x < width - 1 && y >= 2 && y < height - i % 4;
            // Red tells the picture, green the column and blue the row, so a frame that is
            // shifted, turned or mixed up with another gives different pixels. The largest value
            // is 6 * 37 = 222, which fits a byte.
            return visible ? Color4B{uint8_t(100 + 10 * i), uint8_t(6 * x), uint8_t(6 * y), 255} : nothing;
        });
        pictures.push_back(folder.path() + name);
    }

    for (const std::string sheet : {"one", "two"}) {
        const std::string page = sheet + (sheet == "one" ? ".png" : ".webp");
        ASSERT_TRUE(content::packSheet(pictures, folder.path() + page));
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet + ".plist");
        for (const std::string& picture : pictures) {
            const std::string name = picture.substr(folder.path().size());
            // Both sheets hold the same frame names, so the lookup has to say which sheet is
            // meant.
            SpriteFrame* const frame =
                SpriteFrameCache::getInstance()->getSpriteFrameByName(name, {sheet + ".plist"});
            ASSERT_TRUE(frame) << name;
            EXPECT_EQ(look(Sprite::create(name)), look(Sprite::createWithSpriteFrame(frame)))
                << name << " on " << page;
        }
    }
}

TEST_F(SheetPackerTest, FramesKeepApart) {
    openPicture(1, 1);
    std::vector<std::string> pictures;
    for (int i = 0; i < 40; ++i) {
        const std::string name = "picture" + std::to_string(i) + ".png";
        // Scattered sizes from 1 to 50: picture 2 gets 1 + 74 % 50 = 25 by 1 + 46 % 50 = 47.
        folder.paint(name, 1 + i * 37 % 50, 1 + i * 23 % 50, [](int, int) { return engine::red; });
        pictures.push_back(folder.path() + name);
    }
    ASSERT_TRUE(content::packSheet(pictures, folder.path() + "sheet.png"));
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile("sheet.plist");

    std::vector<Rect> places;
    for (const std::string& picture : pictures) {
        const std::string name = picture.substr(folder.path().size());
        const Rect place = SpriteFrameCache::getInstance()->getSpriteFrameByName(name)->getRect();
        for (const Rect& other : places) {
            // The gap along one axis, negative where the two overlap. For spans 0 to 10 and 12 to
            // 20 it is max(0 - 20, 12 - 10) = 2. A distance along either axis is enough to keep
            // two frames apart.
            const float across = std::max(place.minX() - other.maxX(), other.minX() - place.maxX());
            const float down = std::max(place.minY() - other.maxY(), other.minY() - place.maxY());
            EXPECT_GE(std::max(across, down), 2) << name;
        }
        places.push_back(place);
    }
}

TEST_F(SheetPackerTest, WhatCannotBePackedIsRefused) {
    EXPECT_FALSE(content::packSheet({folder.path() + "missing.png"}, folder.path() + "sheet.png"));
    folder.paint("wide.png", 2048, 1, [](int, int) { return engine::red; });
    EXPECT_FALSE(content::packSheet({folder.path() + "wide.png"}, folder.path() + "sheet.png"));
    // Neither refused attempt may leave a sheet description behind.
    EXPECT_FALSE(FileUtils::getInstance()->isFileExist("sheet.plist"));
}

}  // namespace
}  // namespace engine
