/*
 * Draws mattes, which show a background through a mask, and compares single pixels of the picture.
 * The fixture's matte covers 0 to 40 in both directions of a 60 x 60 picture, and its mask covers
 * the left half: x = 10 lies under the mask, x = 30 beside it, and (50, 50) outside the matte. Its
 * first child holds the background and its second the mask, and the tests reach through them to
 * change the content. After a change, the frames have to be drawn again before a pixel is read.
 */
#include "engine_ext/clipping/MatteNode.h"

#include "engine/ui/ScrollView.h"
#include "engine_ext/clipping/MatteRenderNode.h"
#include "engine_ext/clipping/PolygonClippingNode.h"
#include "tests/engine/PictureTest.h"

namespace engine {
namespace {

using Type = MatteNode::AlgorithmType;

/// A white background that covers 40 x 40 points, seen through a mask that covers the left half.
class MatteNodeTest : public PictureTest {
protected:
    MatteNodeTest() {
        openPicture(60, 60);
        place(matte.get());
        matte->addBackgroundNode(makeSquare(0, 0, 40, white));
        matte->addMaskNode(makeHalf(white));
    }

    void place(MatteNode* node) {
        node->setContentSize({40, 40});
        // The position is that of the centre, so the matte begins at the corner of the picture.
        node->setPosition(20, 20);
    }
    Sprite* makeHalf(Color3B color) {
        Sprite* const half = makeSquare(0, 0, 40, color);
        half->setScaleX(0.5f);
        return half;
    }

    void expectGrey(int x, int y, int value) {
        // The tolerance of 2 leaves room for rounding when colours pass through pictures of 8 bits
        // per channel.
        EXPECT_NEAR(color(x, y).r, value, 2) << "at " << x << ", " << y;
        EXPECT_EQ(color(x, y).r, color(x, y).b);
    }

