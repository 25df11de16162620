/*
 * Plays generated sound files through the audio engine and checks how long they last, how they are
 * mixed and what stays cached. Two things drive time: the test clock, which ends sounds even when
 * no samples are fetched, and an output that hands out samples when a test pulls them. A test
 * usually writes a file, preloads it and waits for the callback, so that the following play starts
 * from a loaded sound. The engine's state is static, so the fixture resets it after each test.
 */
#include <sndfile.h>

#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <vector>

#include "engine/audio/AudioEngine.h"
#include "engine/base/EngineConfig.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/RecordingBridge.h"
#include "tests/tools/TemporaryFolder.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

/// An audio output that pulls samples only when the test asks for them.
class TestOutput : public AudioOutput {
public:
    void start(std::function<void(float*, int)> fill) override { fill_ = std::move(fill); }
    void stop() override { fill_ = nullptr; }

    /// Returns the left channel of the next `frames` frames.
    std::vector<float> take(int frames) {
        // Starts from 9, which lies outside the range of samples, so that places the engine leaves
        // unwritten stand out. The output has to be installed first, since fill_ is empty until
        // start().
        std::vector<float> stereo(2 * static_cast<size_t>(frames), 9.0f);
        fill_(stereo.data(), frames);
        std::vector<float> left;
        for (size_t i = 0; i < stereo.size(); i += 2)
            left.push_back(stereo[i]);
        return left;
    }

private:
    std::function<void(float*, int)> fill_;
};

class AudioTest : public EngineTest {
protected:
    // The output goes first: the engine must let go of it before the member is destroyed, which
    // happens after this body.
    ~AudioTest() override {
        installAudioOutput(nullptr);
        AudioEngine::stopAll();
        AudioEngine::uncacheAll();
        EngineConfig::setAndroidMp3ReplaceOgg(false);
    }

    /// Writes a mono sound whose sample at each moment is `level(seconds)`.
    template <typename Level>
    std::string write(const std::string& name, int format, int rate, double seconds, Level level) {
        const std::string path = folder.path(name);
        SF_INFO info = {};
        info.samplerate = rate;
        info.channels = 1;
        // libsndfile encodes by this format and not by the file's name, so a name ending in .mp3
        // may hold FLAC.
        info.format = format;
        SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
        std::vector<float> samples;
        for (int i = 0; i < seconds * rate; i++)
            samples.push_back(static_cast<float>(level(static_cast<double>(i) / rate)));
        sf_write_float(file, samples.data(), static_cast<sf_count_t>(samples.size()));
        sf_close(file);
        return path;
    }
    std::string writeSteady(const std::string& name, double seconds, double level = 0.5) {
        return write(name, wav, 44100, seconds, [=](double) { return level; });
    }

    /// Keeps only the first part of a file.
    static void cutOff(const std::string& path, double part) {
        const auto size = static_cast<double>(std::filesystem::file_size(path));
        std::filesystem::resize_file(path, static_cast<uintmax_t>(size * part));
    }

    /// Preloads the file and returns the result passed to the callback, which must be called exactly once.
    bool preload(const std::string& path) {
        int calls = 0;
        bool result = false;
        AudioEngine::preload(path, [&](bool success) {
            calls++;
            result = success;
        });
        // The callback has to come from a later frame, even for a cached sound. The two frames
        // stepped after it has come would reveal a second call.
        EXPECT_EQ(calls, 0) << "called inside preload()";
        EXPECT_TRUE(stage.stepUntil([&] { return calls > 0; }));
        step(2);
        EXPECT_EQ(calls, 1);
        return result;
    }

    static constexpr int wav = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    static constexpr int ogg = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    static constexpr int mp3 = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;

    TemporaryFolder folder;
    TestOutput output;
};

TEST_F(AudioTest, SoundsEndOnTheClockWithoutAnOutput) {
    const std::string path = writeSteady("a.wav", 1);
    ASSERT_TRUE(preload(path));
    const int once = AudioEngine::play2d(path);
    const int looping = AudioEngine::play2d(path, true, 0.25f);
    const int paused = AudioEngine::play2d(path);
    EXPECT_GT(once, 0);
    // The sound paused here has 500 of its 1000 ms left. The clock's next 600 ms end the first
    // sound but not this one, which after resume() still plays at 400 ms and has ended at 600. The
    // looping sound outlasts its own length.
    clock.advance(500ms);
    AudioEngine::pause(paused);
    EXPECT_TRUE(AudioEngine::isPlaying(once));
    clock.advance(600ms);
    EXPECT_FALSE(AudioEngine::isPlaying(once));
    EXPECT_EQ(AudioEngine::getVolume(once), 0);
    EXPECT_EQ(AudioEngine::getVolume(looping), 0.25f);
    EXPECT_FALSE(AudioEngine::isPlaying(paused));

    AudioEngine::resume(paused);
    clock.advance(400ms);
    EXPECT_TRUE(AudioEngine::isPlaying(paused));
    clock.advance(200ms);
    EXPECT_FALSE(AudioEngine::isPlaying(paused));
    EXPECT_TRUE(AudioEngine::isPlaying(looping));
    AudioEngine::stop(looping);
    EXPECT_FALSE(AudioEngine::isPlaying(looping));
}

