/*
 * Opens an SDL audio device whose thread pulls the game's mix through fillBuffer(), from
 * construction until destruction.
 */
#include "host/Speaker.h"

#include <SDL.h>

#include <cstdio>

#include "host/GameLibrary.h"

namespace {

constexpr int framesPerBuffer = 1024;

void fillBuffer(void*, uint8_t* bytes, int length) {
    // The span counts single floats, not frames: 4096 bytes are 1024 samples.
    GameLibrary::mixAudio({reinterpret_cast<float*>(bytes), static_cast<size_t>(length) / sizeof(float)});
}

}  // namespace

Speaker::Speaker() {
    SDL_AudioSpec wanted = {};
    wanted.freq = GameLibrary::sampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = GameLibrary::channels;
    wanted.samples = framesPerBuffer;
    wanted.callback = fillBuffer;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    // The id is still 0 if either the subsystem or the device failed.
    if (device_ == 0)
        std::fprintf(stderr, "Sound: %s\n", SDL_GetError());
    else
        SDL_PauseAudioDevice(device_, 0);
}

Speaker::~Speaker() {
    if (device_ != 0)
        SDL_CloseAudioDevice(device_);
}
