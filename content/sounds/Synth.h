#pragma once

#include <string>
#include <vector>

namespace content {

/// The timbre and envelope of a note. The volume rises for `attack` seconds, and decays to about a third
/// every `decay` seconds.
struct Instrument {
    /// One partial: its frequency as a multiple of the note's, and its volume. Higher ones decay faster.
    struct Overtone {
        float ratio;
        float volume;
    };
    std::vector<Overtone> overtones;
    float attack = 0.004f;
    float decay = 0.3f;
    /// The pitch slide, in semitones per `decay` seconds.
    float slide = 0;
};

/// A stereo recording that notes are added to.
class Recording {
public:
    /// Creates `seconds` of silence. Sound that runs past the end is cut off, or wraps around to the start if
    /// `loop` is true.
    Recording(float seconds, bool loop = false);

    /// Plays the space-separated `notes` in order, `step` seconds apart. "c4" to "b4" is the octave from
    /// middle C, "f#4" is a semitone above "f4", "c4+e4" is a chord and "." is a rest. `side` pans from -1
    /// (left) to 1 (right).
    void play(const Instrument& instrument, const std::string& notes, float step, float volume,
              float side = 0, float start = 0);
    /// Adds a whoosh: noise that swells and fades over `seconds`, sweeping between two pitches (in Hz).
    void blow(float seconds, float fromPitch, float toPitch, float volume, float start = 0);
    /// Adds echoes, `seconds` apart and with the channels swapped. Each is `volume` times as loud
    /// as the last.
    void echo(float seconds, float volume);
    /// Fades the last `seconds` of the recording to silence.
    void fadeOut(float seconds);

    /// Writes the recording as Ogg Vorbis. Returns false if the file cannot be written.
    bool save(const std::string& path) const;

private:
    void add(size_t frame, float left, float right);
    void playNote(const Instrument& instrument, float pitch, float start, float volume, float side);

    bool loop_;
    /// Interleaved left and right samples.
    std::vector<float> samples_;
};

}  // namespace content
