#include "engine/audio/Sound.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioDecoder.h"
#include "engine/audio/VorbisHeader.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace engine {

namespace {

// Longer sounds are treated as music and stay encoded, because a decoded song takes tens of megabytes.
constexpr int longestDecodedSeconds = 10;

// No song is longer. A day of silence takes less than a megabyte.
constexpr int longestSeconds = 600;

int16_t toSample(float value) {
    return static_cast<int16_t>(std::lrint(std::clamp(value, -1.0f, 1.0f) * 32767));
}

// Returns the sound's length in frames, or 0 if it has none or is too long. The decoder must be at the start,
// and is there again afterwards.
int64_t measure(AudioDecoder& decoder) {
    const int64_t mostFrames = int64_t{longestSeconds} * decoder.getSampleRate();
    if (decoder.getFrameCount() <= mostFrames)
        return decoder.getFrameCount();
    // An Ogg file that was cut off declares the largest length that there is.
    int64_t frames = 0;
    float piece[2 * 1024];
    while (const int count = decoder.read(piece, 1024)) {
        frames += count;
        if (frames > mostFrames)
            return 0;
    }
    decoder.seek(0);
    return frames;
}

}  // namespace

std::shared_ptr<const Sound> Sound::load(const std::string& fullPath) {
    auto file = std::make_shared<std::vector<uint8_t>>();
    if (FileUtils::getInstance()->getContents(fullPath, file.get()) != FileUtils::Status::OK)
        return nullptr;
    const std::unique_ptr<AudioDecoder> decoder =
        hasReasonableTables(*file) ? AudioDecoder::open(file) : nullptr;
    const int64_t frameCount = decoder ? measure(*decoder) : 0;
    if (frameCount <= 0) {
        log("Sound: %s cannot be decoded or is too long", fullPath.c_str());
        return nullptr;
    }

    auto sound = std::make_shared<Sound>();
    sound->sampleRate = decoder->getSampleRate();
    sound->frameCount = frameCount;
    if (sound->frameCount > int64_t{longestDecodedSeconds} * sound->sampleRate) {
        sound->file = file;
        return sound;
    }
    sound->samples.reserve(static_cast<size_t>(sound->frameCount) * 2);
    float piece[2 * 1024];
    while (const int count = decoder->read(piece, 1024))
        std::transform(piece, piece + 2 * count, std::back_inserter(sound->samples), toSample);
    // A damaged file may declare the wrong length.
    sound->frameCount = static_cast<int64_t>(sound->samples.size() / 2);
    return sound->frameCount > 0 ? sound : nullptr;
}

}  // namespace engine
