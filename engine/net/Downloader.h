#pragma once

#include <chrono>
#include <cstddef>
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
/// complete, so the target never holds half a file. What the server declares as compressed is decompressed.
/// A download fails if it would need more than the disk's spare space (see getSpareSpace()), and asks for
/// nothing while there is none.
///
/// All handlers run on the main thread, never inside add(). They may be set after a task was added, and they
/// may destroy the downloader. Destroying it cancels its tasks without any further call. Main thread only.
class Downloader : public Trackable {
public:
    /// The size at which any download ends, so that no server can fill the device. Ads and models have a few
    /// megabytes, and the archives of updates some ten.
    static constexpr uint64_t maxFileSize = uint64_t{100} << 20;

    struct Options {
        size_t parallelTasks = 6;                   ///< further tasks wait for their turn
        std::chrono::milliseconds timeout{60'000};  ///< for connecting and for each part of the file
        std::string temporarySuffix = ".tmp";       ///< added to the target's name while it is incomplete
        uint64_t largestFile = maxFileSize;         ///< a larger one counts as a failed transfer
    };

    /// The kinds of failure that onError reports.
    static constexpr int transferFailed = -1;  ///< no complete answer arrived
    static constexpr int refused = -2;         ///< the server answered with another status than 200
    static constexpr int notWritten = -3;      ///< the file could not be written

    Downloader();
    explicit Downloader(Options options);
    ~Downloader() override;

    /// Queues a download. It ends with exactly one call of `onSuccess` or `onError`.
    void add(DownloadTask task);

    /// Called now and then with the number of bytes received so far, and of the whole file or 0 if the server
    /// does not tell.
    std::function<void(const DownloadTask& task, int64_t received, int64_t expected)> onProgress;
    /// Called when the target holds the complete file.
    std::function<void(const DownloadTask& task)> onSuccess;
    /// Called when a download has failed; the target is as it was before. `internalCode` is the HTTP status
    /// of a refused one, the system's error number if the file could not be written, EFBIG if it was too
    /// large, and otherwise 0.
    std::function<void(const DownloadTask& task, int code, int internalCode, const std::string& text)>
        onError;

private:
    struct Download;

    void startNext();
    void reportProgress(Download& download);
    void finish(const Download& download);

    const Options options_;
    std::deque<DownloadTask> waiting_;
    std::vector<std::shared_ptr<Download>> running_;
};

}  // namespace engine
