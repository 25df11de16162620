#pragma once

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <type_traits>
#include <vector>

#include "tests/tools/ThreadTime.h"

/// Benchmarks that compare our code with an alternative (the peer), measured in the same run. Each file
/// benchmarks/NAME.cpp defines one function and registers it:
///
///     static void benchSprites(bench::Report& report) { ... }
///     static const bench::Registration registration("sprites", benchSprites);
namespace bench {

class Report {
public:
    /// Prints "name, ours, peer's, ratio, bar". Lower is better: the comparison fails if `ours / peers`
    /// exceeds `bar`. To compare against a fixed limit, pass the limit as `peers`.
    void compare(std::string_view name, double ours, double peers, std::string_view unit, double bar = 1);

    bool fellShort() const { return fellShort_; }

private:
    bool fellShort_ = false;
};

using Function = void (*)(Report& report);

struct Registration {
    /// `name` must live as long as the program.
    Registration(const char* name, Function function);
};

/// Runs `work()` and returns the elapsed time in milliseconds.
template <typename Work>
double milliseconds(Work&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// Runs `work()` and returns the CPU time that this thread spent on it, in milliseconds.
template <typename Work>
double threadMilliseconds(Work&& work) {
    const double start = getThreadMilliseconds();
    work();
    return getThreadMilliseconds() - start;
}

/// Ends the program with the name of what has failed, unless `condition` is true.
inline void require(bool condition, const char* what) {
    if (!condition) {
        std::fprintf(stderr, "bench: %s failed\n", what);
        std::exit(2);
    }
}

/// Lets `work` fill in a result in a new process, which has cached nothing, and returns the result.
template <typename Result>
Result inNewProcess(void (*work)(Result&)) {
    static_assert(std::is_trivially_copyable_v<Result>);
    void* const shared =
        mmap(nullptr, sizeof(Result), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    require(shared != MAP_FAILED, "mmap");
    std::fflush(stdout);
    const pid_t child = fork();
    if (child == 0) {
        work(*static_cast<Result*>(shared));
        _exit(0);
    }
    int status = 0;
    require(child > 0 && waitpid(child, &status, 0) == child && status == 0, "a run");
    const Result result = *static_cast<Result*>(shared);
    munmap(shared, sizeof(Result));
    return result;
}

inline double median(std::vector<double> times) {
    std::nth_element(times.begin(), times.begin() + times.size() / 2, times.end());
    return times[times.size() / 2];
}

}  // namespace bench