TEST_F(AudioTest, SoundsEndOnTheClockWhileTheOutputStandsStill) {
    const std::string path = writeSteady("a.wav", 1);
    ASSERT_TRUE(preload(path));
    installAudioOutput(&output);
    const int id = AudioEngine::play2d(path);
    // No samples are pulled here, so the clock alone has to end the sound of one second.
    clock.advance(900ms);
    EXPECT_TRUE(AudioEngine::isPlaying(id));
    clock.advance(200ms);
    EXPECT_FALSE(AudioEngine::isPlaying(id));
}

TEST_F(AudioTest, FilesThatAreCutOffEndWithTheirData) {
    struct Case {
        const char* name;
        int format;
        double seconds;
    };
    // Sounds of more than 10 seconds are decoded as they play.
    for (const Case& each : {Case{"a.mp3", mp3, 2}, {"b.ogg", ogg, 8}, {"c.ogg", ogg, 40}}) {
        SCOPED_TRACE(each.name);
        const std::string path = write(each.name, each.format, 44100, each.seconds,
                                       [](double time) { return 0.5 * std::sin(time * time * 900); });
        // Half of the bytes hold roughly half of the sound. Of 40 seconds about 20 remain, so it
        // must still play at 10 seconds and have ended at 30, well before its full length.
        cutOff(path, 0.5);
        const int id = AudioEngine::play2d(path);
        ASSERT_TRUE(preload(path)) << "it plays from now on";
        const auto half = std::chrono::milliseconds(static_cast<int>(each.seconds * 500));
        clock.advance(half / 2);
        EXPECT_TRUE(AudioEngine::isPlaying(id));
        clock.advance(half);
        EXPECT_FALSE(AudioEngine::isPlaying(id));
    }
}

TEST_F(AudioTest, MissingFilesAndDeadIdsAreHarmless) {
    EXPECT_EQ(AudioEngine::play2d(folder.path("none.wav")), AudioEngine::invalidId);
    EXPECT_FALSE(preload(folder.path("none.wav")));
    for (const int id : {-1, 0, 12345}) {
        AudioEngine::stop(id);
        AudioEngine::pause(id);
        AudioEngine::resume(id);
        AudioEngine::setVolume(id, 1);
        EXPECT_EQ(AudioEngine::getVolume(id), 0);
    }
}

TEST_F(AudioTest, AFileThatIsNoSoundEndsAtOnce) {
    std::ofstream(folder.path("bad.mp3")) << "no sound at all";
    const int id = AudioEngine::play2d(folder.path("bad.mp3"));
    EXPECT_FALSE(preload(folder.path("bad.mp3")));
    EXPECT_FALSE(AudioEngine::isPlaying(id));
}

TEST_F(AudioTest, ASoundOfMoreThanTenMinutesIsRefused) {
    const int flac = SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
    const auto silence = [](double) { return 0; };
    // The limit of 600 seconds is approached from both sides. A rate of 1000 keeps the files
    // small, and FLAC under an .mp3 name loads because the content decides.
    EXPECT_TRUE(preload(write("short.mp3", flac, 1000, 590, silence)));
    EXPECT_FALSE(preload(write("long.mp3", flac, 1000, 610, silence)));
}

TEST_F(AudioTest, SoundsAreMixedWithTheirVolumes) {
    const std::string path = writeSteady("a.wav", 1);
    ASSERT_TRUE(preload(path));
    installAudioOutput(&output);
    EXPECT_EQ(output.take(10)[5], 0);

    const int first = AudioEngine::play2d(path, false, 0.5f);
    const int second = AudioEngine::play2d(path);
    // The levels add up: 0.5 at volume 0.5 plus 0.5 at full volume is 0.75. The tolerance covers
    // rounding to 16 bits.
    EXPECT_NEAR(output.take(100)[50], 0.75f, 1e-3);
    AudioEngine::setVolume(first, 0);
    EXPECT_NEAR(output.take(100)[50], 0.5f, 1e-3);
    // The two sounds at full volume already make 0.5 + 0.5 = 1, and whatever a volume of 7 adds
    // must not lift the output above that.
    AudioEngine::setVolume(first, 7);
    AudioEngine::play2d(path);
    EXPECT_FLOAT_EQ(output.take(100)[50], 1) << "too loud a mix is limited";

    output.take(44100);
    EXPECT_FALSE(AudioEngine::isPlaying(second));
    EXPECT_EQ(output.take(10)[5], 0);
}

