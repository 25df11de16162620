#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

class AudioDecoder;
struct Sound;

/// One playback of a sound, with its current position.
class Voice {
public:
    static constexpr int sampleRate = 44100;

    Voice(std::shared_ptr<const Sound> sound, bool loop);
    ~Voice();

    /// Adds the next `frames` frames to `output`, which is interleaved stereo. Returns false once the
    /// sound has ended.
    bool mix(float* output, int frames, float volume);
    /// Advances the position without producing samples. Returns false once the sound has ended.
    bool skip(double seconds);

private:
    /// Wraps the position around if the sound loops. Returns false once the sound has ended.
    bool wrap();
    /// Returns `count` frames starting at `first`, valid until the next call. Past the end of the sound, the
    /// last frame is repeated.
    const float* fetch(int64_t first, size_t count);
    void decodeUpTo(size_t count);

    std::shared_ptr<const Sound> sound_;
    std::unique_ptr<AudioDecoder> decoder_;
    bool loop_;
    // The playback position, in frames at the sound's own sample rate.
    double position_ = 0;
    int64_t frameCount_;
    // The most recently fetched stereo frames, and the index of the first of them.
    std::vector<float> window_;
    int64_t windowStart_ = 0;
};

}  // namespace engine
