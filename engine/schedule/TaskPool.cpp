#include "engine/schedule/TaskPool.h"

#include <utility>

#include "engine/app/MainThread.h"

namespace engine {

TaskPool* TaskPool::getInstance() {
    static TaskPool* const pool = new TaskPool;
    return pool;
}

void TaskPool::enqueue(Queue queue, std::function<void()> task, std::function<void()> done) {
    struct Job {
        std::function<void()> task;
        std::function<void()> done;
    };
    // Handed on by plain pointer. Moving a std::function may leave a copy behind, and the worker could then
    // be the last to drop what the functions captured.
    Job* const job = new Job{std::move(task), std::move(done)};
    workers_[static_cast<size_t>(queue)].run([job] {
        job->task();
        performOnMainThread([job] {
            if (job->done)
                job->done();
            delete job;
        });
    });
}

}  // namespace engine
