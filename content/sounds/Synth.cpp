#include "content/sounds/Synth.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

namespace content {

namespace {

constexpr int rate = 44100;
constexpr float turn = 2 * std::numbers::pi_v<float>;

/// Returns the frequency, in Hz, of a note name such as "f#4".
float pitchOf(const std::string& name) {
    constexpr int halfTones[] = {9, 11, 0, 2, 4, 5, 7};  // Semitones above c, for the notes a to g.
    const int octave = name.back() - '0';
    const int note = halfTones[name.front() - 'a'] + (name[1] == '#' ? 1 : 0);
    return 440 * std::exp2(static_cast<float>((octave - 4) * 12 + note - 9) / 12);
}

}  // namespace

Recording::Recording(float seconds, bool loop)
    : loop_(loop), samples_(static_cast<size_t>(seconds * rate) * 2) {}

void Recording::add(size_t frame, float left, float right) {
    size_t at = frame * 2;
    if (loop_)
        at %= samples_.size();
    if (at >= samples_.size())
        return;
    samples_[at] += left;
    samples_[at + 1] += right;
}

void Recording::play(const Instrument& instrument, const std::string& notes, float step, float volume,
                     float side, float start) {
    std::istringstream steps(notes);
    for (std::string chord; steps >> chord; start += step) {
        std::istringstream names(chord);
        for (std::string name; std::getline(names, name, '+');) {
            if (name != ".")
                playNote(instrument, pitchOf(name), start, volume, side);
        }
    }
}

void Recording::playNote(const Instrument& instrument, float pitch, float start, float volume, float side) {
    const auto first = static_cast<size_t>(start * rate);
    const auto count = static_cast<size_t>((instrument.attack + 7 * instrument.decay) * rate);
    const float left = volume * std::min(1 - side, 1.0f), right = volume * std::min(1 + side, 1.0f);
    for (const auto& [ratio, loudness] : instrument.overtones) {
        const float fade = std::exp(-std::sqrt(ratio) / (instrument.decay * rate));
        const float bend = std::exp2(instrument.slide / 12 / (instrument.decay * rate));
        float phase = 0, advance = pitch * ratio / rate, level = loudness;
        for (size_t i = 0; i < count; i++, level *= fade, advance *= bend) {
            phase += advance;
            phase -= std::floor(phase);
            const float rise = std::min(static_cast<float>(i) / (instrument.attack * rate), 1.0f);
            const float value = std::sin(turn * phase) * level * rise;
            add(first + i, value * left, value * right);
        }
    }
}

void Recording::blow(float seconds, float fromPitch, float toPitch, float volume, float start) {
    const auto first = static_cast<size_t>(start * rate);
    const auto count = static_cast<size_t>(seconds * rate);
    // White noise through a resonant filter whose frequency sweeps.
    float position = 0, speed = 0;
    uint32_t random = 1;
    for (size_t i = 0; i < count; i++) {
        const float progress = static_cast<float>(i) / static_cast<float>(count);
        const float pitch = fromPitch * std::pow(toPitch / fromPitch, progress);
        const float stiffness = 2 * std::sin(turn / 2 * pitch / rate);
        random = random * 1664525 + 1013904223;
        const float noise = static_cast<float>(random >> 8) / (1 << 23) - 1;
        position += stiffness * speed;
        speed += stiffness * (noise - position - 0.5f * speed);
        const float value = speed * volume * std::sin(turn / 2 * std::sqrt(progress));
        add(first + i, value, value);
    }
}

void Recording::echo(float seconds, float volume) {
    const std::vector<float> dry = samples_;
    auto delay = static_cast<size_t>(seconds * rate);
    for (float left = volume; left > 0.02f; left *= volume, delay += static_cast<size_t>(seconds * rate)) {
        for (size_t i = 0; i < dry.size() / 2; i++)
            add(i + delay, dry[2 * i + 1] * left, dry[2 * i] * left);
    }
}

void Recording::fadeOut(float seconds) {
    const size_t count = std::min(static_cast<size_t>(seconds * rate) * 2, samples_.size());
    for (size_t i = 0; i < count; i++)
        samples_[samples_.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(count);
}

bool Recording::save(const std::string& path) const {
    SF_INFO info{};
    info.samplerate = rate;
    info.channels = 2;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* const file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file)
        return false;
    double quality = 0.5;
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // The encoder overflows its stack if it is given all the samples at once, so write in chunks.
    constexpr size_t portion = 4096;
    bool written = true;
    for (size_t at = 0; at < samples_.size() && written; at += portion) {
        const auto count = static_cast<sf_count_t>(std::min(portion, samples_.size() - at));
        written = sf_write_float(file, &samples_[at], count) == count;
    }
    return sf_close(file) == 0 && written;
}

}  // namespace content
