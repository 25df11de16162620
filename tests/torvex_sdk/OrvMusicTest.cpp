/*
 * Checks how OrvMusic settles whether the game's music and the ads may sound. It is driven by the
 * launch, by ads that open and close and by the app becoming active, asks the Java side whether
 * another app plays, and tells the outcome to a delegate and to AdUtils. The fixture is both of
 * these at once and keeps one list, so that the tests can compare the order of the calls across
 * the two.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusic.h"

#include <gmock/gmock.h>

#include "tests/tools/FakeJavaSide.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusicDelegate.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A phone on which another app may play music, and a game whose player may have switched its music off. The
/// music and the ads note what they are told.
class OrvMusicTest : public testing::Test, protected torvex::OrvMusicDelegate, protected ad::AdUtils {
protected:
    // Makes the fixture the shared AdUtils, so that setMuteAd arrives here. The destructor
    // withdraws it before the object is gone.
    OrvMusicTest() { replaceShared(this); }
    ~OrvMusicTest() override { replaceShared(nullptr); }

    void playOtherMusic(bool playing) { java_.answer("is3rdAppMusicPlaying", playing); }
    // Empties the list as well, so each expectation covers only what happened since the last one.
    std::vector<std::string> takeEvents() { return std::exchange(events_, {}); }

    bool isMuted_ = false;

private:
    void pauseGameMusic() override { events_.emplace_back("pause music"); }
    void resumeGameMusic() override { events_.emplace_back("resume music"); }
    bool isGameMuted() override { return isMuted_; }
    void setMuteAd(bool mute) override { events_.emplace_back(mute ? "mute ads" : "unmute ads"); }

    FakeJavaSide java_;
    std::vector<std::string> events_;
};

TEST_F(OrvMusicTest, WithoutADelegateOnlyAdsAreMuted) {
    torvex::OrvMusic* const music = torvex::OrvMusic::getInstance();
    music->onGameLaunch();
    EXPECT_THAT(takeEvents(), ElementsAre("unmute ads"));
    music->onAdShowStart();
    music->onAdShowClosed();
    EXPECT_THAT(takeEvents(), IsEmpty());

    playOtherMusic(true);
    music->onGameLaunch();
    EXPECT_THAT(takeEvents(), ElementsAre("mute ads"));
    // The first activation after the launch tells the ads once more; the second finds nothing
    // changed and is silent.
    music->onAppBecomeActive();
    EXPECT_THAT(takeEvents(), ElementsAre("mute ads"));
    EXPECT_FALSE(music->isCanPlayGameMusic());
    music->onAppBecomeActive();
    EXPECT_THAT(takeEvents(), IsEmpty());
}

TEST_F(OrvMusicTest, GameMusicStopsForAdsAndForOtherApps) {
    torvex::OrvMusic* const music = torvex::OrvMusic::getInstance();
    music->setMusicDelegate(this);
    music->onAdShowStart();
    music->onAdShowClosed();
    EXPECT_THAT(takeEvents(), ElementsAre("pause music", "resume music"));

    playOtherMusic(true);
    // With another app playing, the end of an ad pauses the game's music instead of resuming it.
    music->onAdShowClosed();
    EXPECT_THAT(takeEvents(), ElementsAre("pause music"));
    music->onAppBecomeActive();
    EXPECT_THAT(takeEvents(), ElementsAre("pause music", "mute ads"));

    playOtherMusic(false);
    music->onAppBecomeActive();
    EXPECT_THAT(takeEvents(), ElementsAre("resume music", "unmute ads"));
    // OrvMusic outlives this test, so it must let go of the fixture first.
    music->setMusicDelegate(nullptr);
}

TEST_F(OrvMusicTest, NothingSoundsWhileThePlayerWantsNoMusic) {
    playOtherMusic(true);
    torvex::OrvMusic* const music = torvex::OrvMusic::getInstance();
    music->setMusicDelegate(this);
    isMuted_ = true;
    playOtherMusic(false);
    // No other app plays any more, so it is the player's own choice that mutes the ads here.
    music->onGameLaunch();
    EXPECT_THAT(takeEvents(), ElementsAre("mute ads"));
    music->onAdShowClosed();
    music->onAppBecomeActive();
    EXPECT_THAT(takeEvents(), IsEmpty());
    // This tells only of the music of other apps: it is true although the player has switched the
    // game's music off.
    EXPECT_TRUE(music->isCanPlayGameMusic());
    music->setMusicDelegate(nullptr);
}

}  // namespace
