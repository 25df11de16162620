#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// A sound file in memory: decoded when it is short, else as it is, to be decoded while it plays. Read-only
/// once loaded, so that any thread may use it.
struct Sound {
    int sampleRate = 0;
    int64_t frameCount = 0;
    /// Stereo; empty for a long sound.
    std::vector<int16_t> samples;
    /// Null for a short sound.
    std::shared_ptr<const std::vector<uint8_t>> file;

    bool isDecoded() const { return !file; }

    /// Null when the file is missing, empty or no sound. Any thread.
    static std::shared_ptr<const Sound> load(const std::string& fullPath);
};

}  // namespace engine
