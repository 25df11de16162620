#include "content/sounds/Synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace content {

namespace {

constexpr float turn = 2 * std::numbers::pi_v<float>;
// After this many decays a note is 60 dB down.
constexpr float decaysToSilence = 7;
// Nothing above these is played, which keeps the sounds soft and the noise filter stable.
constexpr float highestPartial = 12000;
constexpr float highestNoise = 6000;
constexpr float highestHarmonic = 4000;

/// Where a note is at one sample.
struct Moment {
    /// From 0 to 1 over the part of the note that is well heard.
    float progress;
    float pitch;
    /// The number of cycles of the pitch so far.
    double cycles;
    /// The number of decays since the hold ended.
    float decays;
};

float valueAt(const std::vector<float>& steps, float progress) {
    const float place = progress * static_cast<float>(steps.size() - 1);
    const auto index = static_cast<size_t>(place);
    return std::lerp(steps[index], steps[std::min(index + 1, steps.size() - 1)], place - std::floor(place));
}

float sine(double cycles) {
    return std::sin(turn * static_cast<float>(cycles - std::floor(cycles)));
}

float samplePartials(const Instrument& instrument, const Moment& now) {
    float sum = 0;
    for (size_t i = 0; i + 1 < instrument.partials.size(); i += 2) {
        const float ratio = instrument.partials[i], volume = instrument.partials[i + 1];
        if (now.pitch * ratio < highestPartial)
            sum += volume * sine(now.cycles * ratio) * std::exp(now.decays * (1 - std::sqrt(ratio)));
    }
    return sum;
}

/// A buzz whose harmonics are loud where they meet a resonance of the mouth.
float sampleVoice(const Instrument& instrument, const Moment& now) {
    constexpr float resonanceWidth = 160;
    const float jaw = valueAt(instrument.jaw, now.progress);
    const float tongue = valueAt(instrument.tongue, now.progress);
    float sum = 0, power = 0;
    for (int harmonic = 1; harmonic == 1 || now.pitch * float(harmonic) < highestHarmonic; harmonic++) {
        const auto nearness = [&](float resonance) {
            const float distance = (now.pitch * float(harmonic) - resonance) / resonanceWidth;
            return 1 / (1 + distance * distance);
        };
        const float volume = (0.1f + nearness(jaw) + 0.7f * nearness(tongue)) / std::sqrt(float(harmonic));
        // The offsets keep the harmonics from all peaking at once.
        sum += volume * sine(now.cycles * harmonic + 0.09 * harmonic * harmonic);
        power += volume * volume;
    }
    return sum / std::sqrt(power);
}

/// White noise through a resonant band-pass filter, with the hiss above the band taken off.
class Noise {
public:
    explicit Noise(float seed) : random_(static_cast<unsigned>(seed)) {}

    float sample(float pitch, float resonance) {
        const float stiffness = 2 * std::sin(turn / 2 * std::min(pitch, highestNoise) / sampleRate);
        const float white =
            static_cast<float>(random_()) / static_cast<float>(std::minstd_rand::max()) * 2 - 1;
        position_ += stiffness * speed_;
        speed_ += stiffness * (white - position_ - speed_ / resonance);
        smoothed_ += std::min(stiffness * 2, 0.6f) * (speed_ - smoothed_);
        return smoothed_ / std::sqrt(stiffness * resonance);
    }

private:
    std::minstd_rand random_;
    float position_ = 0;
    float speed_ = 0;
    float smoothed_ = 0;
};

}  // namespace

std::vector<float> synthesize(const Instrument& instrument, float pitch) {
    const float release = instrument.attack + instrument.hold;
    const float heard = release + 2 * instrument.decay;
    std::vector<float> samples(
        static_cast<size_t>((release + decaysToSilence * instrument.decay) * sampleRate));
    Noise noise(pitch);
    Moment now{};
    for (size_t i = 0; i < samples.size(); i++) {
        const float time = static_cast<float>(i) / sampleRate;
        const float wobble = sine(time * instrument.wobble);
        now.progress = std::min(time / heard, 1.0f);
        now.pitch =
            pitch * std::exp2((valueAt(instrument.bend, now.progress) + instrument.vibrato * wobble) / 12);
        now.cycles += now.pitch / sampleRate;
        now.decays = std::max(time - release, 0.0f) / instrument.decay;

        const float rise = std::min(time / instrument.attack, 1.0f);
        const float volume =
            rise * rise * std::exp(-now.decays) * (1 - instrument.tremolo * (1 - wobble) / 2);
        switch (instrument.source) {
            case Instrument::Source::Partials:
                samples[i] = volume * samplePartials(instrument, now);
                break;
            case Instrument::Source::Noise:
                samples[i] = volume * noise.sample(now.pitch, instrument.resonance);
                break;
            case Instrument::Source::Voice:
                samples[i] = volume * sampleVoice(instrument, now);
                break;
        }
    }
    return samples;
}

}  // namespace content
