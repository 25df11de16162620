#pragma once

#include <string>

/// The game's music and sounds. There are none yet.
class CtlAudioMgr {
public:
    static CtlAudioMgr* getInstance();

    /// The sound's id in the audio engine, or -1 when it does not play.
    int playEffect(const std::string& name);
};
