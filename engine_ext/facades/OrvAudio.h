#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine_ext/facades/AudioParam.h"

namespace orvprotocol {

/// Plays what scenes, buttons and scripts ask for. A host overrides what it can do; the rest stays silent.
class OrvAudioImpl {
public:
    /// A sound by its name.
    virtual void playAudio(const std::string& /*name*/) {}
    /// An event of a sound bank.
    virtual void playAudio(const std::string& /*bank*/, const std::string& /*event*/) {}
    virtual void playAudio(const std::string& /*bank*/, const std::string& /*event*/, bool /*flag*/,
                           const std::vector<AudioParam>& /*parameters*/) {}
    /// 100 is the neutral volume.
    virtual void setEventVolume(const std::string& /*bank*/, const std::string& /*event*/,
                                int32_t /*volume*/) {}
    virtual ~OrvAudioImpl() = default;
};

/// The way from scenes to the host's sounds. Nothing plays until the host installs an implementation.
class OrvAudio {
public:
    static OrvAudio* getInstance();

    /// May be shared with the host. Without one, requests do nothing.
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