    const RefPtr<MatteNode> matte = MatteNode::create();
};

TEST_F(MatteNodeTest, ShowsTheBackgroundThroughTheMask) {
    // For alpha only the coverage counts, so a grey mask shows the full 255. Luminance weighs the
    // colour: grey 128 lets 128 through, and pure green about 0.587 x 255 = 150. The inverted
    // types give the rest, 255 - 128 = 127, and everything where there is no mask. A type outside
    // the list shows nothing.
    const struct {
        Type type;
        Color3B mask;
        int left;
        int right;
    } cases[] = {{Type::Alpha, {128, 128, 128}, 255, 0},
                 {Type::InvertedAlpha, {128, 128, 128}, 0, 255},
                 {Type::Luminance, {128, 128, 128}, 128, 0},
                 {Type::Luminance, {0, 255, 0}, 150, 0},
                 {Type::InvertedLuminance, {128, 128, 128}, 127, 255},
                 {Type(4), {255, 255, 255}, 0, 0}};
    draw(matte.get());
    for (const auto& item : cases) {
        SCOPED_TRACE(int(item.type));
        matte->setAlgorithmType(item.type);
        // Only the content is removed; the picture that holds it must stay, since the next mask is
        // added to it.
        matte->getChildren().at(1)->removeAllChildren();
        matte->addMaskNode(makeHalf(item.mask));
        drawFrames();
        expectGrey(10, 20, item.left);
        expectGrey(30, 20, item.right);
        expectGrey(50, 50, 0);
    }
}

TEST_F(MatteNodeTest, KeepsTheColoursOfTransparentContent) {
    const RefPtr<Node> root = Node::create();
    root->addChild(makeSquare(0, 0, 60, white));
    root->addChild(matte.get());
    matte->getChildren().at(0)->getChildren().at(0)->setOpacity(128);
    draw(root.get());
    // Half transparent white over white stays white. If the opacity were applied to the colour
    // twice, about 64 + 127 = 191 would be left.
    expectGrey(10, 20, 255);

    // Also when the result is the content of another matte.
    const RefPtr<MatteNode> outer = MatteNode::create();
    outer->setContentSize({60, 60});
    outer->setPosition(30, 30);
    outer->addMaskNode(makeSquare(0, 0, 60, white));
    // A node has one parent at a time, so the matte leaves the root before it goes into the outer
    // one. The fixture's pointer keeps it alive in between.
    matte->removeFromParent();
    outer->addBackgroundNode(matte.get());
    root->addChild(outer.get());
    drawFrames();
    expectGrey(10, 20, 255);

    root->getChildren().at(0)->setColor(black);
    drawFrames();
    // Over black, half of the white remains, which shows that the opacity still has its effect
    // after two mattes.
    expectGrey(10, 20, 128);
    expectGrey(30, 20, 0);
}

TEST_F(MatteNodeTest, PicturesFollowTheSizeAndMove) {
    // The content is larger than any size used here, so the edges that are seen come from the
    // matte itself, which now covers x from 0 to 60 and y from 20 to 40.
    matte->getChildren().at(0)->getChildren().at(0)->setContentSize({200, 200});
    matte->setContentSize({60, 20});
    matte->setPosition(30, 30);
    draw(matte.get());
    expectGrey(10, 30, 255);
    expectGrey(30, 30, 0);
    expectGrey(10, 45, 0);

    // The mask now covers x from 30 to 50, so the two points change places.
    matte->getChildren().at(1)->getChildren().at(0)->setPosition(30, 0);
    drawFrames();
    expectGrey(10, 30, 0);
    expectGrey(40, 30, 255);

    // Without an area nothing may be drawn, not even the picture of the frame before.
    matte->setContentSize({0, 20});
    drawFrames();
    expectGrey(40, 30, 0);
}

TEST_F(MatteNodeTest, ClippingWorksInAPicture) {
    PolygonClippingNode* const clipping =
        PolygonClippingNode::createWithData({{0, 0}, {40, 0}, {40, 20}, {0, 20}}, false, false);
    clipping->addChild(makeSquare(0, 0, 40, white));
    matte->getChildren().at(0)->removeAllChildren();
    matte->addBackgroundNode(clipping);
    draw(matte.get());
    expectGrey(10, 10, 255);
    expectGrey(10, 30, 0);
}

TEST_F(MatteNodeTest, AScrollViewInAPictureIsClippedWhereItIsDrawn) {
    ScrollView* const view = ScrollView::create({30, 30});
    view->addChild(makeSquare(0, 0, 40, white));
    matte->getChildren().at(0)->removeAllChildren();
    matte->addBackgroundNode(view);
    matte->setPosition(40, 40);
    draw(matte.get());
    // The matte begins at (20, 20), so the view covers 20 to 50 on the screen but 0 to 30 in its
    // picture. This point is (5, 5) there and would be cut off if the view were clipped by its
    // place on the screen.
    expectGrey(25, 25, 255);
    expectGrey(25, 45, 255);
    expectGrey(25, 55, 0);
}

TEST_F(MatteNodeTest, TakesTwoRenderNodesOnly) {
    const RefPtr<MatteNode> node = MatteNode::createFromLumora();
    place(node.get());
    draw(node.get());
    // Each of the three ways to add a child refuses a node of the wrong type.
    node->addChild(makeSquare(0, 0, 40, white));
    node->addChild(Node::create(), 0, 5);
    node->addChild(Node::create(), 0, "content");
    EXPECT_EQ(node->getChildrenCount(), 0u);

    // The first picture, red, becomes the background and the second, white, the mask. Nothing is
    // shown with none or only one of them.
    for (const Color3B color : {red, white}) {
        drawFrames();
        EXPECT_EQ(this->color(10, 20), black) << "a picture is missing";
        MatteRenderNode* const picture = MatteRenderNode::create();
        picture->addChild(makeSquare(0, 0, 40, color));
        node->addChild(picture);
    }
    node->addChild(MatteRenderNode::create());
    EXPECT_EQ(node->getChildrenCount(), 2u);
    drawFrames();
    EXPECT_EQ(color(10, 20), red);

    // A render node that is removed can be replaced by another.
    node->removeChild(node->getChildren().at(0));
    drawFrames();
    EXPECT_EQ(color(10, 20), black);
    MatteRenderNode* const picture = MatteRenderNode::create();
    picture->addChild(makeSquare(0, 0, 40, blue));
    node->addChild(picture);
    drawFrames();
    // The new picture takes the free place of the background. If the remaining mask had moved up
    // into it, white would be seen.
    EXPECT_EQ(color(10, 20), blue);
}

TEST_F(MatteNodeTest, APictureThatHasLeftGetsNoMoreContent) {
    // The copy of the list holds on to the pictures, so they can still be examined after the matte
    // has let them go.
    const RefVector<Node> pictures = matte->getChildren();
    matte->removeAllChildren();
    matte->addBackgroundNode(Node::create());
    matte->addMaskNode(Node::create());
    for (const Node* picture : pictures)
        EXPECT_EQ(picture->getChildrenCount(), 1u);
}

}  // namespace
}  // namespace engine
