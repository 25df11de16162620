/*
 * Runs a VideoPlayer against a recorded bridge and compares the calls the app receives. Requests
 * such as play or a new position take effect in the next step, which sends "open", "update" or
 * "close" only if something differs from what the app knows. Each opened video has a number, by
 * which reports of its end find the right one.
 */
#include "engine/sprite/VideoPlayer.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/files/FileUtils.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/RecordingBridge.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace engine {
namespace {

/// A video of 64 x 36 points whose lower left corner is at (10, 20), in an app that records what it is asked.
class VideoPlayerTest : public EngineTest {
protected:
    VideoPlayerTest() {
        device.write("package/film.mp4", "film");
        java.answer("open", true);
        player->setContentSize({64, 36});
        player->setPosition(10, 20);
        player->setFileName("film.mp4");
        scene->addChild(player.get());
    }

    /// Returns what the app has been asked since the last call: the method, and its arguments after the
    /// number of the video.
    std::vector<std::string> takeCalls() {
        std::vector<std::string> calls;
        for (const RecordingBridge::Call& call : java.calls()) {
            std::string text = call.method;
            // The first argument is the number of the video, which differs from one opening to the
            // next, so the texts leave it out.
            for (size_t i = 1; i < call.arguments.size(); i++)
                text += " " + std::visit(Describe(), call.arguments[i]);
            calls.push_back(text);
        }
        java.forgetCalls();
        return calls;
    }

    /// Plays the video and returns its number.
    int32_t play() {
        player->play();
        // The video is opened by the step and not by play itself, so without it there would be no
        // number to return. A result of 0 means that nothing was opened.
        step();
        const std::vector<RecordingBridge::Call> calls = java.callsOf("open");
        java.forgetCalls();
        return calls.empty() ? 0 : std::get<int32_t>(calls.back().arguments[0]);
    }

    struct Describe {
        std::string operator()(bool value) const { return value ? "yes" : "no"; }
        std::string operator()(int32_t value) const { return std::to_string(value); }
        std::string operator()(const std::string& value) const { return value; }
        // Other types match this template exactly, so a float, for example, is not quietly
        // converted and shown as a whole number.
        template <typename T>
        std::string operator()(const T&) const {
            return "?";
        }
    };

    FakeDevice device;
    RecordingBridge java;
    const RefPtr<VideoPlayer> player = VideoPlayer::create();
};

TEST_F(VideoPlayerTest, TheAppIsAskedOnlyWhenSomethingChanges) {
    step();
    EXPECT_THAT(takeCalls(), IsEmpty()) << "not started";
    player->setLooping(true);
    player->play();
    player->play();
    step(3);
    // The app measures from the top of a screen 1136 high: 1136 - 20 - 36 = 1080. The last two
    // words of "update" say whether the video is visible and whether it plays.
    EXPECT_THAT(takeCalls(), ElementsAre("open assets/film.mp4 yes no", "update 10 1080 64 36 yes yes"));

    scene->setPosition(5, 0);
    step(3);
    EXPECT_THAT(takeCalls(), ElementsAre("update 15 1080 64 36 yes yes"));
    scene->setVisible(false);
    step(3);
    // A hidden video plays on; only its visibility changes.
    EXPECT_THAT(takeCalls(), ElementsAre("update 15 1080 64 36 no yes"));
    player->setFullScreenEnabled(true);
    scene->setVisible(true);
    step(3);
    // Two settings changed before the step, yet one update carries both. Full screen ignores the
    // node's place and size.
    EXPECT_THAT(takeCalls(), ElementsAre("update 0 0 640 1136 yes yes"));

    player->removeFromParent();
    step();
    EXPECT_THAT(takeCalls(), ElementsAre("close"));
}

TEST_F(VideoPlayerTest, APatchedFileIsPlayedFromDisk) {
    device.write("patch/film.mp4", "newer film");
    // The folder goes in front of the others, so its file wins over the one in the package and is
    // named by its full path instead of "assets/".
    FileUtils::getInstance()->addSearchPath(device.path("patch"), true);
    player->setKeepAspectRatioEnabled(true);
    player->play();
    step();
    EXPECT_EQ(takeCalls().front(), "open " + device.path("patch/film.mp4") + " no yes");
}

TEST_F(VideoPlayerTest, PausesWhileTheGameIsInTheBackground) {
    play();
    director->getEventDispatcher()->dispatchCustomEvent("appEnterBackground");
    // The event must pause the video at once, as no further step may come while the game is in the
    // background. The next step finds the game running and resumes it.
    EXPECT_THAT(takeCalls(), ElementsAre("update 10 1080 64 36 yes no"));
    step();
    EXPECT_THAT(takeCalls(), ElementsAre("update 10 1080 64 36 yes yes"));
}

TEST_F(VideoPlayerTest, AnotherFileEndsTheVideo) {
    play();
    // The name is the same as before, so the video is left alone.
    player->setFileName("film.mp4");
    step();
    EXPECT_THAT(takeCalls(), IsEmpty());
    player->setFileName("other.mp4");
    step();
    EXPECT_THAT(takeCalls(), ElementsAre("close"));
}

TEST_F(VideoPlayerTest, LateAndRepeatedReportsDoNoHarm) {
    const int32_t first = play();
    const int32_t second = play();
    ASSERT_NE(first, second);
    // Reports may come from any thread. They wait for the next step, which compares their number
    // with that of the current video.
    std::thread([&] { VideoPlayer::postEnd(first); }).join();
    step();
    EXPECT_THAT(takeCalls(), IsEmpty()) << "the first has been replaced";

    VideoPlayer::postEnd(second);
    // The first report closes the video, so the second finds nothing to end and no second "close"
    // follows.
    VideoPlayer::postEnd(second);
    step(2);
    EXPECT_THAT(takeCalls(), ElementsAre("close"));

    const int32_t last = play();
    scene->removeAllChildren();
    // Drops the calls caused by the removal, so that only an effect of the late report could show
    // up.
    takeCalls();
    VideoPlayer::postEnd(last);
    step();
    EXPECT_THAT(takeCalls(), IsEmpty());
}

TEST_F(VideoPlayerTest, TheGameGoesOnWithoutTheVideo) {
    LogCapture log;
    java.answer("open", false);
    player->play();
    step(3);
    // One refusal is enough: three steps bring no second attempt, and no update for a video that
    // never opened.
    EXPECT_THAT(takeCalls(), ElementsAre("open assets/film.mp4 no no"));
    EXPECT_THAT(log.take(), HasSubstr("cannot play \"assets/film.mp4\""));

    player->setFileName("missing.mp4");
    player->play();
    step(3);
    // A file that cannot be found is noticed before the app is asked.
    EXPECT_THAT(takeCalls(), IsEmpty());
    EXPECT_THAT(log.take(), HasSubstr("missing.mp4"));
}

}  // namespace
}  // namespace engine
