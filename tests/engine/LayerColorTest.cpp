/*
 * Checks plain and gradient colour layers and their use as stencils, by reading single pixels of a
 * small picture. Each test draws its layer once, then changes properties and draws further frames,
 * so it also shows that changes reach a layer already in use. The expected values follow from
 * opacity, position along the gradient or overlapping areas.
 */
#include "engine/sprite/LayerColor.h"

#include "engine/sprite/ClippingNode.h"
#include "engine/sprite/LayerGradient.h"
#include "tests/engine/PictureTest.h"

namespace engine {
namespace {

class LayerColorTest : public PictureTest {};

TEST_F(LayerColorTest, FillsTheWindowWithItsColour) {
    openPicture(40, 20);
    LayerColor* layer = LayerColor::create();
    draw(layer);
    EXPECT_EQ(color(39, 19), Color3B::black);

    layer->setColor(white);
    layer->setOpacity(128);
    // White at opacity 128 gives 128 over black in both modes, provided that the colour is
    // multiplied by alpha only once.
    for (const BlendFunc blend : {BlendFunc::premultiplied, BlendFunc::nonPremultiplied}) {
        layer->setBlendFunc(blend);
        drawFrames();
        EXPECT_NEAR(color(39, 19).r, 128, 1);
    }
}

TEST_F(LayerColorTest, GradientRunsAlongItsVector) {
    openPicture(100, 100);
    LayerGradient* layer = LayerGradient::create({255, 0, 0, 255}, {0, 255, 0, 255});
    draw(layer);
    // Pixels are sampled at their centres, half a pixel inside the edge, so the outermost ones are
    // slightly mixed and need the tolerance.
    EXPECT_NEAR(color(50, 99).r, 255, 3);
    EXPECT_NEAR(color(50, 0).g, 255, 3);
    EXPECT_NEAR(color(10, 50).r, 128, 3);

    // With a diagonal vector, the other two corners are halfway between the colours.
    layer->setVector({5, 5});
    drawFrames();
    EXPECT_NEAR(color(0, 0).r, 255, 3);
    EXPECT_NEAR(color(99, 99).g, 255, 3);
    EXPECT_NEAR(color(0, 99).r, 128, 3);
    EXPECT_NEAR(color(99, 0).r, 128, 3);

    // Now the colour runs from left to right. The start is dimmed to 128 by the layer's opacity,
    // and the end vanishes because its own opacity is 0.
    layer->setVector({1, 0});
    layer->setEndOpacity(0);
    layer->setOpacity(128);
    drawFrames();
    EXPECT_NEAR(color(0, 50).r, 128, 3);
    EXPECT_NEAR(color(99, 50).g, 0, 3);
}

TEST_F(LayerColorTest, CutsOutItsShapeEvenWhenTransparent) {
    openPicture(60, 60);
    LayerColor* stencil = LayerColor::create();
    // The stencil keeps its default colour and covers 10 to 30 in both directions. Only its shape
    // matters.
    stencil->setContentSize({20, 20});
    stencil->setPosition(10, 10);
    ClippingNode* outer = ClippingNode::create(stencil);
    LayerColor* content = LayerColor::create({255, 0, 0, 255});
    // A global z order must not let the content escape the clipping.
    content->setGlobalZOrder(5);
    outer->addChild(content);
    draw(outer);
    EXPECT_EQ(color(15, 15), red);
    EXPECT_EQ(color(35, 15), Color3B::black);

    // With nested clipping nodes, both clip.
    LayerColor* half = LayerColor::create();
    half->setContentSize({15, 60});
    ClippingNode* inner = ClippingNode::create(half);
    inner->addChild(LayerColor::create({0, 255, 0, 255}), 1);
    outer->addChild(inner);
    // With equal global order the later child lies on top, so green covers red where both show: x
    // from 10 to 15.
    content->setGlobalZOrder(0);
    drawFrames();
    EXPECT_EQ(color(12, 15), green);
    EXPECT_EQ(color(17, 15), red);
    EXPECT_EQ(color(5, 15), Color3B::black);

    // Only the outer cut is reversed. The inner one still ends at x = 15, so green shows at x = 5
    // and red at x = 35.
    outer->setInverted(true);
    drawFrames();
    EXPECT_EQ(color(12, 15), Color3B::black);
    EXPECT_EQ(color(5, 15), green);
    EXPECT_EQ(color(35, 15), red);

    // Without a stencil nothing is cut, even though the node is still inverted.
    outer->setStencil(nullptr);
    drawFrames();
    EXPECT_EQ(color(17, 15), red);
}

}  // namespace
}  // namespace engine
