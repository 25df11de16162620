/*
 * Mixes mono notes into one interleaved stereo buffer, shapes the mix in place and writes it as
 * Ogg Vorbis. Positions count single floats, not frames, and samplesIn() makes them even, so left
 * stays on even indices and right on odd ones. level() measures whatever the steps before it have
 * left, so it belongs after them.
 */
#include "content/sounds/Recording.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>

#include "content/Script.h"
#include "content/sounds/Synth.h"

namespace content {

namespace {

constexpr size_t channels = 2;
// The root mean square of a sound's loudest moment, about -13 dB.
constexpr float commonLoudness = 0.215f;
constexpr float momentSeconds = 0.1f;
constexpr float highestPeak = 0.95f;

size_t samplesIn(float seconds) {
    // Rounding to frames before doubling keeps the result even: 0.1 s is 4410 frames, or 8820
    // floats.
    return static_cast<size_t>(std::lround(double{seconds} * sampleRate)) * channels;
}

}  // namespace

void Recording::add(const std::vector<float>& note, float start, float volume, float side) {
    // At `side` 0 both channels get the full volume; at 0.5 the left gets half and the right still
    // all of it.
    const float left = volume * std::min(1 - side, 1.0f), right = volume * std::min(1 + side, 1.0f);
    size_t at = samplesIn(start);
    samples_.resize(std::max(samples_.size(), at + note.size() * channels));
    for (const float sample : note) {
        samples_[at++] += sample * left;
        samples_[at++] += sample * right;
    }
}

void Recording::echo(float seconds, float volume) {
    constexpr size_t repeats = 8;
    const size_t delay = samplesIn(seconds);
    samples_.resize(samples_.size() + repeats * delay);
    // Must run forwards, as it reads samples that already hold earlier echoes. At volume 0.5, a
    // click of 1 on the left returns as 0.5 on the right, then as 0.25 on the left.
    for (size_t i = delay; i < samples_.size(); i++)
        samples_[i] += volume * samples_[(i - delay) ^ 1];
}

void Recording::loop(float seconds) {
    const size_t length = samplesIn(seconds);
    for (size_t i = length; i < samples_.size(); i++)
        samples_[i % length] += samples_[i];
    samples_.resize(length);
}

void Recording::trim() {
    const float faint = getPeak() / 200;
    while (!samples_.empty() && std::abs(samples_.back()) <= faint)
        samples_.pop_back();
    // The loop above drops single floats and may leave a left sample without its right one.
    samples_.resize(samples_.size() / channels * channels);
    const size_t fade = std::min(samplesIn(0.03f), samples_.size() / 2);
    // Runs backwards from the last sample, which becomes 0. An empty recording has no fade and
    // skips this.
    for (size_t i = 0; i < fade; i++)
        samples_[samples_.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

float Recording::getPeak() const {
    float peak = 0;
    for (const float sample : samples_)
        peak = std::max(peak, std::abs(sample));
    return peak;
}

float Recording::getLoudness() const {
    // Ears and a phone's speaker make little of the bass, so what lies below about 150 Hz counts less.
    constexpr float bassFollowing = 0.02f;
    const size_t moment = samplesIn(momentSeconds);
    std::vector<float> squares(moment);
    float bass[channels] = {};
    double sum = 0, loudest = 0;
    for (size_t i = 0; i < samples_.size(); i++) {
        const float heard = samples_[i] - bass[i % channels];
        bass[i % channels] += bassFollowing * heard;
        // `squares` is a ring of the last moment's squares: the one that falls out of the window
        // is subtracted as the new one comes in.
        sum += heard * heard - squares[i % moment];
        squares[i % moment] = heard * heard;
        loudest = std::max(loudest, sum);
    }
    return static_cast<float>(std::sqrt(loudest / static_cast<double>(moment)));
}

void Recording::level(float decibels) {
    const float loudness = getLoudness();
    if (!(loudness > 0))
        throw Error("the sound is silent");
    // The smaller gain wins. With loudness 0.1, peak 0.8 and 0 decibels, the level asks for 2.15
    // but the peak allows only 1.19.
    const float gain =
        std::min(commonLoudness * std::pow(10.0f, decibels / 20) / loudness, highestPeak / getPeak());
    for (float& sample : samples_)
        sample *= gain;
}

void Recording::save(const std::string& path) const {
    SF_INFO info{};
    info.samplerate = sampleRate;
    info.channels = channels;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* const file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file)
        throw Error(path + " cannot be written");
    double quality = 0.5;
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // The encoder overflows its stack if it is given all the samples at once, so write in chunks.
    constexpr size_t portion = 4096;
    bool written = true;
    for (size_t at = 0; at < samples_.size() && written; at += portion) {
        const auto count = static_cast<sf_count_t>(std::min(portion, samples_.size() - at));
        written = sf_write_float(file, &samples_[at], count) == count;
    }
    // Closing comes first in the condition, so the file is closed even after a failed write.
    if (sf_close(file) != 0 || !written)
        throw Error(path + " cannot be written");
}

}  // namespace content
