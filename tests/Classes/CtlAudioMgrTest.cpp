/*
 * Tests the audio manager by what the engine actually plays. A test gives the manager an order,
 * moves the engine's time on with stepSeconds() and compares the volumes that heard() collects.
 * The list shows the number of sounds as well as their loudness, so a track that was lost, doubled
 * or started too early is noticed, too. The numbers in the tests fit a fade-in that adds 0.04
 * every 0.15 s up to 0.6, and a fade-out that takes off 0.06 in the same time.
 */
#include "Classes/game/CtlAudioMgr.h"

#include <ctime>

#include "engine/audio/AudioEngine.h"
#include "engine/base/EngineConfig.h"
#include "engine_ext/facades/OrvAudio.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

namespace {

using engine::AudioEngine;
using Volumes = std::vector<float>;

class CtlAudioMgrTest : public engine::EngineTest {
protected:
    CtlAudioMgrTest() {
        for (const char* name : {"a.wav", "b.wav", "marker.wav"})
            folder.write(name, silence());
        audio->setMusicEnabled(true);
        audio->setSoundEnabled(true);
    }
    // The engine's sounds do not belong to the manager, and heard() of the next test would find
    // them.
    ~CtlAudioMgrTest() override { AudioEngine::stopAll(); }

    /// Returns the volumes of all the sounds that are playing.
    static Volumes heard() {
        // IDs are given out in ascending order, so that of a new sound is an upper limit for all
        // earlier ones. The marker is stopped at once and left out by the loop. The volumes are
        // therefore listed in the order in which the sounds were started.
        const int latest = AudioEngine::play2d("marker.wav");
        AudioEngine::stop(latest);
        Volumes volumes;
        for (int id = 1; id < latest; id++) {
            if (AudioEngine::isPlaying(id))
                volumes.push_back(AudioEngine::getVolume(id));
        }
        return volumes;
    }

    // Counts 60 steps to a second; 0.35 s, for example, is 21 steps.
    void stepSeconds(float seconds) { step(static_cast<int>(seconds * 60)); }

