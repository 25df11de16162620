#pragma once

#include <gtest/gtest.h>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/RefPtr.h"
#include "engine/events/EventDispatcher.h"
#include "engine/scene/Scene.h"

namespace engine {

/// A running engine without a GPU: a view of 640 x 1136 points and a fresh, empty scene on it. Frames go on
/// only by step().
class EngineTest : public testing::Test {
protected:
    EngineTest() {
        director->setView(View::create({640, 1136}));
        director->startAnimation();
        scene = Scene::create();
        director->runWithScene(scene.get());
        director->setNextDeltaTimeZero();
        step();
    }

    /// Destroys what the test left in the scene, while the members of derived fixtures still live.
    void TearDown() override {
        director->getEventDispatcher()->cancelAllTouches();
        director->runWithScene(Scene::create());
        scene = nullptr;
        director->startAnimation();
        step();
    }

    /// Runs whole frames of `dt` seconds each.
    void step(int frames = 1, float dt = 1.0f / 60) {
        for (int i = 0; i < frames; i++)
            director->mainLoop(dt);
    }

    using Touch = EventDispatcher::TouchPhase;
    void touch(Touch phase, Vec2 worldPoint, int id = 0) {
        director->getEventDispatcher()->dispatchTouch(id, phase, worldPoint);
    }
    void tap(Vec2 worldPoint) {
        touch(Touch::Began, worldPoint);
        touch(Touch::Ended, worldPoint);
    }

    Director* const director = Director::getInstance();
    RefPtr<Scene> scene;
};

}  // namespace engine
