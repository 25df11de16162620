/*
 * Shows a sprite cut into nine parts at different sizes and checks that the corners keep their
 * size while edges and centre stretch. The fixture paints box.png with one colour for each kind of
 * part, `show` sizes and draws a sprite, and expectBox samples the picture. After a change to a
 * sprite already shown, drawFrames draws it again.
 */
#include "engine/sprite/Scale9Sprite.h"

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/Texture.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

/// A 30 x 30 image with red corners of 10 points, green edges and a blue centre.
class Scale9SpriteTest : public PictureTest {
protected:
    Scale9SpriteTest() { folder.paint("box.png", 30, 30, boxColor); }

    static Color4B boxColor(int x, int y) {
        const bool middleColumn = x >= 10 && x < 20, middleRow = y >= 10 && y < 20;
        return middleColumn && middleRow   ? Color4B{0, 0, 255, 255}
               : middleColumn || middleRow ? Color4B{0, 255, 0, 255}
                                           : Color4B{255, 0, 0, 255};
    }

    /// Checks that a box with corners of size `corner` fills a picture of the given size.
    void expectBox(int width, int height, int corner) {
        // For 120 x 80 and a corner of 10 this takes x at 5, 60 and 115 and y at 5, 40 and 75, one
        // point in each of the nine parts.
        for (const int y : {corner / 2, height / 2, height - corner / 2}) {
            for (const int x : {corner / 2, width / 2, width - corner / 2}) {
                const bool middleColumn = x == width / 2, middleRow = y == height / 2;
                EXPECT_EQ(color(x, y), middleColumn && middleRow   ? blue
                                       : middleColumn || middleRow ? green
                                                                   : red)
                    << x << ", " << y;
            }
        }
        // The corners end where they should. Past them, filtering blends over half a stretched source pixel.
        EXPECT_EQ(color(corner - 2, corner - 2), red);
        // At 120 x 80 with a corner of 10, ten centre pixels fill 100 points, so the blend ends 5
        // points past the corner and 8 is beyond it.
        EXPECT_EQ(color(corner + 8, corner + 8), blue);
        EXPECT_EQ(color(width - corner - 8, height - corner - 8), blue);
        EXPECT_EQ(color(width - corner + 2, height - corner + 2), red);
    }

    Scale9Sprite* show(Scale9Sprite* sprite, const Size& size) {
        sprite->setAnchorPoint({0, 0});
        sprite->setPreferredSize(size);
        draw(sprite);
        return sprite;
    }

    TestAssets folder;
};

TEST_F(Scale9SpriteTest, CornersKeepTheirSize) {
    openPicture(120, 80);
    Scale9Sprite* sprite = show(Scale9Sprite::create("box.png"), {120, 80});
    expectBox(120, 80, 10);

    // These insets equal the painted corners; the picture was already cut there without them.
    sprite->setInsetLeft(10);
    sprite->setInsetTop(10);
    sprite->setInsetRight(10);
    sprite->setInsetBottom(10);
    drawFrames();
    expectBox(120, 80, 10);

    sprite->setRenderingType(Scale9Sprite::RenderingType::Simple);
    drawFrames();
    // The whole picture now has one stretch: 120 / 30 = 4, so a corner is 40 points wide and ends
    // between x = 36 and x = 44.
    EXPECT_EQ(color(36, 5), red);
    EXPECT_EQ(color(44, 40), blue);
}

TEST_F(Scale9SpriteTest, CornersOfAPictureStoredAtHalfItsSize) {
    openPicture(120, 80);
    const RefPtr<SpriteFrame> stored = SpriteFrame::create("box.png");
    // At a scale of 0.5, ten stored pixels stand for 20 points.
    show(Scale9Sprite::createWithSpriteFrame(
             SpriteFrame::createWithTexture(stored->getTexture(), {0, 0, 30, 30}, false, {}, {30, 30}, 0.5f)),
         {120, 80});
    expectBox(120, 80, 20);
}

TEST_F(Scale9SpriteTest, EdgesShrinkWhenThereIsNoRoom) {
    openPicture(12, 12);
    // Two corners of 10 points do not fit into 12, yet both ends must still be red.
    show(Scale9Sprite::create("box.png"), {12, 12});
    EXPECT_EQ(color(2, 2), red);
    EXPECT_EQ(color(9, 9), red);
}

TEST_F(Scale9SpriteTest, TrimmedAndTurnedPictures) {
    openPicture(120, 80);
    // The box with 5 points trimmed from its left and bottom, rotated clockwise.
    folder.paint("sheet.png", 32, 32, [](int x, int y) { return boxColor(5 + y, 24 - x); });
    const RefPtr<SpriteFrame> sheet = SpriteFrame::create("sheet.png");
    // The offset of 2.5 moves the middle by half of the 5 missing points, right and up. The
    // missing strip stays 5 points wide in the result, since the left column and the bottom row
    // keep their thickness.
    show(Scale9Sprite::createWithSpriteFrame(SpriteFrame::createWithTexture(
             sheet->getTexture(), {0, 0, 25, 25}, true, {2.5f, 2.5f}, {30, 30})),
         {120, 80});
    EXPECT_EQ(color(2, 40), Color3B::black);
    EXPECT_EQ(color(60, 2), Color3B::black);
    EXPECT_EQ(color(7, 7), red);
    EXPECT_EQ(color(7, 40), green);
    EXPECT_EQ(color(60, 40), blue);
    EXPECT_EQ(color(115, 75), red);
}

TEST_F(Scale9SpriteTest, SizeAndPictureAreApart) {
    const RefPtr<Scale9Sprite> sprite = Scale9Sprite::create();
    sprite->setInsetLeft(3);
    EXPECT_TRUE(sprite->initWithFile("box.png"));
    EXPECT_EQ(sprite->getContentSize(), Size(30, 30));

    sprite->setPreferredSize({50, 40});
    // Changes the content size only; the preferred size is kept and comes back with the next
    // picture.
    sprite->setContentSize({5, 5});
    EXPECT_EQ(sprite->getPreferredSize(), Size(50, 40));
    sprite->reset();
    EXPECT_FALSE(sprite->initWithSpriteFrameName("unknown"));
    EXPECT_TRUE(sprite->initWithFile("box.png"));
    EXPECT_EQ(sprite->getContentSize(), Size(50, 40));
    EXPECT_EQ(sprite->getInsetLeft(), 3);
}

TEST_F(Scale9SpriteTest, NoPictureDrawsNothingAndGrayHasNoColour) {
    openPicture(30, 30);
    Scale9Sprite* sprite = show(Scale9Sprite::create("box.png"), {30, 30});
    sprite->setState(Scale9Sprite::State::Gray);
    drawFrames();
    // Pure red has the gray value 0.299 * 255 = 76.
    EXPECT_NEAR(color(5, 5).r, 76, 2);
    EXPECT_EQ(color(5, 5).r, color(5, 5).b);

    sprite->setSpriteFrame(nullptr);
    drawFrames();
    EXPECT_EQ(color(5, 5), Color3B::black);
}

}  // namespace
}  // namespace engine
