/*
 * Routes audio requests to a replaceable implementation through one shared object. Arguments are
 * passed on unchanged, and a request made while there is no implementation is dropped, not queued.
 */
#include "engine_ext/facades/OrvAudio.h"

#include <utility>

namespace orvprotocol {

OrvAudio* OrvAudio::getInstance() {
    static OrvAudio* const instance = new OrvAudio;
    return instance;
}

void OrvAudio::setAudioImpl(std::shared_ptr<OrvAudioImpl> implementation) {
    // Null is stored as it is, so every forwarding method has to test the pointer before using it.
    implementation_ = std::move(implementation);
}

// Each method copies the pointer to keep the implementation alive, because the call may replace it.

void OrvAudio::playAudio(const std::string& name) {
    // The condition both copies and tests the pointer, so the object that was tested is the one
    // that is called, even if the member is replaced meanwhile.
    if (const auto implementation = implementation_)
        implementation->playAudio(name);
}

void OrvAudio::playAudio(const std::string& bank, const std::string& event) {
    if (const auto implementation = implementation_)
        implementation->playAudio(bank, event);
}

void OrvAudio::playAudio(const std::string& bank, const std::string& event, bool flag,
                         const std::vector<AudioParam>& parameters) {
    if (const auto implementation = implementation_)
        implementation->playAudio(bank, event, flag, parameters);
}

void OrvAudio::setEventVolume(const std::string& bank, const std::string& event, int32_t volume) {
    if (const auto implementation = implementation_)
        implementation->setEventVolume(bank, event, volume);
}

}  // namespace orvprotocol
