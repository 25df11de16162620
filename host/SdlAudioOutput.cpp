/*
 * Opens an SDL device that pulls sound from the function given to start(). SDL calls callback() on
 * its audio thread.
 */
#include "host/SdlAudioOutput.h"

#include <SDL.h>

#include "engine/base/Log.h"

void SdlAudioOutput::start(std::function<void(float*, int)> fill) {
    // Closing the old device first ends its callbacks before fill_ is replaced.
    stop();
    fill_ = std::move(fill);
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        engine::log("Sound: %s", SDL_GetError());
        return;
    }

    SDL_AudioSpec wanted = {};
    wanted.freq = 44100;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.callback = callback;
    wanted.userdata = this;
    device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device_ == 0)
        engine::log("Sound: %s", SDL_GetError());
    else
        SDL_PauseAudioDevice(device_, 0);
}

void SdlAudioOutput::stop() {
    if (device_ != 0)
        SDL_CloseAudioDevice(device_);
    // Clearing the id lets the destructor call stop() again.
    device_ = 0;
}

void SdlAudioOutput::callback(void* output, uint8_t* bytes, int length) {
    // A frame is two floats, or 8 bytes, so 8192 bytes are 1024 frames.
    const int frames = length / static_cast<int>(2 * sizeof(float));
    static_cast<SdlAudioOutput*>(output)->fill_(reinterpret_cast<float*>(bytes), frames);
}
