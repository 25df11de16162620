/*
 * Sends values, logs and events across the bridge between C++ and Java and checks what arrives on
 * the other side. Most calls go to a Java peer that echoes or combines its arguments; other Java
 * classes call back into native code, and input from there takes effect when a frame is drawn. The
 * JVM lives as long as the process, and so do the engine's singletons. A test that changes state
 * there, such as the Java log or the bake cache, therefore has to put it right before it ends.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/java/JavaCall.h"
#include "engine/sprite/VideoPlayer.h"
#include "engine/ui/TextEntry.h"
#include "kvstore/Log.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "tests/java/JavaTest.h"
#include "tests/lumora/bake/SquareFigure.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"

using namespace engine;
using testing::HasSubstr;

/// When asked to load "libengine.so", the JVM finds this function and treats the library as statically linked
/// into the program.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad_engine(JavaVM* machine, void* reserved) {
    // For a statically linked library the JVM looks for JNI_OnLoad_engine and not for the plain
    // name, so the engine's own start function has to be called by hand.
    JNI_OnLoad(machine, reserved);
    // JNI accepts statically linked libraries from version 1.8 on, so this is returned whatever
    // the engine's function answers.
    return JNI_VERSION_1_8;
}

namespace {

constexpr const char* peer = "com/brisvale/test/Peer";
constexpr const char* javaLog = "com/brisvale/test/JavaLog";

using JavaBridgeTest = JavaTest;

// The candy lies beyond U+FFFF: four bytes in UTF-8, but two UTF-16 units in Java. JNI's modified
// UTF-8 would write it as six bytes, so its string functions alone cannot carry it unchanged.
TEST_F(JavaBridgeTest, TextsComeBackAsTheyWere) {
    for (const std::string text : {"", "plain", "süß", "关卡", "\U0001F36C candy"})
        EXPECT_EQ(java::callString(peer, "echo", {text}), text);
}

TEST_F(JavaBridgeTest, MalformedTextStaysValidForBothSides) {
    // The three bytes are the start of a four-byte character and become one replacement character,
    // not three.
    EXPECT_EQ(java::callString(peer, "echo", {std::string("cut \xF0\x9F\x8D")}), "cut \uFFFD");
    // C0 80 is how JNI's modified UTF-8 writes a zero character. In plain UTF-8 it is malformed,
    // and the pair is replaced as one.
    EXPECT_EQ(java::callString(peer, "echo", {std::string("\xC0\x80 \xFF")}), "\uFFFD \uFFFD");
    // The length is given because the constructor would otherwise stop at the zero and test only
    // "a".
    EXPECT_EQ(java::callString(peer, "echo", {std::string("a\0b", 3)}), std::string("a\0b", 3));
}

TEST_F(JavaBridgeTest, ArgumentsAndResultsOfEveryKind) {
    // 1 + 1099511627776 + 0.5 + 0.25 = 1099511627777.75, which leaves the minus sign to the
    // boolean. The shifted number needs more than 32 bits, so a long that is cut to an int would
    // show.
    EXPECT_EQ(java::callDouble(peer, "sum", {int32_t(1), int64_t(1) << 40, 0.5f, 0.25, true}),
              -(1099511627777.75));
    // Java's bytes are signed, so 255 is -1 over there and has to come back as 255.
    EXPECT_EQ(java::callBytes(peer, "echo", {java::Bytes{0, 255, 7}}), (java::Bytes{0, 255, 7}));
    EXPECT_EQ(java::callInts(peer, "echo", {std::vector<int32_t>{7, -2}}), (std::vector<int32_t>{7, -2}));
    EXPECT_EQ(java::callFloats(peer, "echo", {std::vector<float>{1.5f, -2}}), (std::vector<float>{1.5f, -2}));
    const std::vector<std::string> texts{"one", "", "three"};
    EXPECT_EQ(java::callStrings(peer, "echo", {texts}), texts);
    EXPECT_EQ(java::callString(peer, "nothing"), "");
    EXPECT_EQ(java::callBytes(peer, "noBytes"), java::Bytes());
    EXPECT_EQ(java::callStrings(peer, "noTexts"), std::vector<std::string>());
}

TEST_F(JavaBridgeTest, WhatIsMissingOrThrowsAnswersTheDefault) {
    // The default is true here because a plain false could also come from a call that ignores the
    // default.
    EXPECT_TRUE(java::callBool(peer, "noSuchMethod", {}, true));
    EXPECT_EQ(java::callInt("com/brisvale/NoSuchClass", "echo"), 0);
    EXPECT_EQ(java::callInt(peer, "fail", {}, 7), 7);
    // An exception that is still pending would spoil the next JNI call, so a normal call has to
    // work right after the failures.
    EXPECT_EQ(java::callString(peer, "echo", {std::string("goes on")}), "goes on");
}

TEST_F(JavaBridgeTest, ArgumentsThatExceedJavasMemoryPreventTheCall) {
    // 40 << 20 is 41943040 bytes, meant to be more than the Java heap can take as one array.
    const java::Bytes tooMany(40 << 20);
    EXPECT_TRUE(java::callBool(peer, "isCalledWith", {java::Bytes{1}, "text"}));
    // The method answers true when it is reached with its arguments, as the calls before and after
    // show. False therefore means that it was not called with an argument missing.
    EXPECT_FALSE(java::callBool(peer, "isCalledWith", {tooMany, "text"}));
    EXPECT_TRUE(java::callBool(peer, "isCalledWith", {java::Bytes{1}, "text"}));
}

TEST_F(JavaBridgeTest, AnyThreadMayCall) {
    std::string answer;
    // A thread that C++ starts is unknown to the JVM until it is attached. join() makes sure that
    // the answer is complete before it is read.
    std::thread([&] { answer = java::callString(peer, "echo", {std::string("from a thread")}); }).join();
    EXPECT_EQ(answer, "from a thread");
}

TEST_F(JavaBridgeTest, ManyCallsLeaveNoReferencesBehind) {
    const std::string text(1000, 'x');
    // Each round makes a Java string for the argument and one for the result. This thread does not
    // return to Java in between, so local references that are not released would pile up to 40000.
    for (int i = 0; i < 20000; i++)
        ASSERT_EQ(java::callString(peer, "echo", {text}).size(), text.size());
}

TEST_F(JavaBridgeTest, EveryLogGoesThroughJava) {
    java::callVoid(javaLog, "capture");
    // Logs from another thread too, since the way to Java must not depend on the main thread.
    std::thread([] { platformLog(4, "main", "süß"); }).join();
    kv::log(kv::LogLevel::Error, "full");
    EXPECT_EQ(java::callString(javaLog, "release"), "[main] süß\n[kvstore] full\n");
}

TEST_F(JavaBridgeTest, ALineThatJavaCannotLogGoesToStandardError) {
    // Done before the capture starts, so that the captured text belongs to the line logged below.
    java::callVoid(javaLog, "breakDown");
    testing::internal::CaptureStderr();
    engine::log("still heard");
    const std::string printed = testing::internal::GetCapturedStderr();
    // The answer is dropped; the call is for its effect on the Java log, which later tests in this
    // process share.
    java::callString(javaLog, "release");
    EXPECT_THAT(printed, HasSubstr("[engine] still heard"));
}

TEST_F(JavaBridgeTest, TypingOnTheJavaSideReachesTheTextField) {
    struct Field final : TextEntryClient {
        void onTextEntered(const std::string& text) override { heard.push_back(text); }
        void onTextEntryEnded(bool byReturn) override { heard.emplace_back(byReturn ? "return" : "end"); }
        std::vector<std::string> heard;
    };
    constexpr const char* textField = "com/brisvale/engine/TextField";
    Field field;
    TextEntry::start(&field, {.text = "a", .maxLength = 2});
    // The candy counts as one character although Java stores it in two units, so "a" and the candy
    // just fill the maximum of 2. The "x" finds no room and is not reported, and erasing takes the
    // whole candy away.
    java::callVoid(textField, "type", {std::string("\U0001F36C")});
    java::callVoid(textField, "type", {std::string("x")});
    java::callVoid(textField, "erase");
    java::callVoid(textField, "confirm");
    Platform::drawFrame(0);
    EXPECT_THAT(field.heard, testing::ElementsAre("a\U0001F36C", "a", "return"));
    // The default is true, so a missing method cannot pass for a closed field.
    EXPECT_FALSE(java::callBool(textField, "isOpen", {}, true));
}

TEST_F(JavaBridgeTest, VideosArePlayedOnTheJavaSide) {
    SteppedEngine engine;
    VideoPlayer* const player = VideoPlayer::create();
    player->setContentSize({64, 36});
    player->setFileName("/patch/film.mp4");
    player->setLooping(true);
    engine.scene()->addChild(player);

    testing::internal::CaptureStderr();
    player->play();
    engine.step();
    // The 1 is the video's number, the same as in the printed lines. Java reports the end, and the
    // player is closed in answer.
    java::callVoid("com/brisvale/engine/VideoPlayer", "nativeEnded", {1});
    engine.step();
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "device: video 1: /patch/film.mp4, looping\n"
              "device: video 1: 64 x 36 at 0, 1100\n"
              "device: video 1: closed\n");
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
    // Making the object is enough for Java to find it: it is passed to no one. The last two
    // numbers expected below were not set by the game and come from the defaults of
    // SurfaceAttributes.
    const Game game;
    EXPECT_EQ(java::callString(peer, "surfaceAttributes"), "[5, 6, 5, 0, 24, 8]");
}

TEST_F(JavaBridgeTest, TheAppDescribesItsScreen) {
    // The density comes first. The values 20 and 90 differ, so bottom and top cannot be mixed up
    // unnoticed.
    java::callVoid("com/brisvale/engine/EngineRenderer", "nativeSetScreen",
                   {420.0f, 0.0f, 20.0f, 0.0f, 90.0f});
    EXPECT_EQ(Platform::getScreenDensity(), 420);
    EXPECT_EQ(Platform::getSafeAreaInsets().bottom, 20);
    EXPECT_EQ(Platform::getSafeAreaInsets().top, 90);
}

TEST_F(JavaBridgeTest, BakeFilesAreReadByRanges) {
    const TestAssets assets;
    assets.makeFolder("figures");
    writeBakeFile(assets.path("figures/hero.obk"), {{.name = "walk", .frames = 7}, {.name = "jump"}});
    // The cache would outlive a release, so it is off while this test swaps the file under the
    // manager.
    EngineConfig::setCharacterObkCache(false);
    OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
    manager->loadAnimationFile("hero", "figures/", true);
    const OrvAnimationBakeModel* const walk = manager->getAnimateByName("hero", "walk");
    ASSERT_TRUE(walk);
    EXPECT_EQ(walk->getTotalBakeFrame(), 7);

    // Only the index was read when the file was loaded.
    assets.write("figures/hero.obk", "cut");
    // The index still knows "jump", but its range is gone from the file that now holds three
    // bytes, so the lookup must give null.
    EXPECT_FALSE(manager->getAnimateByName("hero", "jump"));
    manager->releaseAimationFile("hero");
    manager->loadAnimationFile("hero", "figures/", true);
    EXPECT_FALSE(manager->getAnimateByName("hero", "walk"));
    // The setting and the manager are shared by the whole process, so both are reset for the tests
    // that follow.
    EngineConfig::setCharacterObkCache(true);
    OrvSpineBakeManage::destoryInstance();
}

TEST_F(JavaBridgeTest, NativeInputReachesTheNextFrame) {
    int heard = 0;
    EventListenerKeyboard* const keys = EventListenerKeyboard::create();
    keys->onKeyReleased = [&](int keyCode, Event*) { heard = keyCode; };
    EventDispatcher* const dispatcher = Director::getInstance()->getEventDispatcher();
    Trackable owner;
    dispatcher->addEventListenerWithFixedPriority(keys, 1, &owner);

    java::callVoid(peer, "releaseKey", {int32_t(KeyCode::back)});
    // The key is kept until the next frame, so the listener has heard nothing when the Java call
    // returns.
    EXPECT_EQ(heard, 0);
    Platform::drawFrame(0);
    EXPECT_EQ(heard, KeyCode::back);
}

}  // namespace
