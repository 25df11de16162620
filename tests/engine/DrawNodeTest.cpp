/*
 * Draws shapes with a DrawNode into a small picture and compares single pixels on both sides of
 * their edges. The tests cover overlapping and blending, the width of outlines, and more shapes
 * than fit into one draw call.
 */
#include "engine/sprite/DrawNode.h"

#include <array>

#include "tests/engine/PictureTest.h"

namespace engine {
namespace {

class DrawNodeTest : public PictureTest {};

constexpr Color4F opaqueRed{1, 0, 0, 1};

TEST_F(DrawNodeTest, ShapesCoverEarlierOnes) {
    openPicture(60, 40);
    DrawNode* node = DrawNode::create();
    // The upper right corner comes first, so the corners may be given in either order.
    node->drawSolidRect({50, 30}, {10, 10}, opaqueRed);
    node->drawSolidPoly(std::array{Vec2(10, 10), Vec2(30, 10), Vec2(10, 30)}, {0, 1, 0, 0.5f});
    draw(node);
    EXPECT_EQ(color(9, 20), Color3B::black);
    EXPECT_EQ(color(45, 28), red);
    EXPECT_NEAR(color(12, 12).r, 128, 1);
    EXPECT_NEAR(color(12, 12).g, 128, 1);
    // Inside the rectangle but beyond the triangle's slanted edge x + y = 40, so the half
    // transparent green does not reach it.
    EXPECT_EQ(color(28, 28), red);

    node->clear();
    drawFrames();
    EXPECT_EQ(color(45, 28), Color3B::black);
}

TEST_F(DrawNodeTest, OutlinesAreClosedAndAsWideAsAsked) {
    openPicture(60, 40);
    DrawNode* node = DrawNode::create(4);
    node->drawPoly(std::array{Vec2(10, 10), Vec2(50, 10), Vec2(50, 30), Vec2(10, 30)}, true, opaqueRed);
    draw(node);
    // A line of width 4 along x = 10 covers the pixels 8 to 11. The corner pixel (8, 8) shows that
    // the sides also meet.
    for (const auto& [x, y] : {std::pair(8, 8), {51, 31}, {30, 8}, {30, 11}, {8, 20}, {11, 20}})
        EXPECT_EQ(color(x, y), red) << x << ", " << y;
    for (const auto& [x, y] : {std::pair(7, 20), {12, 20}, {30, 7}, {30, 12}})
        EXPECT_EQ(color(x, y), Color3B::black) << x << ", " << y;
}

TEST_F(DrawNodeTest, TakesMoreThanOneDrawCallHolds) {
    openPicture(200, 200);
    DrawNode* node = DrawNode::create();
    // 20,000 rectangles of 1 x 1 point.
    for (int i = 0; i < 20000; ++i) {
        // Fills 20000 / 200 = 100 rows from the bottom, so (199, 99) belongs to the last rectangle
        // and row 100 stays empty.
        const Vec2 corner(float(i % 200), float(i / 200));
        node->drawSolidRect(corner, corner + Vec2(1, 1), opaqueRed);
    }
    draw(node);
    EXPECT_EQ(color(0, 0), red);
    EXPECT_EQ(color(199, 99), red);
    EXPECT_EQ(color(0, 100), Color3B::black);
}

}  // namespace
}  // namespace engine
