#pragma once

#include <cstdint>
#include <memory>
#include <vector>

struct sf_private_tag;

namespace engine {

/// Reads a sound file (WAV, Ogg Vorbis, MP3) from memory, piece by piece, as stereo floats.
class AudioDecoder {
public:
    using Bytes = std::vector<uint8_t>;

    /// Null when the bytes are no sound.
    static std::unique_ptr<AudioDecoder> open(std::shared_ptr<const Bytes> file);
    ~AudioDecoder();

    int getSampleRate() const { return sampleRate_; }
    /// The length as the file tells it.
    int64_t getFrameCount() const { return frameCount_; }

    /// Returns how many frames were read: fewer than wanted only at the end.
    int read(float* stereo, int frames);
    void seek(int64_t frame);

private:
    struct Source;

    AudioDecoder() = default;

    std::unique_ptr<Source> source_;
    sf_private_tag* handle_ = nullptr;
    int sampleRate_ = 0;
    int channels_ = 0;
    int64_t frameCount_ = 0;
    // One piece as the file has it, before it is turned into stereo.
    std::vector<float> raw_;
};

}  // namespace engine
