#pragma once

#include <string>
#include <vector>

namespace content {

/// A stereo recording that grows as notes are added to it.
class Recording {
public:
    /// Mixes in mono samples from `start` seconds on. `side` pans from -1 (left) to 1 (right).
    void add(const std::vector<float>& note, float start, float volume, float side);
    /// Adds echoes, `seconds` apart and from side to side. Each is `volume` times as loud as the last, which
    /// must be below 1.
    void echo(float seconds, float volume);

    /// Makes the recording a seamless loop of that length: whatever rings on past the end is mixed into the
    /// start.
    void loop(float seconds);
    /// Cuts off the end that is too faint to be heard.
    void trim();

    /// Brings the loudest moment to the level that all sounds share, plus `decibels`. A sound with a sharp
    /// peak is left softer, so that it does not clip. Throws an Error if it is silent.
    void level(float decibels);

    /// Writes the recording as Ogg Vorbis. Throws an Error if that fails.
    void save(const std::string& path) const;

private:
    float getPeak() const;
    float getLoudness() const;

    /// Interleaved left and right samples.
    std::vector<float> samples_;
};

}  // namespace content
