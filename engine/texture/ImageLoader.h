#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "engine/base/RefPtr.h"

namespace engine {

class Image;

/// Decodes picture files on threads of its own, first asked first begun.
class ImageLoader {
public:
    /// Gets the image, or null when the file cannot be decoded. Runs on the main thread.
    using Callback = std::function<void(Image*)>;

    /// Waits for the pictures being decoded; the rest is dropped.
    ~ImageLoader();

    void load(const std::string& fullPath, Callback callback);

private:
    struct Request {
        std::string path;
        Callback callback;
        RefPtr<Image> image;
    };

    void startThreads();
    void work();

    std::vector<std::thread> threads_;
    std::mutex mutex_;
    std::condition_variable wake_;
    // Shared pointers, as closures for the main thread must be copyable.
    std::deque<std::shared_ptr<Request>> waiting_;
    bool stopping_ = false;
};

}  // namespace engine
