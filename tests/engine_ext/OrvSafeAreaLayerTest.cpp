/*
 * Checks a layer that takes its place from the safe area of the screen, and a preview layer that
 * takes it from a shared manager instead.
 */
#include "engine_ext/ui/OrvSafeAreaLayer.h"

#include "engine/app/Platform.h"
#include "engine_ext/ui/EditorOrvSafeAreaLayer.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

class OrvSafeAreaLayerTest : public EngineTest {};

TEST_F(OrvSafeAreaLayerTest, StaysWhereTheScreenIsSafe) {
    Platform::setSafeAreaInsets({10, 20, 30, 40});
    const RefPtr<OrvSafeAreaLayer> layer = OrvSafeAreaLayer::create();
    // The layer has read the insets by now. Clearing them keeps them from other tests and must not
    // move it.
    Platform::setSafeAreaInsets({});
    // Attempts to move or resize the layer have no effect.
    layer->setPosition(100, 100);
    layer->setPosition(Vec2(100, 100));
    layer->setContentSize({1, 1});
    EXPECT_EQ(layer->getPosition(), Vec2(10, 20));
    EXPECT_EQ(layer->getContentSize(), Size(600, 1076));
}

TEST_F(OrvSafeAreaLayerTest, PreviewsFollowTheirManager) {
    auto* const manager = EditorOrvSafeAreaManager::getInstance();
    RefPtr<EditorOrvSafeAreaLayer> gone = EditorOrvSafeAreaLayer::create();
    const RefPtr<EditorOrvSafeAreaLayer> layer = EditorOrvSafeAreaLayer::create();
    manager->addOrvSafeAreaLayer(gone.get());
    EXPECT_EQ(layer->getBoundingBox(), Rect());
    // Drops the last reference held here to a layer the manager was told of; the update below must
    // cope with that.
    gone = nullptr;
    step();

    manager->updateSafeAreaRect({1, 2, 30, 40});
    EXPECT_EQ(layer->getBoundingBox(), Rect(1, 2, 30, 40));
    EXPECT_EQ(EditorOrvSafeAreaLayer::create()->getContentSize(), Size(30, 40));
    // The manager is shared, so its area is emptied again for later tests.
    manager->updateSafeAreaRect({});
}

}  // namespace
}  // namespace engine
