/*
 * Keeps a video view on the Java side in step with a scene node. play() only sets a flag; after a
 * frame has been drawn, onFrameDrawn() opens the video under a new number and reports its place
 * and state whenever they differ from the last report. The end of a video comes back through
 * postEnd() as an event with that number, by which a node recognises its own video.
 */
#include "engine/sprite/VideoPlayer.h"

#include <utility>

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/app/View.h"
#include "engine/base/LogOnce.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/files/FileUtils.h"
#include "engine/java/JavaCall.h"

namespace engine {
namespace {

constexpr const char* javaPlayer = "com/brisvale/engine/VideoPlayer";
// Its user data is the number of the video.
constexpr const char* endEvent = "videoEnded";

}  // namespace

bool VideoPlayer::init() {
    if (!Node::init())
        return false;
    EventDispatcher* const dispatcher = Director::getInstance()->getEventDispatcher();
    dispatcher->addCustomEventListener("director_after_draw", this, [this](EventCustom*) { onFrameDrawn(); });
    // No frames are drawn in the background, so the next one resumes the video.
    dispatcher->addCustomEventListener("appEnterBackground", this,
                                       [this](EventCustom*) { updateScreen(false); });
    dispatcher->addCustomEventListener(endEvent, this, [this](EventCustom* event) {
        const int32_t* const video = event->getUserData<int32_t>();
        if (video && *video == video_)
            stop();
    });
    return true;
}

void VideoPlayer::setFileName(const std::string& file) {
    // This also cancels a play() that has not been opened yet, so a new file needs a new play().
    if (file != file_)
        stop();
    file_ = file;
}

void VideoPlayer::play() {
    // A timeline may start the same video twice in a frame, so the app is asked only after it.
    starting_ = true;
}

void VideoPlayer::onExit() {
    Node::onExit();
    stop();
}

void VideoPlayer::postEnd(int32_t video) {
    // video_ has no lock, so the comparison with it must happen on the main thread.
    performOnMainThread([video]() mutable {
        Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(endEvent, &video);
    });
}

void VideoPlayer::stop() {
    starting_ = false;
    // Zeroing the number first makes a repeated stop() harmless, and a late end event no longer
    // matches.
    if (const int32_t video = std::exchange(video_, 0))
        java::callVoid(javaPlayer, "close", {video});
}

void VideoPlayer::open() {
    // Clears starting_ too, so a file that is missing or refused is not tried again after every
    // frame.
    stop();
    const std::string path = FileUtils::getInstance()->fullPathForFilename(file_);
    if (path.empty())
        return;
    static int32_t lastVideo = 0;
    // Counts from 1 across all players, which leaves 0 to mean "no video".
    const int32_t video = ++lastVideo;
    if (!java::callBool(javaPlayer, "open", {video, path, looping_, keepAspectRatio_})) {
        logOnce("VideoPlayer: the app cannot play \"%s\"", path.c_str());
        return;
    }
    video_ = video;
    // A default Screen is not playing, so the updateScreen(true) that follows finds a difference
    // and sends the first position.
    screen_ = {};
}

void VideoPlayer::onFrameDrawn() {
    if (starting_ && isRunning())
        open();
    updateScreen(true);
}

void VideoPlayer::updateScreen(bool playing) {
    const View* const view = Director::getInstance()->getView();
    if (!video_ || !view)
        return;
    const Rect area = getNodeToWorldTransform().transformRect({{}, getContentSize()});
    const Screen screen{.pixels = fullScreen_ ? Rect({}, view->getFrameSize()) : view->pointsToPixels(area),
                        .visible = isVisibleInTree(),
                        .playing = playing};
    if (screen == screen_)
        return;
    screen_ = screen;
    const auto [corner, size] = screen.pixels;
    java::callVoid(javaPlayer, "update",
                   {video_, int32_t(corner.x), int32_t(corner.y), int32_t(size.width), int32_t(size.height),
                    screen.visible, screen.playing});
}

}  // namespace engine