    TestAssets folder;
    FreshProgress progress;
    const engine::RefPtr<CtlAudioMgr> audio = engine::adopt(new CtlAudioMgr());

private:
    /// Returns a WAV file with one second of silence, 8-bit at 8000 Hz.
    static std::string silence() {
        using namespace std::string_literals;
        // The suffix s makes a std::string that keeps the zero bytes; a plain literal would be cut
        // at the first of them when converted.
        return "RIFF\x64\x1f\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x40\x1f\0\0\x40\x1f\0\0\x01\0\x08\0data\x40\x1f\0\0"s +
               std::string(8000, '\x80');
    }
};

TEST_F(CtlAudioMgrTest, MusicFadesFromOneTrackToTheNext) {
    audio->playMusicFadeOutIn("a.wav");
    EXPECT_EQ(Volumes{0}, heard());
    stepSeconds(2.4f);
    EXPECT_EQ(Volumes{0.6f}, heard());

    audio->playMusicFadeOutIn("b.wav");
    stepSeconds(0.8f);
    ASSERT_EQ(1, heard().size());
    // Five steps of the fade-out fit into 0.8 s: 0.6 - 5 * 0.06 = 0.3.
    EXPECT_NEAR(0.3f, heard()[0], 0.001f);
    stepSeconds(0.75f);
    // After 1.55 s the old track has ended, and the new one is still silent.
    EXPECT_EQ(Volumes{0}, heard());
    stepSeconds(2.4f);
    EXPECT_EQ(Volumes{0.6f}, heard());
    audio->stopMusic();
    EXPECT_EQ(Volumes{}, heard());
}

TEST_F(CtlAudioMgrTest, MusicThatPlaysAlreadyGoesOnAndOnlyGetsLouder) {
    audio->playMusicFadeOutIn("a.wav");
    stepSeconds(1.55f);
    // Track a is the only sound started so far, so its ID is one below the marker's. The last
    // check uses that to tell the same playback from a new one.
    const int nextId = AudioEngine::play2d("marker.wav");
    AudioEngine::stop(nextId);
    audio->playMusicFadeOutIn("a.wav");
    // Ten steps fit into 1.55 s, which gives 0.4. The second request must not set that back to 0.
    EXPECT_NEAR(0.4f, heard().at(0), 0.001f);
    stepSeconds(0.35f);
    EXPECT_NEAR(0.48f, heard().at(0), 0.001f);

    audio->playMusicFadeOutIn("b.wav");
    stepSeconds(0.5f);
    // Half a second is too short for the fade-out, so track b has not begun, and track a is
    // brought back from the volume it has reached.
    audio->playMusicFadeOutIn("a.wav");
    stepSeconds(2);
    EXPECT_EQ(Volumes{0.6f}, heard());
    EXPECT_TRUE(AudioEngine::isPlaying(nextId - 1)) << "never begun anew";
}

TEST_F(CtlAudioMgrTest, AfterAnInterruptionAFadeGoesOnWhereItWas) {
    audio->playMusicFadeOutIn("a.wav");
    stepSeconds(0.8f);
    audio->pauseMusic();
    audio->resumeMusic();
    // The fade had reached 5 * 0.04 = 0.2. The music returns silently, and the next step of the
    // fade takes it to 0.24 instead of starting again at 0.04.
    EXPECT_EQ(Volumes{0}, heard());
    stepSeconds(0.15f);
    EXPECT_NEAR(0.24f, heard().at(0), 0.001f);
    audio->resumeMusic();
    EXPECT_NEAR(0.24f, heard().at(0), 0.001f) << "two reports of one return";
    // Switching the music off and on counts as an interruption as well: silence first, then 0.24 +
    // 0.04 = 0.28.
    audio->setMusicEnabled(false);
    audio->setMusicEnabled(true);
    EXPECT_EQ(Volumes{0}, heard());
    stepSeconds(0.15f);
    EXPECT_NEAR(0.28f, heard().at(0), 0.001f);
}

TEST_F(CtlAudioMgrTest, AFadeDoesNotEndInMusicThatMustNotPlay) {
    audio->playMusic("a.wav");
    audio->playMusicFadeOutIn("b.wav");
    stepSeconds(0.5f);
    audio->setMusicEnabled(false);
    // Four seconds are longer than fade-out and fade-in together, so a fade that ran on would have
    // started its track by now.
    stepSeconds(4);
    EXPECT_EQ(Volumes{}, heard());
    audio->setMusicEnabled(true);
    // The music is at its full volume at once, and there is just one track.
    EXPECT_EQ(Volumes{0.6f}, heard());

    audio->playMusicFadeOutIn("a.wav");
    stepSeconds(0.5f);
    audio->pauseMusic();
    stepSeconds(4);
    EXPECT_EQ(Volumes{}, heard());
    audio->resumeMusic();
    EXPECT_EQ(Volumes{0.6f}, heard());
    audio->playMusic("b.wav");
    EXPECT_EQ(Volumes{0.6f}, heard()) << "the pause is over for later music, too";
}

TEST_F(CtlAudioMgrTest, TheVolumeCanFallAndRiseMoreThanOnce) {
    audio->playMusic("a.wav");
    for (int time = 0; time < 2; time++) {
        audio->setBackgroundMusicVolumeOut();
        stepSeconds(0.9f);
        // The same value is expected in both rounds, although the music is at 0.6 before the first
        // and at 1 before the second.
        EXPECT_EQ(Volumes{0.4f}, heard());
        stepSeconds(0.8f);
        EXPECT_EQ(Volumes{0}, heard());
        audio->setBackgroundMusicVolumeIn();
        stepSeconds(2.1f);
        EXPECT_EQ(Volumes{1}, heard());
    }
}

TEST_F(CtlAudioMgrTest, NoTrackIsEverLostAndPlaysOn) {
    audio->playMusic("a.wav");
    // The music is on already, so this must not start a second copy, which would show up as a
    // second volume.
    audio->setMusicEnabled(true);
    EXPECT_EQ(Volumes{0.6f}, heard());
    for (const bool on : {false, true, false, true})
        audio->setMusicEnabled(on);
    EXPECT_EQ(Volumes{0.6f}, heard());

    audio->playMoreMusic("a.wav");
    EXPECT_EQ(Volumes{0.6f}, heard());
    audio->stopMusic();
    EXPECT_EQ(Volumes{}, heard());
}

TEST_F(CtlAudioMgrTest, MusicAskedForWhileItIsOffStartsWhenItIsSwitchedOn) {
    audio->setMusicEnabled(false);
    audio->playMoreMusic("a.wav");
    audio->playMusicFadeOutIn("b.wav");
    // The end of a pause must not start music that is switched off.
    audio->resumeMusic();
    stepSeconds(4);
    EXPECT_EQ(Volumes{}, heard());
    audio->setMusicEnabled(true);
    // Both requests were remembered, and both tracks start at full volume without a fade.
    EXPECT_EQ((Volumes{0.6f, 0.6f}), heard());
}

TEST_F(CtlAudioMgrTest, AnOldFadeLeavesNewMusicAlone) {
    audio->playMusic("a.wav");
    audio->playMusicFadeOut("b.wav");
    stepSeconds(0.5f);
    // Ends the fade that would otherwise have silenced this music and gone on to track b.
    audio->playMusic("a.wav");
    stepSeconds(4);
    EXPECT_EQ(Volumes{0.6f}, heard());
}

TEST_F(CtlAudioMgrTest, SwitchesOutliveTheProgramAndReachScenes) {
    audio->setSoundEnabled(false);
    audio->setMusicEnabled(false);
    EXPECT_FALSE(EngineConfig::getCCBAudioEnable());
    // -1 means that sounds are off; an effect that is skipped because of its interval gives 0.
    EXPECT_EQ(-1, audio->playEffect("a.wav"));
    EXPECT_EQ(Volumes{}, heard());

    // A second manager stands for the next start of the program and has to find the saved
    // switches.
    const auto restarted = engine::adopt(new CtlAudioMgr());
    EXPECT_FALSE(restarted->getSoundEnabled());
    EXPECT_FALSE(restarted->getMusicEnabled());
    audio->setSoundEnabled(true);
    // The music is still off here, so this setting follows the sound switch alone.
    EXPECT_TRUE(EngineConfig::getCCBAudioEnable());
}

TEST_F(CtlAudioMgrTest, AnEffectIsNotRepeatedWithinItsInterval) {
    // The interval is processor time.
    while (std::clock() < CLOCKS_PER_SEC / 10) {
    }
    EXPECT_GT(audio->playEffect("a.wav", 0), 0);
    EXPECT_EQ(0, audio->playEffect("a.wav", 90));
    EXPECT_GT(audio->playEffect("a.wav", 0), 0);
}

TEST_F(CtlAudioMgrTest, EffectsWaitAndFade) {
    audio->playEffectForDelay("a.wav", 0.3f);
    stepSeconds(0.2f);
    // Replaces the waiting request for the same file. The first would have sounded after 0.3 s,
    // but nothing is heard at 0.4 s; the second is due at 0.5 s.
    audio->playEffectForDelay("a.wav", 0.3f);
    stepSeconds(0.2f);
    EXPECT_EQ(Volumes{}, heard());
    stepSeconds(0.2f);
    EXPECT_EQ(Volumes{1}, heard());

    const int id = audio->playEffectWithDecVolume("b.wav", 0.8f);
    EXPECT_EQ((Volumes{1, 0.4f}), heard());
    audio->stopEffectFadeOut(id);
    stepSeconds(0.35f);
    // The fade uses levels of its own and does not start from the effect's 0.4.
    EXPECT_NEAR(0.55f, AudioEngine::getVolume(id), 0.001f);
    // A repeated call during the fade must not keep the effect playing.
    audio->stopEffectFadeOut(id);
    stepSeconds(0.5f);
    EXPECT_EQ(Volumes{1}, heard());
}

TEST_F(CtlAudioMgrTest, ComboSoundsRiseAndBeginAgain) {
    std::vector<int> next;
    for (int i = 0; i < 9; i++) {
        audio->playFallAudio();
        next.push_back(audio->getFallComb());
    }
    // The counter is read after each sound and so names the next one. After 7 it goes back to 1,
    // not to 0.
    EXPECT_EQ((std::vector{1, 2, 3, 4, 5, 6, 7, 1, 2}), next);
}

// The game plays its own sounds. Those that a house ad's scene names would sound in every round of its loop.
TEST_F(CtlAudioMgrTest, TimelinesOfScenesAreSilent) {
    // Must exist before the call. A player that tried to open the missing file would log an error.
    const LogCapture missingSounds;
    orvprotocol::OrvAudio::getInstance()->playAudio("missing");
    EXPECT_EQ(missingSounds.text(), "");
}

}  // namespace
