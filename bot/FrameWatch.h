#pragma once

#include <string>
#include <thread>

#include "bot/FrameTimes.h"
#include "engine/files/FileUtils.h"

namespace bot {

/// Tells which frames a player would notice: those that take long while a level is open, its dialogs
/// included, and what they have read. The opening of a level and the loading screen may take their time.
///
/// Only one can exist at a time, since it sees the files as the engine's FileRedirector. If the game installs
/// its own, as it does with the whole SDK, no more files are seen.
class FrameWatch : private engine::FileRedirector {
public:
    FrameWatch();
    ~FrameWatch() override;

    /// Must be called after each frame, with the processor time that it has taken.
    void onFrameEnd(double milliseconds, FrameTimes& times);

private:
    void targetFileNameFromDirAndFile(std::string* /*directory*/, std::string* /*file*/) override {}
    bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* data) override;
    bool needDecode(const std::string& /*fullPath*/) override { return false; }
    void decode(const std::string& /*fullPath*/, std::vector<uint8_t>* /*data*/) override {}

    const std::thread::id mainThread_ = std::this_thread::get_id();
    /// What the main thread has read since the last frame.
    std::string files_;
    /// Whether a level was open at the end of the last frame.
    bool wasOpen_ = false;
};

}  // namespace bot
