#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <iostream>
#include <thread>

#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/java/JavaCall.h"
#include "host/JavaMachine.h"

using namespace engine;
using testing::HasSubstr;
using testing::Not;

namespace {

constexpr const char* peer = "com/brisvale/test/Peer";

/// Both sides talk with the machine's checks of native calls on; what these print fails the test.
class JavaBridgeTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        ASSERT_TRUE(JavaMachine::start(BRISVALE_JAVA_CLASSES, BRISVALE_LIBRARY, true));
    }

    void SetUp() override { testing::internal::CaptureStdout(); }

    void TearDown() override {
        const std::string printed = testing::internal::GetCapturedStdout();
        std::cout << printed;
        EXPECT_THAT(printed, Not(HasSubstr("WARNING"))) << "The checks of native calls complain.";
    }
};

TEST_F(JavaBridgeTest, TextsComeBackAsTheyWere) {
    for (const std::string text : {"", "plain", "süß", "关卡", "\U0001F36C candy"})
        EXPECT_EQ(java::callString(peer, "echo", {text}), text);
}

TEST_F(JavaBridgeTest, MalformedTextStaysValidForBothSides) {
    EXPECT_EQ(java::callString(peer, "echo", {std::string("cut \xF0\x9F\x8D")}), "cut \uFFFD");
    EXPECT_EQ(java::callString(peer, "echo", {std::string("\xC0\x80 \xFF")}), "\uFFFD\uFFFD \uFFFD");
    EXPECT_EQ(java::callString(peer, "echo", {std::string("a\0b", 3)}), std::string("a\0b", 3));
}

TEST_F(JavaBridgeTest, ArgumentsAndResultsOfEveryKind) {
    EXPECT_EQ(java::callDouble(peer, "sum", {int32_t(1), int64_t(1) << 40, 0.5f, 0.25, true}),
              -(1099511627777.75));
    EXPECT_EQ(java::callBytes(peer, "echo", {java::Bytes{0, 255, 7}}), (java::Bytes{0, 255, 7}));
    EXPECT_EQ(java::callFloats(peer, "echo", {std::vector<float>{1.5f, -2}}), (std::vector<float>{1.5f, -2}));
    const std::vector<std::string> texts{"one", "", "three"};
    EXPECT_EQ(java::callStrings(peer, "echo", {texts}), texts);
    EXPECT_EQ(java::callString(peer, "nothing"), "");
}

TEST_F(JavaBridgeTest, WhatIsMissingOrThrowsAnswersTheDefault) {
    EXPECT_TRUE(java::callBool(peer, "noSuchMethod", {}, true));
    EXPECT_EQ(java::callInt("com/brisvale/NoSuchClass", "echo"), 0);
    EXPECT_EQ(java::callInt(peer, "fail", {}, 7), 7);
    EXPECT_EQ(java::callString(peer, "echo", {std::string("goes on")}), "goes on");
}

TEST_F(JavaBridgeTest, AnyThreadMayCall) {
    std::string answer;
    std::thread([&] { answer = java::callString(peer, "echo", {std::string("from a thread")}); }).join();
    EXPECT_EQ(answer, "from a thread");
}

TEST_F(JavaBridgeTest, ManyCallsLeaveNoReferencesBehind) {
    const std::string text(1000, 'x');
    for (int i = 0; i < 20000; i++)
        ASSERT_EQ(java::callString(peer, "echo", {text}).size(), text.size());
}

TEST_F(JavaBridgeTest, TheAppMakesTheSurfaceThatTheGameAsksFor) {
    class Game : public Application {
        SurfaceAttributes initGLContextAttrs() override {
            return {.red = 5, .green = 6, .blue = 5, .alpha = 0};
        }
        bool applicationDidFinishLaunching() override { return true; }
        void applicationDidEnterBackground() override {}
        void applicationWillEnterForeground() override {}
    };
    const Game game;
    EXPECT_EQ(java::callString(peer, "surfaceAttributes"), "[5, 6, 5, 0, 24, 8]");
}

TEST_F(JavaBridgeTest, TheAppDescribesItsScreen) {
    java::callVoid("com/brisvale/engine/EngineRenderer", "nativeSetScreen",
                   {420.0f, 0.0f, 20.0f, 0.0f, 90.0f});
    EXPECT_EQ(Platform::getScreenDensity(), 420);
    EXPECT_EQ(Platform::getSafeAreaInsets().bottom, 20);
    EXPECT_EQ(Platform::getSafeAreaInsets().top, 90);
}

TEST_F(JavaBridgeTest, NativeInputReachesTheNextFrame) {
    int heard = 0;
    EventListenerKeyboard* const keys = EventListenerKeyboard::create();
    keys->onKeyReleased = [&](int keyCode, Event*) { heard = keyCode; };
    EventDispatcher* const dispatcher = Director::getInstance()->getEventDispatcher();
    Trackable owner;
    dispatcher->addEventListenerWithFixedPriority(keys, 1, &owner);

    java::callVoid(peer, "releaseKey", {int32_t(KeyCode::back)});
    EXPECT_EQ(heard, 0);
    Platform::drawFrame(0);
    EXPECT_EQ(heard, KeyCode::back);
}

}  // namespace
