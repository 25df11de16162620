/*
 * Drives a bot session through tiny levels, damages them on purpose and checks that the session
 * complains about the right thing. Other tests cover the timing of slow frames, the repeatability
 * of a play and stopping it for a picture. A level is begun, opened and freed of its intro before
 * anything is broken; then come the wait for a turn, the end and the check for leftovers.
 */
#include "bot/Session.h"

#include <gmock/gmock.h>

#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CellGoal.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "bot/Player.h"
#include "content/Script.h"
#include "content/levels/LevelText.h"
#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/Scheduler.h"
#include "engine/sprite/Sprite.h"
#include "tests/tools/ThreadTime.h"

namespace {

using engine::Director;

class SessionTest : public testing::Test {
protected:
    // Needs an open level, since it looks the cell up on the current board.
    static CtlGrid& corner() { return *CtlGridMap::getInstance()->getCtlGrid({0, 0}); }

    /// Opens a level, breaks it, and returns what the watch finds until the level has been left.
    std::string watch(const std::function<void()>& breakIt) {
        session.begin(task, 1);
        session.level().open(content::parseLevel("goals: 9 red; r r"));
        session.level().skipIntro();
        breakIt();
        // The first fault ends the watch with its text as the result, and the steps after it are
        // skipped.
        try {
            session.awaitTurn();
            session.end();
            session.checkPiles();
        } catch (const bot::Fault& fault) {
            return fault.what();
        }
        return "nothing";
    }

    // Declared before the session and so destroyed after it, because the session goes on writing
    // frame times and steps into the task after begin.
    bot::Task task;
    bot::Session session;
};

TEST_F(SessionTest, TheWatchFindsWhatIsWrongWithALevel) {
    // The first case breaks nothing, which shows that an intact level draws no complaint. The goal
    // case makes the display say 3 while the level still asks for 9 reds.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] {}, "nothing"},
        {[] { corner().setState(GRID_STATE_BUSY); }, "does not come to rest"},
        {[] { CtlGameInput::getInstance()->enableInput(false, "test"); }, "neither offers a move nor ends"},
        {[] { corner().getCandy()->setPosition(-90, 0); }, "drawn elsewhere"},
        {[] { corner().getCandy()->setOpacity(20); }, "faded or shrunk"},
        {[] {
             game::_IG_TileMap->createCandy({0, 0}, CANDY_TYPE_NORMAL, CANDY_COLOR_RED, 1);
         },
         "has left its cell"},
        {[] { game::_lyGame->getCellGoal(0)->updateConditionNum(3); }, "goal 0 shows 3 for 9"},
        {[] { engine::Sprite::create("absent.png"); }, "absent.png"},
    };
    for (const auto& [breakIt, complaint] : cases)
        EXPECT_THAT(watch(breakIt), testing::HasSubstr(complaint));
}

TEST_F(SessionTest, TheWatchFindsWhatOutlivesALevel) {
    // Lives outside the watch, so that its reference holds the piece beyond the end of the level.
    engine::RefPtr<engine::Node> kept;
    EXPECT_EQ(watch([&] { kept = corner().getCandy(); }), "1 pieces outlive the level");
    const auto leak = [&] {
        // Assigning the new node also gives up the reference to the piece from the check before.
        kept = engine::Node::create();
        Director::getInstance()->getEventDispatcher()->addCustomEventListener("test", kept.get(),
                                                                              [](auto*) {});
        Director::getInstance()->getScheduler()->schedule(
            [](float) {}, static_cast<engine::RefCounted*>(kept.get()), 1, false, "test");
    };
    EXPECT_EQ(watch(leak), "1 nodes, 1 timers and 1 listeners have piled up");
    EXPECT_EQ(watch([] { CtlGamePool::getInstance()->getCandyNormalDieEfx(1); }),
              "1 effects do not return to their pools");
}

TEST_F(SessionTest, TheWatchTellsWhatASlowFrameHasRead) {
    const auto loadFor = [this](double milliseconds, const char* file) {
        // The work is queued for the main thread and done in the step below, so that its time
        // falls into one frame. The size queries just fill the time before the file is read.
        engine::performOnMainThread([=] {
            for (const double start = getThreadMilliseconds();
                 getThreadMilliseconds() - start < milliseconds;)
                engine::FileUtils::getInstance()->getFileSize(file);
            engine::FileUtils::getInstance()->getDataFromFile(file);
        });
        session.stage().step();
    };
    session.begin(task, 1);
    loadFor(30, "lyGameWin.lumora");
    session.level().open(content::parseLevel("goals: 9 red; r r"));
    // The frame of 30 ms came before the level was open, so it must not show up here.
    EXPECT_EQ(task.frameTimes.slowest, 0) << "the opening counts";

    loadFor(20, "lyGameLose.lumora");
    EXPECT_GT(task.frameTimes.slowest, 20);
    EXPECT_EQ(task.frameTimes.over[3], 1);
    EXPECT_STREQ(task.frameTimes.filesOfSlowest, " lyGameLose.lumora");
}

TEST_F(SessionTest, TheSameSeedGivesTheSamePlayWhateverCameBefore) {
    const auto play = [this](int level, unsigned seed) {
        task = {.level = level};
        // The pair's constructor takes its arguments by reference, so the frames are read after
        // playLevel has returned, whichever argument is evaluated first.
        return std::pair(playLevel(session, task, seed).finalScore, task.frames);
    };
    const auto first = play(2, 1);
    EXPECT_NE(play(2, 2), first);
    // The play with the seed 2 in between gives leftover state a chance to disturb this one.
    EXPECT_EQ(play(2, 1), first);
    // Each play starts with a fresh task, so this counts the last one alone.
    EXPECT_EQ(task.won, 1);
}

TEST_F(SessionTest, APlayCanBeStoppedForAPicture) {
    // Reaching this step ends the play with a fault, after which the session can still draw its
    // picture.
    task.lastStep = 3;
    EXPECT_THROW(playLevel(session, task, 1), bot::Fault);
    EXPECT_EQ(task.steps, 3);

    const TemporaryFolder folder;
    ASSERT_TRUE(session.savePicture(folder.path("level.png")));
    // A picture of one colour would be far smaller.
    EXPECT_GT(content::readFile(folder.path("level.png")).size(), 50000u);
}

}  // namespace
