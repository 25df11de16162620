#include "bot/Workers.h"

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <map>
#include <system_error>

#include "engine/base/Strings.h"

namespace bot {

namespace {

void check(bool succeeded, const char* call) {
    if (!succeeded)
        throw std::system_error(errno, std::generic_category(), call);
}

/// Returns a copy of the batch in memory that stays shared with the processes that are started later.
std::span<Task> share(const Batch& batch) {
    void* const memory =
        mmap(nullptr, batch.size() * sizeof(Task), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    check(memory != MAP_FAILED, "mmap");
    std::uninitialized_copy(batch.begin(), batch.end(), static_cast<Task*>(memory));
    return {static_cast<Task*>(memory), batch.size()};
}

pid_t start(const Work& work, std::span<Task> tasks) {
    std::fflush(nullptr);
    const pid_t process = fork();
    check(process >= 0, "fork");
    if (process == 0) {
        // An exception must not unwind into this process's copy of the caller.
        [&]() noexcept { work(tasks); }();
        // The leak sanitizer does its work in exit().
        std::exit(EXIT_SUCCESS);
    }
    return process;
}

std::string describeEnd(int status) {
    if (!WIFSIGNALED(status))
        return engine::format("the process ends with the status %d", WEXITSTATUS(status));
    return WTERMSIG(status) == SIGALRM
               ? "the process hangs"
               : engine::format("the process crashes: %s", strsignal(WTERMSIG(status)));
}

/// Returns how many tasks a process has dealt with, and blames the last of them for an unexpected end.
size_t settle(std::span<Task> tasks, int status) {
    const auto isDone = [](const Task& task) { return task.state == Task::State::Done; };
    const auto last = std::find_if_not(tasks.begin(), tasks.end() - 1, isDone);
    if (last->state == Task::State::Waiting)
        last->fail(describeEnd(status));
    else if (status != 0 && isDone(*last))
        last->fail(describeEnd(status) + " after its last level");
    return last - tasks.begin() + 1;
}

}  // namespace

void runBatches(const std::vector<Batch>& batches, int processes, const Work& work,
                const Listener& listener) {
    std::deque<Batch> waiting(batches.begin(), batches.end());
    std::map<pid_t, std::span<Task>> running;
    while (!waiting.empty() || !running.empty()) {
        for (; !waiting.empty() && std::ssize(running) < processes; waiting.pop_front()) {
            const std::span<Task> tasks = share(waiting.front());
            running[start(work, tasks)] = tasks;
        }
        int status = 0;
        const pid_t ended = wait(&status);
        check(ended > 0, "wait");
        const auto entry = running.extract(ended);
        if (!entry)
            continue;
        const std::span<Task> tasks = entry.mapped();
        const size_t dealtWith = settle(tasks, status);
        if (dealtWith < tasks.size())
            waiting.emplace_front(tasks.begin() + static_cast<ptrdiff_t>(dealtWith), tasks.end());
        if (!listener(tasks.first(dealtWith)))
            waiting.clear();
        munmap(tasks.data(), tasks.size_bytes());
    }
}

}  // namespace bot
