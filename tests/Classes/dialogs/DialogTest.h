#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/UI/WylLoading.h"
#include "engine/app/Director.h"
#include "engine/events/Event.h"
#include "tests/Classes/MapTest.h"
#include "tests/tools/FakeAds.h"
#include "tests/tools/FindNodes.h"

/// Plays the dialogs of the sample content by touch.
class DialogTest : public MapTest {
protected:
    /// The time in which any dialog has entered, or has answered a tap and left.
    static constexpr float settleSeconds = 0.45f;

    ~DialogTest() override { EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("assertion failed"))); }

    /// Adds the dialog to the scene and waits for its entrance.
    template <typename T>
    engine::WeakPtr<T> open(T* dialog) {
        stage.scene()->addChild(dialog);
        wait();
        return dialog;
    }

    void wait(float seconds = settleSeconds) { MapTest::wait(seconds); }
    /// Taps a member of the layer, without letting a frame pass.
    void tap(const QCoreLayer* layer, const char* member) { stage.tap(layer->getWorldPosition(member)); }
    /// Taps a member of the layer and waits for what follows.
    void click(const QCoreLayer* layer, const char* member) {
        tap(layer, member);
        wait();
    }
    static void pressBack() {
        engine::Director::getInstance()->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::back);
    }

    static bool shows(const QCoreLayer* layer, const char* member) {
        return layer->getByName(member)->isVisible();
    }
    static std::string textOf(const QCoreLayer* layer, const char* member) {
        return layer->getLabel(member)->getString();
    }

    /// Returns all nodes of a class in the scene.
    template <typename T>
    std::vector<T*> findAll() const {
        return findNodes<T>(stage.scene().get());
    }
    /// Returns the node of a class, or null unless the scene has exactly one.
    template <typename T>
    T* find() const {
        return findNode<T>(stage.scene().get());
    }

    /// Waits until the loading screen that is up has brought the next screen.
    void waitForNextScreen() {
        ASSERT_EQ(WylLoading::_loadingcount, 1);
        ASSERT_TRUE(stage.stepUntil([] { return WylLoading::_loadingcount == 0; }));
    }

    FakeAds ads;
};
