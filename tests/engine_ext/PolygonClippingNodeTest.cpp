/*
 * Tests cutting a polygon into triangles, first as plain geometry and then through a node that
 * shows its children only inside or outside the polygon. The geometric tests compare exact
 * triangles or areas. The node tests draw a white square through the polygon and read back pixels,
 * mostly one for each quarter, as a string of ones and zeros. Polygons come from points or from
 * JSON files written into a test folder.
 */
#include "engine_ext/clipping/PolygonClippingNode.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "engine_ext/clipping/Triangulation.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

using engine::Vec2;
using Points = std::vector<Vec2>;

namespace {

/// Returns twice the total signed area of the triangles.
float doubleArea(const Points& triangles) {
    // The cross product of two edges is twice the area, positive for counterclockwise corners.
    float sum = 0;
    for (size_t i = 0; i < triangles.size(); i += 3)
        sum += (triangles[i + 1] - triangles[i]).cross(triangles[i + 2] - triangles[i]);
    return sum;
}

}  // namespace

TEST(Triangulation, CutsOffTheFirstEarAgainAndAgain) {
    const Vec2 a{0, 0}, b{1, 0}, c{1, 1}, d{0, 1};
    // The corner a comes first, with its neighbours d and b. The remaining b, c, d is the last
    // triangle.
    EXPECT_EQ(triangulate(Points{a, b, c, d}), (Points{d, a, b, b, c, d}));

    // An L shape whose fourth vertex is the concave one.
    const Vec2 e{2, 0}, f{2, 1}, g{1, 2}, h{0, 2};
    // At a, the triangle h, a, e has c on its edge, so e is cut off first. Then h, a, f contains
    // c, so f goes next. Only now is a an ear, and c, g, h remain.
    EXPECT_EQ(triangulate(Points{a, e, f, c, g, h}), (Points{a, e, f, a, f, c, h, a, c, c, g, h}));

    EXPECT_EQ(triangulate(Points{a, b}), Points());
}

TEST(Triangulation, CoversAJaggedPolygonOnce) {
    Points star;
    // Spikes of length 100 alternate with dents at 20 to 26, so every second corner is concave.
    for (int i = 0; i < 400; ++i)
        star.push_back(Vec2(i % 2 ? 100 : 20 + i % 7, 0).rotated(float(i) * 6.2831853f / 400));
    float area = 0;
    // The shoelace formula gives twice the area too, so it compares directly with doubleArea.
    for (size_t i = 0; i < star.size(); ++i)
        area += star[i].cross(star[(i + 1) % star.size()]);

    const Points triangles = triangulate(star);
    // A polygon of n corners gives n - 2 triangles, here 398 with three points each.
    ASSERT_EQ(triangles.size(), (star.size() - 2) * 3);
    EXPECT_NEAR(doubleArea(triangles), area, area * 1e-4f);
    // The sum alone could hide an overlap that a reversed triangle cancels out, so each one is
    // checked for its direction.
    for (size_t i = 0; i < triangles.size(); i += 3)
        EXPECT_GE(doubleArea({triangles[i], triangles[i + 1], triangles[i + 2]}), 0) << "triangle " << i / 3;
}

namespace engine {
namespace {

/// A white area of 40 x 40 points, seen through a polygon.
class PolygonClippingNodeTest : public PictureTest {
protected:
    PolygonClippingNodeTest() {
        openPicture(40, 40);
        node->addChild(makeSquare(0, 0, 40, white));
    }

    /// Returns whether the content is visible at the centre of each quarter: lower left, lower right, upper
    /// right, upper left.
    std::string quarters() {
        // A node has only one parent, so it is detached before it is drawn anew.
        node->removeFromParent();
        draw(node.get());
        std::string seen;
        for (const Vec2 p : {Vec2(10, 10), Vec2(30, 10), Vec2(30, 30), Vec2(10, 30)})
            seen += color(int(p.x), int(p.y)) == white ? '1' : '0';
        return seen;
    }

