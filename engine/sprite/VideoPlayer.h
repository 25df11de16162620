#pragma once

#include <string>

#include "engine/base/Log.h"
#include "engine/scene/Node.h"

namespace engine {

/// A placeholder for a video node in a scene file. No scene includes a video file, so the node only stores
/// its settings and shows nothing.
class VideoPlayer : public Node {
public:
    static VideoPlayer* create() { return engine::create<VideoPlayer>(); }

    void setFileName(const std::string& file) { file_ = file; }
    const std::string& getFileName() const { return file_; }
    void setKeepAspectRatioEnabled(bool enabled) { keepAspectRatio_ = enabled; }
    bool isKeepAspectRatioEnabled() const { return keepAspectRatio_; }
    void setFullScreenEnabled(bool enabled) { fullScreen_ = enabled; }
    bool isFullScreenEnabled() const { return fullScreen_; }
    void setLooping(bool looping) { looping_ = looping; }
    bool isLooping() const { return looping_; }
    void play() { log("VideoPlayer: no videos yet, so \"%s\" is not played", file_.c_str()); }

private:
    std::string file_;
    bool keepAspectRatio_ = false;
    bool fullScreen_ = false;
    bool looping_ = false;
};

}  // namespace engine
