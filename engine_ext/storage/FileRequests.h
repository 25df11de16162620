#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

/// Reads and writes the files of one folder in the background, in the order of the requests. Whoever uses a
/// file directly calls finish() first, and so comes after the requests that were made before. All methods are
/// thread-safe.
class FileRequests {
public:
    FileRequests() = default;
    /// Carries out all waiting requests.
    ~FileRequests();
    FileRequests(const FileRequests&) = delete;
    FileRequests& operator=(const FileRequests&) = delete;

    /// Queues `work`, which reads or writes the file `name`, for a worker thread that all folders share. That
    /// thread calls `report` afterwards, even if somebody else has finished the work.
    void add(const std::string& name, std::function<void()> work, std::function<void()> report);
    /// Returns once all requests for the file `name` are carried out. Those that are still waiting run on the
    /// calling thread, so this never waits for the requests for other files.
    void finish(const std::string& name);
    void finishAll();

private:
    struct Request;

    std::vector<std::shared_ptr<Request>> unfinished();

    std::mutex mutex_;
    /// In the order in which they were made. The worker thread's queue owns them.
    std::vector<std::weak_ptr<Request>> requests_;
};
