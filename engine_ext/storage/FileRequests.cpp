#include "engine_ext/storage/FileRequests.h"

#include <utility>

#include "engine/schedule/WorkerThread.h"

struct FileRequests::Request {
    Request(std::string name, std::function<void()> work) : name(std::move(name)), work(std::move(work)) {}

    /// Does the work, or waits for the thread that is doing it. Returns at once if it is done.
    void finish() { std::call_once(once, work); }

    const std::string name;
    const std::function<void()> work;
    std::once_flag once;
};

namespace {

/// Returns the file worker. It is never destroyed, because a request may still be running at exit.
engine::WorkerThread& fileWorker() {
    static engine::WorkerThread& worker = *new engine::WorkerThread;
    return worker;
}

}  // namespace

FileRequests::~FileRequests() {
    finishAll();
}

void FileRequests::add(const std::string& name, std::function<void()> work, std::function<void()> report) {
    const auto request = std::make_shared<Request>(name, std::move(work));
    const std::lock_guard lock(mutex_);
    std::erase_if(requests_, [](const std::weak_ptr<Request>& earlier) { return earlier.expired(); });
    requests_.push_back(request);
    fileWorker().run([request, report = std::move(report)] {
        request->finish();
        report();
    });
}

std::vector<std::shared_ptr<FileRequests::Request>> FileRequests::unfinished() {
    const std::lock_guard lock(mutex_);
    std::vector<std::shared_ptr<Request>> requests;
    for (const std::weak_ptr<Request>& each : requests_) {
        if (std::shared_ptr<Request> request = each.lock())
            requests.push_back(std::move(request));
    }
    return requests;
}

void FileRequests::finish(const std::string& name) {
    for (const std::shared_ptr<Request>& request : unfinished()) {
        if (request->name == name)
            request->finish();
    }
}

void FileRequests::finishAll() {
    for (const std::shared_ptr<Request>& request : unfinished())
        request->finish();
}
