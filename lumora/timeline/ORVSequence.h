#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "lumora/timeline/ORVSequenceProperty.h"

namespace lumora {

/// One named timeline with its scene-wide channels. A channel without keyframes is null.
class ORVSequence : public engine::RefCounted {
public:
    /// Returns the duration in seconds.
    float getDuration() const { return duration_; }
    void setDuration(float seconds) { duration_ = seconds; }
    const std::string& getName() const { return name_; }
    void setName(const std::string& name) { name_ = name; }
    int getSequenceId() const { return sequenceId_; }
    void setSequenceId(int id) { sequenceId_ = id; }
    /// Returns the id of the sequence that starts when this one completes, or -1 if there is none.
    int getChainedSequenceId() const { return chainedSequenceId_; }
    void setChainedSequenceId(int id) { chainedSequenceId_ = id; }

    ORVSequenceProperty* getCallbackChannel() const { return callbackChannel_.get(); }
    void setCallbackChannel(ORVSequenceProperty* channel) { callbackChannel_ = channel; }
    ORVSequenceProperty* getSoundChannel() const { return soundChannel_.get(); }
    void setSoundChannel(ORVSequenceProperty* channel) { soundChannel_ = channel; }
    /// Returns the channel of sound bank events.
    ORVSequenceProperty* getWiseChannel() const { return wiseChannel_.get(); }
    void setWiseChannel(ORVSequenceProperty* channel) { wiseChannel_ = channel; }
    /// Returns the channel of single vibrations. The Shake2 channel holds vibration patterns.
    ORVSequenceProperty* getShakeChannel() const { return shakeChannel_.get(); }
    void setShakeChannel(ORVSequenceProperty* channel) { shakeChannel_ = channel; }
    ORVSequenceProperty* getShake2Channel() const { return shake2Channel_.get(); }
    void setShake2Channel(ORVSequenceProperty* channel) { shake2Channel_ = channel; }

private:
    float duration_ = 0;
    int sequenceId_ = 0;
    int chainedSequenceId_ = 0;
    std::string name_;
    engine::RefPtr<ORVSequenceProperty> callbackChannel_;
    engine::RefPtr<ORVSequenceProperty> soundChannel_;
    engine::RefPtr<ORVSequenceProperty> wiseChannel_;
    engine::RefPtr<ORVSequenceProperty> shakeChannel_;
    engine::RefPtr<ORVSequenceProperty> shake2Channel_;
};

}  // namespace lumora
