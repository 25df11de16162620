#pragma once

#include <cstdint>
#include <memory>
#include <vector>

struct sf_private_tag;

namespace engine {

/// Decodes a sound file (WAV, Ogg Vorbis, MP3) from memory, in chunks, to interleaved stereo floats.
class AudioDecoder {
public:
    using Bytes = std::vector<uint8_t>;

    /// Creates a decoder that shares ownership of `file`. Returns null if the data is not a
    /// supported sound file.
    static std::unique_ptr<AudioDecoder> open(std::shared_ptr<const Bytes> file);
    ~AudioDecoder();

    int getSampleRate() const { return sampleRate_; }
    /// Returns the length in frames that the file declares, which may be wrong if the file is damaged.
    int64_t getFrameCount() const { return frameCount_; }

    /// Decodes up to `frames` frames into `stereo` and returns how many were read. That is fewer than
    /// requested only at the end of the file.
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
    // One chunk in the file's own channel layout, before conversion to stereo.
    std::vector<float> raw_;
};

}  // namespace engine
