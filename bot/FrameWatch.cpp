/*
 * Gathers the names of files that the main thread reads during a frame, and passes them on with
 * the frame's time while a level is open.
 */
#include "bot/FrameWatch.h"

#include <utility>

#include "Classes/UI/WylLoading.h"
#include "Classes/game/game.h"
#include "engine/base/Strings.h"

namespace bot {

FrameWatch::FrameWatch() {
    engine::FileUtils::getInstance()->setRedirector(this);
}

FrameWatch::~FrameWatch() {
    engine::FileUtils::getInstance()->setRedirector(nullptr);
}

void FrameWatch::onFrameEnd(double milliseconds, FrameTimes& times) {
    const std::string files = std::exchange(files_, {});
    const bool isOpen = game::_lyGame && WylLoading::_loadingcount == 0;
    // The exchange comes first so that it runs on every frame. The frame in which a level opens is
    // not counted.
    if (std::exchange(wasOpen_, isOpen) && isOpen)
        times.add(milliseconds, files);
}

/// Every read asks here first.
bool FrameWatch::getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* /*data*/) {
    // Other threads are left out, so files_ needs no lock.
    if (std::this_thread::get_id() == mainThread_)
        files_.append(" ").append(engine::lastPathComponent(fullPath));
    return false;
}

}  // namespace bot
