/*
 * Registers a one-shot listener for the event director_after_draw. When the event arrives, the
 * listener removes itself, turns the viewport into an image, saves that and reports the outcome.
 */
#include "engine/app/ScreenCapture.h"

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/events/EventDispatcher.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Grabber.h"
#include "engine/texture/Image.h"

namespace engine {

void captureScreen(std::function<void(bool saved, const std::string& path)> done, const std::string& file) {
    const std::string path =
        file.starts_with('/') ? file : FileUtils::getInstance()->getWritablePath() + file;
    EventDispatcher* const dispatcher = Director::getInstance()->getEventDispatcher();
    // The listener keeps its own owner alive until it removes itself.
    const RefPtr<RefCounted> request = adopt(new RefCounted());
    dispatcher->addCustomEventListener("director_after_draw", request.get(), [=](EventCustom*) {
        // Each call has its own owner object, so removal by target affects this request alone and
        // leaves other pending captures waiting.
        dispatcher->removeEventListenersForTarget(request.get());
        const bool saved = Grabber::newViewportImage()->saveToFile(path);
        if (!saved)
            log("The screenshot %s cannot be saved", path.c_str());
        if (done)
            done(saved, path);
    });
}

}  // namespace engine
