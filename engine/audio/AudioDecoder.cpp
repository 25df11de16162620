/*
 * Lets libsndfile read a sound file from memory through callbacks, and converts what it decodes to
 * stereo. open() wires the callbacks to a Source, which holds the bytes and the read position;
 * read() and seek() then work on the open handle.
 */
#include "engine/audio/AudioDecoder.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

// A damaged file may claim any rate; this is the highest that real ones have.
constexpr int highestSampleRate = 192000;

}  // namespace

struct AudioDecoder::Source {
    std::shared_ptr<const Bytes> file;
    sf_count_t position = 0;

    sf_count_t length() const { return static_cast<sf_count_t>(file->size()); }
};

std::unique_ptr<AudioDecoder> AudioDecoder::open(std::shared_ptr<const Bytes> file) {
    SF_VIRTUAL_IO access = {};
    access.get_filelen = [](void* user) { return static_cast<Source*>(user)->length(); };
    access.tell = [](void* user) { return static_cast<Source*>(user)->position; };
    access.seek = [](sf_count_t offset, int whence, void* user) {
        auto* source = static_cast<Source*>(user);
        const sf_count_t origin = whence == SEEK_SET   ? 0
                                  : whence == SEEK_CUR ? source->position
                                                       : source->length();
        // Keeps the position between 0 and the length, so that the subtraction in the read
        // callback never goes negative.
        return source->position = std::clamp<sf_count_t>(origin + offset, 0, source->length());
    };
    access.read = [](void* buffer, sf_count_t count, void* user) {
        auto* source = static_cast<Source*>(user);
        // Near the end this shortens the read, and at the end it returns 0.
        count = std::clamp<sf_count_t>(count, 0, source->length() - source->position);
        if (count > 0)
            std::memcpy(buffer, source->file->data() + source->position, static_cast<size_t>(count));
        source->position += count;
        return count;
    };
    access.write = [](const void*, sf_count_t, void*) { return sf_count_t{0}; };

    std::unique_ptr<AudioDecoder> decoder(new AudioDecoder());
    // The library keeps this raw pointer, so the Source lives on the heap for as long as the
    // decoder does.
    decoder->source_ = std::make_unique<Source>(Source{std::move(file)});
    SF_INFO info = {};
    decoder->handle_ = sf_open_virtual(&access, SFM_READ, &info, decoder->source_.get());
    // On rejection the decoder's destructor closes a handle that was opened.
    if (!decoder->handle_ || info.channels < 1 || info.samplerate < 1 || info.samplerate > highestSampleRate)
        return nullptr;
    decoder->sampleRate_ = info.samplerate;
    decoder->channels_ = info.channels;
    decoder->frameCount_ = info.frames;
    return decoder;
}

// The handle is closed before source_ is destroyed, since members go only after this body has run.
AudioDecoder::~AudioDecoder() {
    if (handle_)
        sf_close(handle_);
}

int AudioDecoder::read(float* stereo, int frames) {
    raw_.resize(static_cast<size_t>(frames) * channels_);
    const auto count = static_cast<int>(sf_readf_float(handle_, raw_.data(), frames));
    // Mono is copied to both sides. Of more than two channels, only the first two are heard.
    const int right = channels_ > 1 ? 1 : 0;
    for (int i = 0; i < count; i++) {
        stereo[2 * i] = raw_[static_cast<size_t>(i) * channels_];
        stereo[2 * i + 1] = raw_[static_cast<size_t>(i) * channels_ + right];
    }
    return count;
}

void AudioDecoder::seek(int64_t frame) {
    sf_seek(handle_, frame, SEEK_SET);
}

}  // namespace engine
