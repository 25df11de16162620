/*
 * Changes the surface size under an open scene and checks that ScreenLayout::update leaves the
 * open nodes on the same pixels while the scene takes the new visible size.
 */
#include "Classes/DarvCore/ScreenLayout.h"

#include <gmock/gmock.h>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/scene/Layer.h"
#include "tests/tools/SteppedEngine.h"

namespace {

using engine::Rect;
using engine::Size;

TEST(ScreenLayoutTest, WhatIsOpenKeepsItsPlaceWhileTheNextScreenGetsTheWholeSurface) {
    const SteppedEngine stage;
    engine::View* const view = engine::Director::getInstance()->getView();
    ScreenLayout::apply(view);
    engine::Node* const layer = engine::Layer::create();
    layer->setScale(1.2f);
    engine::Node* const node = engine::Node::create();
    node->setContentSize({50, 40});
    node->setPosition(100, 200);
    for (engine::Node* const open : {layer, node})
        stage.scene()->addChild(open);
    // Places are compared in pixels, because the same point can fall on another pixel once the
    // layout changes.
    const auto places = [&] {
        std::vector<Rect> pixels;
        for (const engine::Node* const open : stage.scene()->getChildren())
            pixels.push_back(view->pointsToPixels(
                open->getNodeToWorldTransform().transformRect({{}, open->getContentSize()})));
        return pixels;
    };

    for (const Size& surface : {Size(1080, 2340), Size(2340, 1080), Size(1812, 2176)}) {
        view->setFrameSize(surface);
        // Taken after the resize but before the update, so the comparison shows the effect of the
        // update alone.
        const std::vector<Rect> before = places();
        EXPECT_TRUE(ScreenLayout::update());
        EXPECT_EQ(places(), before);
        EXPECT_EQ(stage.scene()->getContentSize(), view->getVisibleSize());
        // With no further change of size there is nothing left to do.
        EXPECT_FALSE(ScreenLayout::update());
    }
    // Pixels count down from the top and points up from the bottom, so the first pixel lies at the
    // full height.
    EXPECT_EQ(view->pixelsToPoints(0, 0), engine::Vec2(0, 1136));
}

}  // namespace
