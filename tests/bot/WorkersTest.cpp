/*
 * Runs three levels in worker processes and checks what is reported when a level fails, when the
 * process dies under it and when it ends badly after the last one. Each report becomes a line with
 * the levels it covers and the outcome.
 */
#include "bot/Workers.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <csignal>

namespace {

using bot::Task;

/// Runs the levels 1 to 3 as one batch, and returns a line for each process that this takes.
std::vector<std::string> runWith(const std::function<void(Task&)>& play) {
    // Stops at the first failed task and leaves those behind it untouched, so that they can go to
    // another process.
    const auto work = [&play](std::span<Task> tasks) {
        for (Task& task : tasks) {
            play(task);
            if (task.hasFailed())
                return;
            task.state = Task::State::Done;
        }
    };
    std::vector<std::string> processes;
    bot::runBatches({{{.level = 1}, {.level = 2}, {.level = 3}}}, 2, work, [&](std::span<const Task> tasks) {
        std::string& line = processes.emplace_back();
        for (const Task& task : tasks)
            line += std::to_string(task.level) + " ";
        // The report ends with the task at which the process stopped, so the last one carries the
        // fault.
        line += tasks.back().hasFailed() ? tasks.back().fault : "done";
        return true;
    });
    return processes;
}

TEST(WorkersTest, TheLevelsBehindAFailureGoToANewProcess) {
    const auto fail = [](Task& task) {
        if (task.level == 2)
            task.fail("broken");
    };
    EXPECT_THAT(runWith(fail), testing::ElementsAre("1 2 broken", "3 done"));
}

TEST(WorkersTest, AnyUnexpectedEndIsAFailure) {
    // None of these returns, so level 2 is never marked as done. Even the status 0 is a failure
    // then.
    const std::pair<void (*)(), const char*> ends[] = {
        {[] { std::raise(SIGKILL); }, "1 2 the process crashes: Killed"},
        {[] { std::raise(SIGALRM); }, "1 2 the process hangs"},
        {[] { _exit(0); }, "1 2 the process ends with the status 0"},
    };
    for (const auto& end : ends) {
        const auto play = [&end](Task& task) {
            if (task.level == 2)
                end.first();
        };
        EXPECT_THAT(runWith(play), testing::ElementsAre(end.second, "3 done"));
    }
}

// This is how the leak sanitizer reports.
TEST(WorkersTest, SoIsABadStatusAfterTheLastLevel) {
    // The handlers run at exit, when level 3 is already done, and the first to run ends the
    // process with 23.
    EXPECT_THAT(runWith([](Task&) { std::atexit([] { _exit(23); }); }),
                testing::ElementsAre("1 2 3 the process ends with the status 23 after its last level"));
}

}  // namespace