TEST_F(AudioTest, AMixThatIsTooLoudIsTurnedDownAndKeepsItsShape) {
    installAudioOutput(&output);
    const std::string steps =
        write("steps.wav", wav, 44100, 0.01, [](double time) { return time < 0.005 ? 0.8 : 0.4; });
    const std::string steady = writeSteady("steady.wav", 1);
    ASSERT_TRUE(preload(steps) && preload(steady));
    // Five copies add up to 4 and, after sample 220, to 2. Scaling the mix by 1/4 gives 1 and 0.5,
    // which keeps the step, whereas clipping sample by sample would give 1 in both places.
    for (int i = 0; i < 5; i++)
        AudioEngine::play2d(steps);
    const std::vector<float> loud = output.take(441);
    EXPECT_NEAR(loud[100], 1, 0.001);
    EXPECT_NEAR(loud[300], 0.5, 0.02);

    AudioEngine::play2d(steady);
    EXPECT_NEAR(output.take(22050).back(), 0.5, 0.001) << "the volume comes back";
}

TEST_F(AudioTest, EveryFormatPlaysAtItsOwnSpeed) {
    struct Case {
        const char* name;
        int format;
        int rate;
    };
    const Case cases[] = {{"a.wav", wav, 22050}, {"a.ogg", ogg, 48000}, {"a.mp3", mp3, 44100}};
    installAudioOutput(&output);
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        // 100 Hz in the first half, silence in the second.
        const std::string path = write(each.name, each.format, each.rate, 1, [](double t) {
            return t < 0.5 ? 0.5 * std::sin(t * 100 * 2 * M_PI) : 0;
        });
        ASSERT_TRUE(preload(path));
        AudioEngine::play2d(path);
        const std::vector<float> samples = output.take(44100 + 4410);
        int risings = 0;
        double loudness[2] = {};
        for (size_t i = 1; i < 44100; i++) {
            // Counts upward crossings of 0.1, one per wave: 100 Hz for half a second makes 50.
            risings += samples[i - 1] < 0.1f && samples[i] >= 0.1f;
            // The mean square of a sine of height 0.5 is 0.125. This catches a wrong speed, which
            // the count alone would miss: the 22050 Hz file played twice as fast would still rise
            // 50 times, but fill half of the first half and give 0.0625.
            loudness[i / 22050] += samples[i] * samples[i] / 22050;
        }
        EXPECT_NEAR(risings, 50, 2);
        EXPECT_NEAR(loudness[0], 0.125, 0.01);
        EXPECT_NEAR(loudness[1], 0, 0.01);
    }
}

TEST_F(AudioTest, MusicIsStreamedWithoutAGapAndLoops) {
    // A ramp, so that each sample's value identifies its time.
    constexpr double length = 12;
    const std::string path = write("music.wav", wav, 22050, length, [](double t) { return t / length; });
    ASSERT_TRUE(preload(path));
    installAudioOutput(&output);
    AudioEngine::play2d(path, true);
    // The ramp starts at 0, as silence does, so the second sample is the first that can tell that
    // the music has begun.
    ASSERT_TRUE(stage.stepUntil([&] { return output.take(2)[1] != 0; }));

    float previous = output.take(1)[0];
    int jumps = 0;
    // 1,100,000 samples are about 24.9 seconds, which takes in two ends of the 12-second ramp.
    for (int piece = 0; piece < 1100; piece++) {
        for (const float sample : output.take(1000)) {
            // Neighbouring samples of the ramp differ by at most about one 16-bit step, some
            // 0.00003. A larger change means lost, repeated or silent samples, except for the fall
            // from 1 to 0 where the loop begins again.
            const float change = sample - previous;
            previous = sample;
            jumps += change < -0.9f;
            ASSERT_TRUE(change < -0.9f || std::abs(change) < 1e-4f) << "piece " << piece;
        }
    }
    EXPECT_EQ(jumps, 2);
}

TEST_F(AudioTest, TheOggTwinIsPlayedWhenTheSwitchIsOn) {
    const std::string path = folder.path("a.mp3");
    std::ofstream(path) << "no sound at all";
    write("a.ogg", ogg, 44100, 0.1, [](double) { return 0; });
    EXPECT_FALSE(preload(path));
    // The path stays the same and a.ogg lies beside it, so the earlier failure must not be
    // remembered for the name.
    EngineConfig::setAndroidMp3ReplaceOgg(true);
    EXPECT_TRUE(preload(path));
}

TEST_F(AudioTest, OldDevicesKeepNoDecodedSounds) {
    RecordingBridge device;
    device.answer("getApiLevel", int32_t{16});
    const std::string path = writeSteady("a.wav", 1);
    EXPECT_TRUE(preload(path));
    // The second preload fails because the file is read again; on a device that keeps decoded
    // sounds it would succeed, as the next test shows.
    std::ofstream(path) << "no sound any more";
    EXPECT_FALSE(preload(path));
}

TEST_F(AudioTest, UncachedSoundsAreReadAnew) {
    const std::string path = writeSteady("a.wav", 1);
    ASSERT_TRUE(preload(path));
    std::ofstream(path) << "no sound any more";
    // Succeeds although the file is now garbage, because the decoded sound is still cached;
    // uncache() then forces a new read.
    EXPECT_TRUE(preload(path));
    AudioEngine::uncache(path);
    EXPECT_FALSE(preload(path));
}

}  // namespace
}  // namespace engine
