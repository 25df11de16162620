/*
 * Runs queued downloads on background threads and reports their results on the main thread. add()
 * queues a task, startNext() moves it to running_ if a slot is free, and finish() frees the slot
 * and starts the next one. The queue and the running list belong to the main thread alone. A
 * Download is shared with its thread, which passes progress through atomics and its outcome
 * through a call posted after run() has returned.
 */
#include "engine/net/Downloader.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <string_view>
#include <system_error>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/Strings.h"
#include "engine/base/WeakPtr.h"
#include "engine/files/DiskSpace.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpTransfer.h"
#include "engine/net/TransferThreads.h"

namespace engine {
namespace {

constexpr int statusOk = 200;

}  // namespace

/// A task that has been started. The downloader and the thread that downloads share it.
struct Downloader::Download {
    const DownloadTask task;
    const std::string temporaryPath;
    HttpTransfer transfer;

    // Written by the downloading thread while the main thread reads them.
    std::atomic<int64_t> received{0};
    std::atomic<int64_t> expected{0};
    std::atomic<bool> isProgressPosted{false};

    // What went wrong first. Written by the downloading thread, and read when it is done.
    int code = 0;
    int internalCode = 0;
    std::string error;

    Download(DownloadTask newTask, const std::string& suffix)
        : task(std::move(newTask)), temporaryPath(task.targetPath + suffix) {}

    /// Downloads the file and calls `progress` after each part of it.
    void run(const Options& options, const std::function<void()>& progress) {
        // Checked before the file is opened, so a full disk costs neither a request nor an empty
        // temporary file.
        if (getSpareSpace(std::string(directoryOf(temporaryPath))) == 0)
            return failToWrite(ENOSPC);
        // "w" empties a file left over from an earlier run, and "e" keeps child processes from
        // inheriting the descriptor.
        std::FILE* const file = std::fopen(temporaryPath.c_str(), "wbe");
        if (!file)
            return failToWrite();
        HttpRequest request;
        request.url = task.url;
        request.timeout = options.timeout;
        request.largestContent = options.largestFile;
        request.decompress = true;
        const HttpTransfer::Result result =
            transfer.run(request, [&](std::string_view part, uint64_t size, int /*status*/) {
                const auto before = static_cast<uint64_t>(received);
                // The bytes still to be stored, including this part. With 300 of 1,000 received it
                // is 700. If the size is unknown, 0, a part of 100 gives 400 - 300 = 100. Taking
                // the maximum keeps the subtraction from wrapping.
                const uint64_t rest = std::max(size, before + part.size()) - before;
                if (rest > getSpareSpace(std::string(directoryOf(temporaryPath))))
                    failToWrite(ENOSPC);
                else if (std::fwrite(part.data(), 1, part.size(), file) != part.size())
                    failToWrite();
                received += static_cast<int64_t>(part.size());
                expected = static_cast<int64_t>(size);
                progress();
                return code == 0;
            });
        if (result.status < 0)
            fail(transferFailed, result.isTooLarge ? EFBIG : 0, result.error);
        else if (result.status != statusOk)
            fail(refused, result.status, "HTTP status " + std::to_string(result.status));
        // Closing writes out buffered bytes, so a full disk may show only here. It must therefore
        // come before the rename.
        if (std::fclose(file) != 0)
            failToWrite();
        // Both names are in the same folder, so the rename replaces the target in one step and a
        // reader sees either the old file or the new one.
        if (code == 0 && std::rename(temporaryPath.c_str(), task.targetPath.c_str()) != 0)
            failToWrite();
        if (code != 0)
            std::remove(temporaryPath.c_str());
    }

private:
    // The default argument is evaluated at each call, so errno must not be disturbed between the
    // failing function and this one.
    void failToWrite(int number = errno) {
        fail(notWritten, number, std::generic_category().message(number));
    }

    // Keeps the first failure. When a failed write ends the transfer, the transfer's own error
    // does not hide the cause.
    void fail(int newCode, int newInternalCode, const std::string& text) {
        if (code != 0)
            return;
        code = newCode;
        internalCode = newInternalCode;
        error = text;
    }
};

Downloader::Downloader() : Downloader(Options()) {}

Downloader::Downloader(Options options) : options_(std::move(options)) {}

// Waiting tasks are simply dropped. A running thread holds its own reference to its Download,
// which thus outlives this object, and the weak pointer turns calls posted later into nothing.
Downloader::~Downloader() {
    for (const std::shared_ptr<Download>& download : running_)
        download->transfer.cancel();
}

void Downloader::add(DownloadTask task) {
    waiting_.push_back(std::move(task));
    startNext();
}

void Downloader::startNext() {
    // One start per call is enough, since add() brings one task and finish() frees one slot. With
    // 6 slots the seventh task waits for a finish(). With 0 slots nothing would ever start.
    if (waiting_.empty() || running_.size() >= options_.parallelTasks)
        return;
    const auto download = std::make_shared<Download>(std::move(waiting_.front()), options_.temporarySuffix);
    waiting_.pop_front();
    running_.push_back(download);
    const WeakPtr<Downloader> self(this);
    // The options are copied because this object may be gone while the thread still works. The
    // thread only carries `self`, which is tested on the main thread.
    TransferThreads::getInstance()->run([self, download, options = options_] {
        download->run(options, [&] {
            // At most one report per download is pending: if three parts arrive before the main
            // thread runs, it gets one call with the latest numbers.
            if (download->isProgressPosted.exchange(true))
                return;
            performOnMainThread([self, download] {
                if (self)
                    self->reportProgress(*download);
            });
        });
        performOnMainThread([self, download] {
            if (self)
                self->finish(*download);
        });
    });
}

void Downloader::reportProgress(Download& download) {
    // Cleared before the counters are read, so a part that arrives meanwhile posts a new report
    // and its bytes are not missed.
    download.isProgressPosted = false;
    // The handler may destroy this object.
    if (const auto handler = onProgress)
        handler(download.task, download.received, download.expected);
}

void Downloader::finish(const Download& download) {
    // The posted call still holds a reference, so `download` stays valid after its removal from
    // the list.
    std::erase_if(running_, [&](const auto& running) { return running.get() == &download; });
    startNext();
    // The handlers may destroy this object.
    if (download.code == 0) {
        if (const auto handler = onSuccess)
            handler(download.task);
    } else if (const auto handler = onError) {
        handler(download.task, download.code, download.internalCode, download.error);
    }
}

}  // namespace engine
