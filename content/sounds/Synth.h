#pragma once

#include <string>
#include <vector>

namespace content {

/// How a note sounds. It rises for `attack` seconds and then fades, to about a third in `decay` seconds.
struct Instrument {
    /// A tone above the note: its frequency in multiples of the note's, and how loud it is. High ones fade
    /// sooner.
    struct Overtone {
        float ratio;
        float volume;
    };
    std::vector<Overtone> overtones;
    float attack = 0.004f;
    float decay = 0.3f;
    /// How far the pitch slides in each `decay` seconds, in half tones.
    float slide = 0;
};

/// A stereo recording that notes are added to.
class Recording {
public:
    /// What is longer than `seconds` is cut off, or goes on at the beginning of a loop.
    Recording(float seconds, bool loop = false);

    /// Plays the notes one after the other, each `step` seconds after the last. They stand between spaces:
    /// "c4" to "b4" is the octave around 300 Hz, "f#4" a half tone higher than "f4", "c4+e4" a chord and "."
    /// a rest.
    /// `side` is -1 on the left and 1 on the right.
    void play(const Instrument& instrument, const std::string& notes, float step, float volume,
              float side = 0, float start = 0);
    /// Rushing air: noise that swells and fades over `seconds`, from one pitch (in Hz) to another.
    void blow(float seconds, float fromPitch, float toPitch, float volume, float start = 0);
    /// Repeats everything a little later and softer, from the other side.
    void echo(float seconds, float volume);
    /// Makes the end silent.
    void fadeOut(float seconds);

    /// Writes Ogg Vorbis. False when the file cannot be written.
    bool save(const std::string& path) const;

private:
    void add(size_t frame, float left, float right);
    void playNote(const Instrument& instrument, float pitch, float start, float volume, float side);

    bool loop_;
    /// Left and right by turns.
    std::vector<float> samples_;
};

}  // namespace content
