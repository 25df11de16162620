/*
 * Decodes sound files and measures their length, peak, loudness and pitch. One group of tests
 * holds the sounds of the content folder to fixed bounds, and the other records short scripts with
 * the tool and measures the outcome. Samples are stored in pairs of left and right, so a time in
 * seconds becomes a frame number and then twice that as an index.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>

#include "content/sounds/SoundScript.h"
#include "engine/audio/AudioDecoder.h"
#include "tests/tools/TemporaryFolder.h"

namespace content {
namespace {

using testing::AllOf;
using testing::HasSubstr;

/// A sound file as the game hears it. It is empty if the file cannot be decoded.
class Heard {
public:
    explicit Heard(const std::string& path) {
        const std::string bytes = readFile(path);
        const auto decoder = engine::AudioDecoder::open(
            std::make_shared<engine::AudioDecoder::Bytes>(bytes.begin(), bytes.end()));
        if (!decoder)
            return;
        const auto frames = static_cast<int>(decoder->getFrameCount());
        samples_.resize(size_t(frames) * 2);
        // The buffer was sized for the announced number of frames and is now cut to those that
        // were really read.
        samples_.resize(size_t(decoder->read(samples_.data(), frames)) * 2);
    }

    double seconds() const { return double(samples_.size()) / 2 / sampleRate; }
    // Like last(), reads the left channel and needs a sound that is not empty.
    float first() const { return samples_.front(); }
    float last() const { return samples_[samples_.size() - 2]; }

    float peak() const {
        float peak = 0;
        for (const float *sample = samples_.data(), *end = sample + samples_.size(); sample != end; ++sample)
            peak = *sample > peak ? *sample : -*sample > peak ? -*sample : peak;
        return peak;
    }

    /// Returns the level of the tenth of a second that begins at `time`, in decibels below full scale.
    double level(double time) const {
        constexpr size_t length = size_t{sampleRate} / 10 * 2;
        const float* const samples = samples_.data();
        // The window is cut at the end of the sound, but the sum is still divided by its full
        // length, so whatever is missing counts as silence.
        const size_t begin = size_t(time * sampleRate) * 2, end = std::min(begin + length, samples_.size());
        // Keeps the logarithm finite: silence gives a value below -90. Samples of 0.1 throughout
        // give a mean square of 0.01, which is -20.
        double sum = 1e-9;
        for (size_t i = begin; i < end; i++)
            sum += samples[i] * samples[i];
        return 10 * std::log10(sum / length);
    }

    /// Returns when the loudest tenth of a second begins.
    double climax() const {
        double climax = 0, loudest = level(0);
        // The windows overlap, as they start 0.03 s apart and last 0.1 s, so the answer is a
        // multiple of 0.03. Of equally loud windows the first wins.
        for (int step = 1; step * 0.03 < seconds(); step++) {
            if (const double here = level(step * 0.03); here > loudest) {
                climax = step * 0.03;
                loudest = here;
            }
        }
        return climax;
    }

    /// Returns the pitch of a pure tone in Hz, from the left channel's rising zero crossings.
    int pitch(double time) const {
        int crossings = 0;
        // Counts over a quarter of a second, hence the factor 4: 440 Hz crosses 110 times. The
        // result moves in steps of 4, and at() throws if the sound ends within that time.
        for (size_t i = size_t(time * sampleRate); i < size_t((time + 0.25) * sampleRate); i++)
            crossings += samples_.at(2 * i) < 0 && samples_.at(2 * i + 2) >= 0;
        return crossings * 4;
    }

private:
    std::vector<float> samples_;
};

// ---- The sample sounds

Heard sample(const std::string& name) {
    return Heard(BRISVALE_CONTENT_FOLDER "/sound_" + name + ".ogg");
}

TEST(SampleSoundsTest, EverySoundDecodesAndIsLoudWithoutClippingOrStandingOut) {
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator(BRISVALE_CONTENT_FOLDER)) {
        if (file.path().extension() != ".ogg")
            continue;
        SCOPED_TRACE(file.path().filename());
        const Heard sound(file.path());
        // Stops the test here for a file that cannot be decoded, since that sound is empty and 0
        // seconds long.
        ASSERT_GT(sound.seconds(), 0.05);
        EXPECT_LT(sound.peak(), 1);
        EXPECT_THAT(sound.level(sound.climax()), AllOf(testing::Gt(-20), testing::Lt(-7)));
        count++;
    }
    // Without this, a folder with no sounds would pass.
    EXPECT_GT(count, 0);
}

TEST(SampleSoundsTest, ABangComesWhenItsEffectStrikes) {
    const std::pair<const char*, double> bangs[] = {{"efx_bigcross", 1.2},
                                                    {"efx_bigbomb", 2.13},
                                                    {"efx_killall", 2.63},
                                                    {"die_candy_2", 2.7},
                                                    {"die_candy_3", 2.7}};
    for (const auto& [name, time] : bangs) {
        const Heard sound = sample(name);
        EXPECT_NEAR(sound.climax(), time, 0.1) << name;
        // The climax alone could be a slow swell. A strike must also be at least 3 decibels, about
        // twice the power, above the window that ends where it begins.
        EXPECT_GT(sound.level(time), sound.level(time - 0.1) + 3) << name;
    }
}

TEST(SampleSoundsTest, TheTuneOfAWinCarriesTheStarsAndThenCloses) {
    const Heard tune = sample("bonustime");
    // The four stars are 0.35 s apart. Looking back 0.11 s, a little more than a window, keeps the
    // two measurements from overlapping.
    for (const double time : {3.67, 4.02, 4.37, 4.72})
        EXPECT_GT(tune.level(time), tune.level(time - 0.11) + 2) << time;
    EXPECT_NEAR(tune.climax(), 4.8, 0.2);
    EXPECT_NEAR(tune.seconds(), 6, 0.5);
}

TEST(SampleSoundsTest, TheFanfareOnTheMapIsOverWhenTheMusicReturns) {
    EXPECT_NEAR(sample("level_open").seconds(), 1, 0.1);
}

TEST(SampleSoundsTest, MusicLoopsWithoutAClickOrAGap) {
    for (const char* name : {"game_musicIn", "game_musicOut"}) {
        const Heard music = sample(name);
        // A jump between the last sample and the first would click on each repeat; the check below
        // rules out a silent end.
        EXPECT_NEAR(music.first(), music.last(), 0.01) << name;
        EXPECT_GT(music.level(music.seconds() - 0.1), -42) << name;
    }
}

// ---- The tool

class SoundScriptTest : public testing::Test {
protected:
    Heard record(const std::string& script) {
        const std::string path =
            folder_.write("script.txt", "instrument tone hold=0.3 decay=0.01\n" + script);
        SoundScript().run(path, folder_.path());
        return Heard(folder_.path("sound_a.ogg"));
    }

private:
    TemporaryFolder folder_;
};

TEST_F(SoundScriptTest, APhraseIsTransposedAndTimedByTheLayerThatPlaysIt) {
    // A beat lasts 0.5 s, so the phrase starts at 0.5 s for f4 and, after two steps of 1.5 beats,
    // at 2 s for f3. Its own notes are one beat apart: a4 and a5 sound at 0.5 and 1 s, and an
    // octave lower at 2 and 2.5 s. The last is held for 0.3 s and fades out by about 2.85 s.
    const Heard sound = record(
        "phrase pair | tone a4 a5 step=1\n"
        "sound a beat=0.5 | pair f4 . f3 at=1 step=1.5");
    EXPECT_LT(sound.level(0.3), -60);
    EXPECT_NEAR(sound.pitch(0.52), 440, 4);
    EXPECT_NEAR(sound.pitch(1.02), 880, 4);
    EXPECT_LT(sound.level(1.6), -60);
    EXPECT_NEAR(sound.pitch(2.02), 220, 4);
    EXPECT_NEAR(sound.seconds(), 2.85, 0.03);
}

TEST_F(SoundScriptTest, WhatRingsPastTheEndOfALoopIsHeardAtItsStart) {
    // The tone lasts from 0.9 to 1.4 s, so the part beyond the loop's 1 s is mixed in from 0 to
    // 0.4 s, and 0.6 s stays silent.
    const Heard sound = record("sound a loop=1 | tone a4 at=0.9 hold=0.5");
    EXPECT_EQ(sound.seconds(), 1);
    EXPECT_NEAR(sound.level(0), sound.level(0.9), 0.5);
    EXPECT_LT(sound.level(0.6), -60);
}

TEST_F(SoundScriptTest, OnlyTheLevelSetsASoundApart) {
    // The loudness of a finished sound does not depend on its layer's volume: 50 and 0.01 come out
    // alike. The setting level=-6 lowers it by 6 decibels, and even level=40 must not reach full
    // scale.
    const double common = record("sound a | tone a5 volume=50").level(0.1);
    EXPECT_NEAR(record("sound a | tone a5 volume=0.01").level(0.1), common, 0.2);
    EXPECT_NEAR(record("sound a level=-6 | tone a5").level(0.1), common - 6, 0.2);
    EXPECT_LT(record("sound a level=40 | tone a5").peak(), 1);
}

TEST_F(SoundScriptTest, AMistakeIsReportedWithItsLine) {
    // The phrase called tone is refused because the instrument already has that name.
    const std::pair<const char*, const char*> mistakes[] = {
        {"sound a | tuba", "defined above"},
        {"sound a | tone b4", "not a note of F major"},
        {"sound a | tone dekay=1", "no setting dekay=1"},
        {"sound a echo=1 | tone", "no setting echo=1"},
        {"sound a | tone at=-1", "before the start"},
        {"sound a | tone .", "silent"},
        {"phrase tone | tone", "defined twice"},
        {"song a | tone", "is expected"},
    };
    for (const auto& mistake : mistakes) {
        EXPECT_THAT(
            [&] { record(mistake.first); },
            testing::ThrowsMessage<Error>(AllOf(HasSubstr("script.txt:2"), HasSubstr(mistake.second))));
    }
}

}  // namespace
}  // namespace content
