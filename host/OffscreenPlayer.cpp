#include "host/OffscreenPlayer.h"

#include "engine/app/Platform.h"
#include "host/Picture.h"
#include "host/Script.h"
#include "offscreen/Context.h"

using engine::Platform;

namespace {

constexpr int defaultWidth = 640;
constexpr int defaultHeight = 1136;
constexpr int framesPerSecond = 60;

}  // namespace

int OffscreenPlayer::play(const Options& options) {
    const int width = options.width ? options.width : defaultWidth;
    const int height = options.height ? options.height : defaultHeight;
    const offscreen::Context context(width, height);
    if (!context.isValid() || !Platform::surfaceChanged(width, height))
        return 1;

    Script script(options);
    bool picturesSaved = true;
    for (int frame = 0;; frame++) {
        const float seconds = static_cast<float>(frame) / framesPerSecond;
        script.advance(seconds);
        const bool playing = Platform::drawFrame(1.0f / framesPerSecond);
        for (const std::string& file : script.takeShots(seconds))
            picturesSaved = savePicture(file) && picturesSaved;
        if (!playing || seconds >= script.endsAfter())
            break;
    }
    // What a phone does before it ends an app: the game saves what it holds.
    Platform::enterBackground();
    return picturesSaved ? 0 : 1;
}
