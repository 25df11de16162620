/*
 * Draws a ProgressTimer over a 40 by 40 picture and checks which parts of its sprite appear. The
 * fixture paints the images, opens the picture and makes the timer; a test puts the timer in a
 * scene once with draw(), then changes its properties and calls drawFrames() before reading pixels
 * again. Shapes are compared as four characters from filled(), while opacity and replaced sprites
 * are checked at the centre pixel.
 */
#include "engine/sprite/ProgressTimer.h"

#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class ProgressTimerTest : public PictureTest {
protected:
    ProgressTimerTest() {
        // The images must exist before Sprite::create() asks for them by name.
        folder.paint("white.png", 40, 40, [](int, int) { return Color4B(); });
        folder.paint("green.png", 40, 40, [](int, int) { return Color4B{0, 255, 0, 255}; });
        openPicture(40, 40);
        timer = ProgressTimer::create(Sprite::create("white.png"));
        timer->setAnchorPoint({0, 0});
    }

    /// Returns which quarters are filled: upper left, upper right, lower left, lower right.
    std::string filled() {
        std::string text;
        // Each sample is the centre of a quarter of 20 by 20 pixels, well away from the edges. The
        // picture's y grows upwards, so 30 is read first for the upper row.
        for (const int y : {30, 10}) {
            for (const int x : {10, 30})
                text += color(x, y) == white ? '#' : '.';
        }
        return text;
    }

    TestAssets folder;
    RefPtr<ProgressTimer> timer;
};

TEST_F(ProgressTimerTest, SectorOpensFromTheTop) {
    // The sector runs clockwise from the top around the midpoint. With 85 and the midpoint {1, 0},
    // it ends at 306 degrees, and the sprite spans 270 to 360. Seen from that corner, the lower
    // left sample lies at about 288 degrees and is filled; the next ones lie at 315 and stay
    // empty. A percentage of 300 shows no more than 100 does.
    const struct {
        float percentage;
        bool reverse;
        Vec2 midpoint;
        const char* filled;
    } cases[] = {
        {0, false, {0.5f, 0.5f}, "...."},
        {25, false, {0.5f, 0.5f}, ".#.."},
        {50, false, {0.5f, 0.5f}, ".#.#"},
        {75, false, {0.5f, 0.5f}, ".###"},
        {100, false, {0.5f, 0.5f}, "####"},
        {25, true, {0.5f, 0.5f}, "#..."},
        {50, true, {0.5f, 0.5f}, "#.#."},
        {300, false, {0.5f, 0.5f}, "####"},
        // With the midpoint in a corner, a quarter turn reveals the whole sprite.
        {25, false, {0, 0}, "####"},
        {85, false, {1, 0}, "..#."},
        {85, true, {0, 0}, "...#"},
    };
    draw(timer.get());
    for (const auto& item : cases) {
        timer->setPercentage(item.percentage);
        timer->setReverseDirection(item.reverse);
        timer->setMidpoint(item.midpoint);
        drawFrames();
        EXPECT_EQ(filled(), item.filled) << item.percentage << (item.reverse ? " reversed" : "");
    }
}

TEST_F(ProgressTimerTest, BarGrowsFromItsMidpoint) {
    // At 50 percent, an axis with rate 1 shows half its length, starting at the midpoint's side,
    // and an axis with rate 0 shows all of it. Rate {1, 1} thus leaves one quarter, and reversing
    // swaps the left half for the right.
    const struct {
        Vec2 midpoint, rate;
        bool reverse;
        const char* filled;
    } cases[] = {
        {{0, 0}, {1, 0}, false, "#.#."}, {{1, 0}, {1, 0}, false, ".#.#"}, {{0, 0}, {0, 1}, false, "..##"},
        {{0, 1}, {0, 1}, false, "##.."}, {{0, 0}, {1, 1}, false, "..#."}, {{0, 0}, {1, 0}, true, ".#.#"},
    };
    timer->setType(ProgressTimer::Type::Bar);
    timer->setPercentage(50);
    draw(timer.get());
    for (const auto& item : cases) {
        timer->setMidpoint(item.midpoint);
        timer->setBarChangeRate(item.rate);
        timer->setReverseDirection(item.reverse);
        drawFrames();
        EXPECT_EQ(filled(), item.filled) << item.midpoint.x << ", " << item.midpoint.y;
    }
}

TEST_F(ProgressTimerTest, FollowsFramesAndOpacity) {
    // A full timer covers the centre pixel, so its colour depends only on the image and the
    // opacity.
    timer->setPercentage(100);
    Node* parent = Node::create();
    parent->setCascadeOpacityEnabled(true);
    parent->addChild(timer.get());
    draw(parent);
    timer->setSpriteFrame(SpriteFrame::create("green.png"));
    drawFrames();
    EXPECT_EQ(color(20, 20), green);

    timer->setOpacity(128);
    parent->setOpacity(128);
    drawFrames();
    // Both opacities multiply: 255 * (128 / 255) * (128 / 255) is about 64 over black.
    EXPECT_NEAR(color(20, 20).g, 64, 2);

    // A new sprite takes on the timer's opacity.
    timer->setSprite(Sprite::create("white.png"));
    drawFrames();
    // Red is read here because the green image has none, which also proves that the sprite was
    // exchanged.
    EXPECT_NEAR(color(20, 20).r, 64, 2);

    // Without a sprite, a new frame has nothing to apply to: the call must be harmless and the
    // picture stays black.
    timer->setSprite(nullptr);
    timer->setSpriteFrame(SpriteFrame::create("green.png"));
    drawFrames();
    EXPECT_EQ(color(20, 20), Color3B::black);
}

}  // namespace
}  // namespace engine