    // All but the upper right quarter.
    const Points corner{{0, 0}, {40, 0}, {40, 20}, {20, 20}, {20, 40}, {0, 40}};
    const RefPtr<PolygonClippingNode> node = PolygonClippingNode::create();
    const TestAssets folder;
};

TEST_F(PolygonClippingNodeTest, ShowsChildrenInsideOrOutside) {
    EXPECT_EQ(quarters(), "0000") << "no polygon yet";
    node->setInverted(true);
    EXPECT_EQ(quarters(), "1111");

    node->setPolygonVerts(corner, false, false);
    EXPECT_EQ(quarters(), "0010");
    node->setInverted(false);
    EXPECT_EQ(quarters(), "1101");

    node->setPolygonVerts({{0, 0}, {20, 20}, {40, 40}});
    EXPECT_EQ(quarters(), "0000") << "on one line";
}

TEST_F(PolygonClippingNodeTest, FindsOutHowTheCornersRun) {
    Points clockwise = corner;
    std::reverse(clockwise.begin(), clockwise.end());
    // Each list is copied because the loop appends to it.
    for (Points verts : {corner, clockwise}) {
        node->setPolygonVerts(verts);
        EXPECT_EQ(quarters(), "1101");
        // Repeating the first corner at the end must not change the picture.
        verts.push_back(verts.front());
        node->setPolygonVerts(verts);
        EXPECT_EQ(quarters(), "1101") << "closed";
    }
}

TEST_F(PolygonClippingNodeTest, ClipsWithinAnother) {
    const RefPtr<PolygonClippingNode> outer =
        PolygonClippingNode::createWithData({{0, 0}, {40, 0}, {40, 20}, {0, 20}}, false, false);
    outer->addChild(node.get());
    node->setPolygonVerts({{20, 0}, {40, 0}, {40, 40}, {20, 40}});
    draw(outer.get());
    // The outer polygon is the lower half and the inner one the right half, so only the lower
    // right quarter lies in both.
    EXPECT_EQ(color(30, 10), white);
    for (const Vec2 p : {Vec2(10, 10), Vec2(10, 30), Vec2(30, 30)})
        EXPECT_EQ(color(int(p.x), int(p.y)), black) << p.x << ", " << p.y;
}

TEST_F(PolygonClippingNodeTest, ReadsPolygonFiles) {
    // The left half, listed clockwise and closed by its first point. The third number of a point
    // is ignored.
    folder.write("clockwise.json", R"({"verts": [[0, 0], [0, 40], [20, 40, 7], [20, 0], [0, 0]],
                                       "close": true, "clockwise": true})");
    node->setPolygonFile("clockwise.json");
    EXPECT_EQ(quarters(), "1001");
    EXPECT_EQ(node->getPolygonFile(), "clockwise.json");
    // Points set directly no longer belong to a file, so its name is forgotten.
    node->setPolygonVerts(corner);
    EXPECT_EQ(node->getPolygonFile(), "");
}

TEST_F(PolygonClippingNodeTest, BrokenFilesGiveAnEmptyPolygon) {
    // Nesting this deep would exhaust the stack of a parser that recurses without a limit.
    constexpr size_t depth = 300000;
    // The texts are cut short, lack a key, hold a wrong type or too few numbers, or go beyond the
    // range of a float, as 1e99 does.
    const std::string broken[] = {
        "",
        "[]",
        R"({"verts": [[0, 0], [40, 0], [40, 40)",
        R"({"verts": [[0, 0], [40, 0], [40, 40]], "close": false})",
        R"({"verts": [[0, 0], [40], [40, 40]], "close": false, "clockwise": false})",
        R"({"verts": [[0, 0], [40, "0"], [40, 40]], "close": false, "clockwise": false})",
        R"({"verts": [[0, 0], [1e99, 0], [40, 40]], "close": false, "clockwise": false})",
        R"({"verts": 3, "close": false, "clockwise": false})",
        R"({"close": false, "clockwise": false, "verts": )" + std::string(depth, '[') +
            std::string(depth, ']') + "}",
    };
    LogCapture log;
    for (const std::string& text : broken) {
        folder.write("broken.json", text);
        // A valid polygon is set first, so an empty picture proves that the broken file replaced
        // it.
        node->setPolygonVerts(corner);
        node->setPolygonFile("broken.json");
        EXPECT_EQ(quarters(), "0000") << text;
        EXPECT_THAT(log.take(), testing::HasSubstr("broken.json")) << text;
    }
    node->setPolygonFile("missing.json");
    EXPECT_THAT(log.take(), testing::HasSubstr("missing.json"));
}

TEST_F(PolygonClippingNodeTest, OutlinesItsCornersOnRequest) {
    node->setPolygonVerts({{10, 10}, {30, 10}, {30, 30}, {10, 30}});
    node->setDebugVertsEnabled(true);
    draw(node.get());
    // This point is on the lower edge of the square, and the next one in its middle.
    EXPECT_EQ(color(20, 10), red);
    EXPECT_EQ(color(20, 20), white);
    node->setDebugVertsEnabled(false);
    drawFrames();
    EXPECT_EQ(color(20, 10), white);
}

}  // namespace
}  // namespace engine
