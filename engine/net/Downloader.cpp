#include "engine/net/Downloader.h"

#include <utility>

#include "engine/app/Director.h"
#include "engine/base/WeakPtr.h"
#include "engine/schedule/Scheduler.h"

namespace engine {

Downloader::Downloader(Options options) : options_(std::move(options)) {}

Downloader::~Downloader() = default;

void Downloader::add(DownloadTask task) {
    Director::getInstance()->getScheduler()->performOnMainThread(
        [self = WeakPtr<Downloader>(this), task = std::move(task)] {
            if (self && self->onError)
                self->onError(task, transferFailed, 0, "no network");
        });
}

}  // namespace engine
