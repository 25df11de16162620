/*
 * Mixes a sound into 44,100 Hz stereo output, interpolating linearly between source frames. mix()
 * works in runs that stop at the end of the sound; for each run, fetch() fills window_ with
 * floats, converted from decoded samples or streamed from the decoder. position_ has to pass
 * through wrap() before a fetch, which relies on a start inside the sound. A short read lowers
 * frameCount_, so the end can move during playback.
 */
#include "engine/audio/Voice.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioDecoder.h"
#include "engine/audio/Sound.h"

namespace engine {

Voice::Voice(std::shared_ptr<const Sound> sound, bool loop)
    : sound_(std::move(sound)), loop_(loop), frameCount_(sound_->frameCount) {
    if (!sound_->isDecoded())
        decoder_ = AudioDecoder::open(sound_->file);
}

// Defined here because deleting the decoder needs the complete AudioDecoder, which the header only
// declares.
Voice::~Voice() = default;

bool Voice::mix(float* output, int frames, float volume) {
    const double step = static_cast<double>(sound_->sampleRate) / sampleRate;
    while (frames > 0) {
        if (!wrap())
            return false;
        const auto first = static_cast<int64_t>(position_);
        // Counts the output frames that still start before the end. With 10 source frames,
        // position 9 and step 0.5, that is ceil(1 / 0.5) = 2, at 9 and 9.5. After wrap() it is at
        // least 1.
        const double untilEnd = std::ceil((static_cast<double>(frameCount_) - position_) / step);
        const int count = static_cast<int>(std::min<double>(frames, untilEnd));
        const auto last = static_cast<int64_t>(position_ + (count - 1) * step);
        // Fetch two extra frames: one to interpolate past the last, and one in case the loop below
        // rounds differently.
        const float* source = fetch(first, static_cast<size_t>(last - first) + 3);

        for (int i = 0; i < count; i++) {
            const double place = position_ + i * step - static_cast<double>(first);
            const auto index = static_cast<size_t>(place);
            const auto fraction = static_cast<float>(place - static_cast<double>(index));
            const float* frame = source + 2 * index;
            output[2 * i] += volume * (frame[0] + (frame[2] - frame[0]) * fraction);
            output[2 * i + 1] += volume * (frame[1] + (frame[3] - frame[1]) * fraction);
        }
        position_ += count * step;
        output += 2 * count;
        frames -= count;
    }
    return wrap();
}

bool Voice::skip(double seconds) {
    position_ += seconds * sound_->sampleRate;
    return wrap();
}

bool Voice::wrap() {
    const auto length = static_cast<double>(frameCount_);
    // The remainder keeps the overshoot, so that a loop stays in time: position 10.5 in a sound of
    // 10 frames becomes 0.5. An empty sound ends even if it loops.
    if (position_ >= length && loop_ && frameCount_ > 0)
        position_ = std::fmod(position_, length);
    return position_ < length;
}

const float* Voice::fetch(int64_t first, size_t count) {
    if (decoder_) {
        const auto windowEnd = windowStart_ + static_cast<int64_t>(window_.size() / 2);
        // A start inside the window or right at its end lets the decoder read on from where it
        // stopped. Other starts need a seek.
        if (first < windowStart_ || first > windowEnd) {
            decoder_->seek(first);
            window_.clear();
        } else {
            window_.erase(window_.begin(), window_.begin() + 2 * (first - windowStart_));
        }
        windowStart_ = first;
        decodeUpTo(count);
    } else {
        const int16_t* samples = sound_->samples.data();
        const int64_t end = std::min<int64_t>(first + static_cast<int64_t>(count), frameCount_);
        window_.clear();
        std::transform(samples + 2 * first, samples + 2 * end, std::back_inserter(window_),
                       [](int16_t sample) { return static_cast<float>(sample) / 32768; });
    }
    while (window_.size() < 2 * count) {
        const size_t size = window_.size();
        // Two values back is the same channel of the previous frame. An empty window is filled
        // with silence.
        window_.push_back(size >= 2 ? window_[size - 2] : 0);
    }
    return window_.data();
}

void Voice::decodeUpTo(size_t count) {
    const size_t had = window_.size() / 2;
    if (had >= count)
        return;
    window_.resize(2 * count);
    const int read = decoder_->read(window_.data() + 2 * had, static_cast<int>(count - had));
    window_.resize(2 * (had + static_cast<size_t>(read)));
    // The file may be shorter than it declares.
    if (had + static_cast<size_t>(read) < count)
        frameCount_ = std::min(frameCount_, windowStart_ + static_cast<int64_t>(window_.size() / 2));
}

}  // namespace engine
