/*
 * Requests pass from load() through one queue to one or two worker threads, which decode the file
 * and hand the request to the scheduler, whose call on the main thread runs the callback. The
 * mutex guards just the queue and the stop flag, so decoding itself runs unlocked. The threads
 * start with the first load().
 */
#include "engine/texture/ImageLoader.h"

#include "engine/app/Director.h"
#include "engine/base/EngineConfig.h"
#include "engine/schedule/Scheduler.h"
#include "engine/texture/Image.h"

namespace engine {

ImageLoader::~ImageLoader() {
    {
        const std::lock_guard lock(mutex_);
        // Set under the mutex, so that a thread that has just found nothing to do cannot miss it
        // and sleep on.
        stopping_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_)
        thread.join();
}

void ImageLoader::load(const std::string& fullPath, Callback callback) {
    startThreads();
    {
        const std::lock_guard lock(mutex_);
        waiting_.push_back(std::make_shared<Request>(Request{fullPath, std::move(callback), nullptr}));
    }
    wake_.notify_one();
}

void ImageLoader::startThreads() {
    const size_t wanted = EngineConfig::isAddImageAsyncWith2Threads() ? 2 : 1;
    while (threads_.size() < wanted)
        threads_.emplace_back([this] { work(); });
}

void ImageLoader::work() {
    Scheduler* scheduler = Director::getInstance()->getScheduler();
    while (true) {
        std::shared_ptr<Request> request;
        {
            std::unique_lock lock(mutex_);
            wake_.wait(lock, [this] { return stopping_ || !waiting_.empty(); });
            // Checked before the queue, so requests still waiting are dropped.
            if (stopping_)
                return;
            request = std::move(waiting_.front());
            waiting_.pop_front();
        }
        request->image = adopt(new Image());
        if (!request->image->initWithImageFile(request->path))
            request->image = nullptr;
        // The request moves over whole: from here on only the main thread touches the image's count.
        scheduler->performOnMainThread(
            [request = std::move(request)] { request->callback(request->image.get()); });
    }
}

}  // namespace engine
