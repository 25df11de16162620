#pragma once

#include <pthread.h>

#include <atomic>
#include <cstdint>
#include <ctime>

namespace engine {

/// Tells how long a thread that draws letters has been busy, also to other threads. It counts the thread's
/// processor time, so that neither a busy phone nor one that sleeps makes a letter look slow.
class LetterClock {
public:
    /// Marks the start of a letter. Only the thread that draws may call it.
    void beginLetter() {
        clockid_t clock;
        if (pthread_getcpuclockid(pthread_self(), &clock) != 0)
            return;
        clock_ = clock;
        letterBegan_ = read(clock);
        isRunning_ = true;
    }

    /// Returns the microseconds that the thread has taken for all it did. Like ofLetter(), it may only be
    /// called while the thread has not ended.
    int64_t total() const { return isRunning_ ? read(clock_) : 0; }
    /// Returns the microseconds that it has taken for the letter so far.
    int64_t ofLetter() const {
        // In this order: another thread may pause in between while many letters are drawn.
        const int64_t now = total();
        return now - letterBegan_;
    }

private:
    static int64_t read(clockid_t clock) {
        timespec time = {};
        clock_gettime(clock, &time);
        return int64_t{time.tv_sec} * 1'000'000 + time.tv_nsec / 1000;
    }

    std::atomic<clockid_t> clock_ = 0;
    std::atomic<int64_t> letterBegan_ = 0;
    std::atomic<bool> isRunning_ = false;
};

}  // namespace engine
