/*
 * Checks both directions between the engine and Java. RecordingBridge answers and records the
 * calls made by Device and Vibrator, while the gyroscope's native entry point is called directly,
 * as Java would do it. Readings arrive on another thread and wait for the director's main loop.
 */
#include "engine_ext/device/Device.h"

#include <gtest/gtest.h>
#include <jni.h>

#include <thread>

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/schedule/Scheduler.h"
#include "engine_ext/device/EventGyroscope.h"
#include "engine_ext/device/Vibrator.h"
#include "tests/tools/RecordingBridge.h"

extern "C" void Java_com_brisvale_engine_EngineAccelerometer_onGyroScopeSensorChanged(JNIEnv*, jclass, jfloat,
                                                                                      jfloat, jfloat, jlong);

namespace {

TEST(DeviceTest, SafeAreaIsAskedForOnlyWhereThereIsOne) {
    RecordingBridge java;
    java.answer("GetSafeAreaPercentage", std::vector<float>{0.9f, 0.95f});
    // Below API level 28 the full area is returned without asking Java, although an answer is
    // prepared.
    java.answer("getApiLevel", 27);
    EXPECT_EQ(Device::getSafeAreaPercentage(), std::pair(1.0f, 1.0f));
    EXPECT_TRUE(java.callsOf("GetSafeAreaPercentage").empty());
    java.answer("getApiLevel", 28);
    EXPECT_EQ(Device::getSafeAreaPercentage(), std::pair(0.9f, 0.95f));
    // An answer of one number instead of two counts as none, so both shares fall back to 1.
    java.answer("GetSafeAreaPercentage", std::vector<float>{0.9f});
    EXPECT_EQ(Device::getSafeAreaPercentage(), std::pair(1.0f, 1.0f));
}

TEST(DeviceTest, VibrationsReachTheDeviceOnlyWhenSwitchedOn) {
    RecordingBridge java;
    Vibrator* const vibrator = Vibrator::getInstance();
    const auto request = [vibrator] {
        vibrator->vibrate(3, 50);
        vibrator->vibrate("tick");
        vibrator->playVibrationSequence("1,2");
    };
    request();
    EXPECT_TRUE(java.calls().empty());
    vibrator->setEnable(true);
    request();
    // The vibrator is a singleton that outlives this test, and the test relies on finding it
    // switched off.
    vibrator->setEnable(false);

    std::vector<std::string> calls;
    for (const RecordingBridge::Call& call : java.calls())
        calls.push_back(call.method + call.signature);
    EXPECT_EQ(calls, (std::vector<std::string>{"vibrate(II)V", "vibratePredfined(Ljava/lang/String;)V",
                                               "playVibrationSequence(Ljava/lang/String;)V"}));
    EXPECT_EQ(java.calls()[0].arguments, (RecordingBridge::Arguments{3, 50}));
}

TEST(DeviceTest, GyroscopeIsHeardOnTheMainThread) {
    engine::Director* const director = engine::Director::getInstance();
    std::vector<Gyroscope> heard;
    std::thread::id thread;
    auto* const listener = EventListenerGyroscope::create([&](const Gyroscope& reading, engine::Event*) {
        heard.push_back(reading);
        thread = std::this_thread::get_id();
    });
    engine::Trackable owner;
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1, &owner);
    // Joining the thread first makes sure that the reading has been handed over, so an empty list
    // means it is waiting for the main loop.
    std::thread([] {
        // The axes are given in m/s² and heard in units of g with the sign turned: 9.80665 becomes
        // -1. The time goes from nanoseconds to seconds, 2'500'000'000 to 2.5.
        Java_com_brisvale_engine_EngineAccelerometer_onGyroScopeSensorChanged(nullptr, nullptr, 9.80665f, 0,
                                                                              -9.80665f, 2'500'000'000);
    }).join();
    EXPECT_TRUE(heard.empty());
    director->mainLoop(0);
    // An event with the listener's name but a string as its data must not be taken for a reading,
    // so the count stays at one.
    std::string text = "not a reading";
    director->getEventDispatcher()->dispatchCustomEvent(EventListenerGyroscope::listenerId, &text);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].x, -1);
    EXPECT_EQ(heard[0].y, 0);
    EXPECT_EQ(heard[0].z, 1);
    EXPECT_EQ(heard[0].timestamp, 2.5);
    EXPECT_EQ(thread, std::this_thread::get_id());
}

}  // namespace
