#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// A sound file in memory. A short sound is fully decoded; a long one stays encoded and is decoded while it
/// plays. It is immutable once loaded, so any thread may use it.
struct Sound {
    int sampleRate = 0;
    int64_t frameCount = 0;
    /// The interleaved stereo samples of a short sound. Empty for a long sound.
    std::vector<int16_t> samples;
    /// The encoded file of a long sound. Null for a short sound.
    std::shared_ptr<const std::vector<uint8_t>> file;

    bool isDecoded() const { return !file; }

    /// Loads a sound. Returns null if the file is missing, empty or cannot be decoded. Any thread
    /// may call this.
    static std::shared_ptr<const Sound> load(const std::string& fullPath);
};

}  // namespace engine
