#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine_ext/facades/AudioParam.h"

namespace orvprotocol {

/// The interface that plays sounds for scenes, buttons and scripts. The host application overrides the
/// methods that it supports. The defaults do nothing.
class OrvAudioImpl {
public:
    /// Plays the sound with the given name.
    virtual void playAudio(const std::string& /*name*/) {}
    /// Plays an event from a sound bank.
    virtual void playAudio(const std::string& /*bank*/, const std::string& /*event*/) {}
    virtual void playAudio(const std::string& /*bank*/, const std::string& /*event*/, bool /*flag*/,
                           const std::vector<AudioParam>& /*parameters*/) {}
    /// Sets the volume of an event. 100 is its normal volume.
    virtual void setEventVolume(const std::string& /*bank*/, const std::string& /*event*/,
                                int32_t /*volume*/) {}
    virtual ~OrvAudioImpl() = default;
};

/// Forwards the audio requests of scenes to the host application's OrvAudioImpl. Nothing plays until the
/// application installs one.
class OrvAudio {
public:
    static OrvAudio* getInstance();

    /// Sets the implementation. The host application may keep its own reference to it. If it is null, all
    /// requests are ignored.
    void setAudioImpl(std::shared_ptr<OrvAudioImpl> implementation);

    void playAudio(const std::string& name);
    void playAudio(const std::string& bank, const std::string& event);
    void playAudio(const std::string& bank, const std::string& event, bool flag,
                   const std::vector<AudioParam>& parameters);
    void setEventVolume(const std::string& bank, const std::string& event, int32_t volume);

private:
    OrvAudio() = default;

    std::shared_ptr<OrvAudioImpl> implementation_ = std::make_shared<OrvAudioImpl>();
};

}  // namespace orvprotocol
