#pragma once

#include <gtest/gtest.h>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "tests/tools/SteppedEngine.h"

namespace engine {

/// A fixture with a SteppedEngine and short names for its operations. A derived fixture adds the other tools
/// of tests/tools as members, in any order.
class EngineTest : public testing::Test {
protected:
    using Touch = SteppedEngine::TouchPhase;

    /// Destroys the nodes left in the scene while the members of derived fixtures still exist.
    void TearDown() override { stage.clear(); }

    void step(int frames = 1, float dt = SteppedEngine::frameSeconds) { stage.step(frames, dt); }
    void touch(Touch phase, Vec2 worldPoint, int id = 0) { stage.touch(phase, worldPoint, id); }
    void tap(Vec2 worldPoint) { stage.tap(worldPoint); }

    SteppedEngine stage;
    const RefPtr<Scene>& scene = stage.scene();
    FakeClock& clock = stage.clock();
    Director* const director = Director::getInstance();
};

}  // namespace engine
