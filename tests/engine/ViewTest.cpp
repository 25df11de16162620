/*
 * Checks how a 10 x 20 design is placed on an 80 x 40 surface, for drawing, touches and scissor
 * boxes. The height decides the scale, 40 / 20 = 2, so the game covers 20 pixel columns, 30 to 49.
 */
#include "engine/app/View.h"

#include "tests/engine/PictureTest.h"

namespace engine {
namespace {

/// A design size of 10 x 20 points, on a surface that started with the same shape and was then resized to
/// 80 x 40 pixels.
class ResizedViewTest : public PictureTest {
protected:
    ResizedViewTest() {
        openPicture(80, 40);
        view = Director::getInstance()->getView();
        view->setFrameSize({30, 60});
        view->setDesignResolutionSize(10, 20, ResolutionPolicy::FixedWidth);
        // An empty size in between must not spoil the size that follows it.
        view->setFrameSize({0, 0});
        view->setFrameSize({80, 40});
    }

    View* view = nullptr;
};

TEST_F(ResizedViewTest, ShowsAllOfTheGameInTheMiddle) {
    EXPECT_EQ(view->getVisibleSize(), Size(10, 20));
    Node* const node = Node::create();
    node->addChild(makeSquare(-50, -50, 100, red));
    node->addChild(makeSquare(5, 15, 5, green));
    draw(node);
    EXPECT_EQ(color(29, 0), black);
    EXPECT_EQ(color(30, 0), red);
    EXPECT_EQ(color(49, 39), green);
    EXPECT_EQ(color(50, 39), black);
}

TEST_F(ResizedViewTest, TouchesAndScissorRectanglesFollow) {
    // Touch pixels count from the upper edge: (40 - 30) / 2 = 5 and (40 - 10) / 2 = 15.
    EXPECT_EQ(view->pixelsToPoints(40, 10), Vec2(5, 15));

    const Rect rect(5, 15, 4, 3);
    view->setScissorInPoints(rect);
    std::vector<GLint> box(4);
    gl::GetIntegerv(GL_SCISSOR_BOX, box.data());
    // OpenGL counts from the lower edge: 30 + 5 * 2 = 40 and 15 * 2 = 30. Counted from the upper
    // edge, the same box begins at 40 - 30 - 6 = 4.
    EXPECT_EQ(box, (std::vector<GLint>{40, 30, 8, 6}));
    EXPECT_EQ(view->getScissorRect(), rect);
    EXPECT_EQ(view->pointsToPixels(rect), Rect(40, 4, 8, 6));
}

}  // namespace
}  // namespace engine
