#pragma once

#include <vector>

namespace content {

constexpr int sampleRate = 44100;

/// The timbre, envelope and gesture of a note. Times are in seconds. families.txt explains each setting.
struct Instrument {
    enum class Source { Partials, Noise, Voice };

    Source source = Source::Partials;
    /// Pairs of a multiple of the note's frequency and its volume. Higher partials decay faster.
    std::vector<float> partials{1, 1};
    /// How narrow the band of noise around the note is.
    float resonance = 1;
    /// The two resonances of a voice's mouth, in Hz, at even steps through the note.
    std::vector<float> jaw{700};
    std::vector<float> tongue{1200};

    /// The volume rises for `attack`, stays for `hold`, and then falls to about a third in every `decay`.
    float attack = 0.004f;
    float hold = 0;
    float decay = 0.3f;

    /// Semitones above the note, at even steps through it.
    std::vector<float> bend{0};
    /// Cycles in a second, shared by the vibrato and the tremolo.
    float wobble = 0;
    /// In semitones.
    float vibrato = 0;
    /// The share of the volume that each cycle takes away.
    float tremolo = 0;
};

/// Returns the mono samples of one note, up to where it has died away. `pitch` is in Hz. Every source is
/// about equally loud, and the same arguments always give the same samples.
std::vector<float> synthesize(const Instrument& instrument, float pitch);

}  // namespace content
