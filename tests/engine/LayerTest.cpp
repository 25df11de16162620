/*
 * Checks that a layer fills the window and hears touches, keys and tilts only while each kind is
 * switched on. A probe layer records what reaches it, and the tests send events through the
 * dispatcher or by tapping. Where two layers overlap, the one added later lies on top and is asked
 * first.
 */
#include "engine/scene/Layer.h"

#include <gmock/gmock.h>

#include "engine/events/Event.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

using testing::ElementsAre;

class ProbeLayer : public Layer {
public:
    // Returning true claims the touch, which is what allows a swallowing layer to keep it from
    // those below.
    bool onTouchBegan(engine::Touch*, Event*) override {
        touches++;
        return true;
    }
    // Stops every key it hears, so only the topmost listening layer records one.
    void onKeyReleased(int keyCode, Event* event) override {
        keys.push_back(keyCode);
        event->stopPropagation();
    }
    void onAcceleration(const Acceleration& acceleration, Event*) override { tilt = acceleration.x; }

    int touches = 0;
    std::vector<int> keys;
    double tilt = 0;
};

class LayerTest : public EngineTest {
protected:
    ProbeLayer* addLayer() {
        auto* const layer = engine::create<ProbeLayer>();
        scene->addChild(layer);
        return layer;
    }
};

TEST_F(LayerTest, CoversTheWindowFromItsLowerLeftCorner) {
    const ProbeLayer* const layer = addLayer();
    EXPECT_EQ(layer->getBoundingBox(), Rect(0, 0, 640, 1136));
}

TEST_F(LayerTest, HearsOnlyWhatIsSwitchedOn) {
    ProbeLayer* const layer = addLayer();
    // Sends one event of each kind, so the counts after each call show which switches were on.
    const auto sendAll = [this] {
        tap({10, 10});
        director->getEventDispatcher()->dispatchKeyReleased(KeyCode::back);
        director->getEventDispatcher()->dispatchAcceleration({0.5, 0, 0, 0});
    };
    sendAll();
    EXPECT_EQ(layer->touches, 0);
    EXPECT_THAT(layer->keys, ElementsAre());
    EXPECT_EQ(layer->tilt, 0);

    layer->setTouchEnabled(true);
    layer->setKeyboardEnabled(true);
    layer->setAccelerometerEnabled(true);
    sendAll();
    EXPECT_EQ(layer->touches, 1);
    EXPECT_THAT(layer->keys, ElementsAre(KeyCode::back));
    EXPECT_EQ(layer->tilt, 0.5);

    // The accelerometer stays on. The count of one from the round before must not grow.
    layer->setTouchEnabled(false);
    layer->setKeyboardEnabled(false);
    sendAll();
    EXPECT_EQ(layer->touches, 1);
    EXPECT_EQ(layer->keys.size(), 1u);
}

TEST_F(LayerTest, TopmostLayerGetsTheKeyAndMayKeepIt) {
    ProbeLayer* const low = addLayer();
    ProbeLayer* const high = addLayer();
    low->setKeyboardEnabled(true);
    high->setKeyboardEnabled(true);
    director->getEventDispatcher()->dispatchKeyReleased(KeyCode::menu);
    // The upper layer stops the event, so the lower one stays without a key although it listens
    // too.
    EXPECT_THAT(high->keys, ElementsAre(KeyCode::menu));
    EXPECT_THAT(low->keys, ElementsAre());
}

TEST_F(LayerTest, SwallowingMayChangeAtAnyTime) {
    ProbeLayer* const low = addLayer();
    ProbeLayer* const high = addLayer();
    low->setTouchEnabled(true);
    // Set before touch is enabled, so the first tap passes through and both layers count one.
    high->setSwallowsTouches(false);
    high->setTouchEnabled(true);
    tap({});
    EXPECT_EQ(low->touches, 1);
    // Changed while the layer is already listening. The second tap raises only the upper count, to
    // two.
    high->setSwallowsTouches(true);
    tap({});
    EXPECT_EQ(low->touches, 1);
    EXPECT_EQ(high->touches, 2);
}

}  // namespace
}  // namespace engine
