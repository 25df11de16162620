#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

class AudioDecoder;
struct Sound;

/// One sound being played: a place in it that moves on.
class Voice {
public:
    static constexpr int sampleRate = 44100;

    Voice(std::shared_ptr<const Sound> sound, bool loop);
    ~Voice();

    /// Adds the next frames, interleaved stereo, to `output`. False once the sound is over.
    bool mix(float* output, int frames, float volume);
    /// Moves on in silence. False once the sound is over.
    bool skip(double seconds);

private:
    /// Brings the place back into the sound if that loops.
    bool wrap();
    /// `count` frames from `first` on; beyond the end the last one is repeated.
    const float* fetch(int64_t first, size_t count);
    void decodeUpTo(size_t count);

    std::shared_ptr<const Sound> sound_;
    std::unique_ptr<AudioDecoder> decoder_;
    bool loop_;
    // In frames of the sound.
    double position_ = 0;
    int64_t frameCount_;
    // The latest piece of the sound, stereo, and the frame at which it begins.
    std::vector<float> window_;
    int64_t windowStart_ = 0;
};

}  // namespace engine
