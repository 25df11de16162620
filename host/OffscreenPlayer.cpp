#include "host/OffscreenPlayer.h"

#include "host/GameLibrary.h"
#include "host/OtherThreads.h"
#include "host/Picture.h"
#include "host/Script.h"
#include "offscreen/Surface.h"

namespace {

constexpr int defaultWidth = 640;
constexpr int defaultHeight = 1136;
constexpr int framesPerSecond = 60;

}  // namespace

int OffscreenPlayer::play(const Options& options) {
    const int width = options.width ? options.width : defaultWidth;
    const int height = options.height ? options.height : defaultHeight;
    const offscreen::Surface surface(width, height);
    if (!surface.isValid() || !GameLibrary::launch(width, height, options.edges))
        return 1;

    Script script(options);
    bool picturesSaved = true;
    for (int frame = 0;; frame++) {
        const float seconds = static_cast<float>(frame) / framesPerSecond;
        // Frames run faster than real time. Without this wait, the script would tap while the game is still
        // loading, and a seed would not repeat the same game.
        waitForOtherThreads();
        script.advance(seconds);
        const bool playing = GameLibrary::stepFrame(1.0f / framesPerSecond);
        drawScreenEdges(options.edges, width, height);
        for (const std::string& file : script.takeShots(seconds))
            picturesSaved = savePicture(file, width, height) && picturesSaved;
        if (!playing || seconds >= script.endsAfter())
            break;
    }
    // Pause before exiting, as a phone does, so that the game saves its state.
    GameLibrary::pause();
    return picturesSaved ? 0 : 1;
}
