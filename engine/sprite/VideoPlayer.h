#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Geometry.h"
#include "engine/scene/Node.h"

namespace engine {

/// Shows a video in the node's rectangle. The app plays it, in a view above the game's surface: the view
/// follows the node, but covers whatever the game draws there. It is always upright and opaque, and fills the
/// bounding box of a rotated node. The Java class VideoPlayer states what the app does.
class VideoPlayer : public Node {
public:
    static VideoPlayer* create() { return engine::create<VideoPlayer>(); }
    bool init() override;

    /// Sets the file for the next play(). If another file is playing, it stops.
    void setFileName(const std::string& file);
    const std::string& getFileName() const { return file_; }
    /// Sets whether the next play() fits the video into the rectangle, instead of stretching it.
    void setKeepAspectRatioEnabled(bool enabled) { keepAspectRatio_ = enabled; }
    bool isKeepAspectRatioEnabled() const { return keepAspectRatio_; }
    /// Sets whether the video fills the whole surface, instead of the node's rectangle.
    void setFullScreenEnabled(bool enabled) { fullScreen_ = enabled; }
    bool isFullScreenEnabled() const { return fullScreen_; }
    /// Sets whether the next play() repeats the video until it is stopped.
    void setLooping(bool looping) { looping_ = looping; }
    bool isLooping() const { return looping_; }

    /// Plays the file from its beginning, as soon as a frame has been drawn with this node in the scene. The
    /// video disappears when it ends or the node leaves the scene, and pauses while the game is in the
    /// background.
    void play();

    void onExit() override;

    /// Reports that the app has finished a video, which has the number that the app was given for it. Any
    /// thread may call this. A number that is no longer in use is ignored.
    static void postEnd(int32_t video);

private:
    /// How the app shows the video.
    struct Screen {
        /// In surface pixels, from the upper left corner.
        Rect pixels;
        bool visible = false;
        bool playing = false;
        friend bool operator==(const Screen&, const Screen&) = default;
    };

    void stop();
    void open();
    /// Opens the video if play() has been called, and passes on what has changed since the last frame.
    void onFrameDrawn();
    void updateScreen(bool playing);

    std::string file_;
    bool keepAspectRatio_ = false;
    bool fullScreen_ = false;
    bool looping_ = false;

    /// True from play() until the video is opened.
    bool starting_ = false;
    /// The number of the video that the app plays for this node, or 0.
    int32_t video_ = 0;
    /// What the app was last told about that video.
    Screen screen_;
};

}  // namespace engine
