#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"

namespace engine {

/// One file to download.
struct DownloadTask {
    std::string url;         ///< sent byte for byte
    std::string targetPath;  ///< where the file is stored; its folder must exist
    std::string identifier;  ///< the caller's name for the task
};

/// Downloads files in the background. A file is written beside its target and replaces it once it is
/// complete, so the target never holds half a file.
///
/// All handlers run on the main thread, never inside add(). They may be set after a task was added, and they
/// may destroy the downloader. Destroying it cancels its tasks without any further call. Main thread only.
class Downloader : public Trackable {
public:
    struct Options {
        size_t parallelTasks = 6;                   ///< further tasks wait for their turn
        std::chrono::milliseconds timeout{60'000};  ///< for connecting and for each part of the file
        std::string temporarySuffix = ".tmp";       ///< appended to the target's name while it is incomplete
    };

    Downloader() : Downloader(Options()) {}
    explicit Downloader(Options options);
    ~Downloader() override;

    /// Queues a download. Ends with exactly one call of `onSuccess` or `onError`.
    void add(DownloadTask task);

    /// Called now and then with the bytes received so far and the size of the file, or 0 if that is unknown.
    std::function<void(const DownloadTask& task, int64_t received, int64_t expected)> onProgress;
    /// Called when the target holds the complete file.
    std::function<void(const DownloadTask& task)> onSuccess;
    /// Called when a download failed; the target is as it was before. `code` says what kind of failure it
    /// was, and `internalCode` is the HTTP status or the system's error number, or 0.
    std::function<void(const DownloadTask& task, int code, int internalCode, const std::string& text)>
        onError;

    /// The values of `code`.
    static constexpr int transferFailed = -1;  ///< no complete answer arrived
    static constexpr int refused = -2;         ///< the server answered with another status than 200
    static constexpr int notWritten = -3;      ///< the file could not be written

private:
    const Options options_;
};

}  // namespace engine
