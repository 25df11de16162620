#pragma once

#include <pthread.h>
#include <sys/resource.h>
#include <unistd.h>

#include <atomic>
#include <cstdint>
#include <ctime>

namespace engine {

/// Tells other threads how long one that draws letters has been busy. It counts the thread's processor time,
/// so that neither a busy phone nor one that sleeps makes a letter look slow.
class LetterClock {
public:
    /// Marks the start of a letter, or of whatever else the font library does without a break. Only the
    /// thread that draws may call it.
    void beginLetter() {
        clockid_t clock;
        if (pthread_getcpuclockid(pthread_self(), &clock) != 0)
            return;
        clock_ = clock;
        thread_ = gettid();
        letterBegan_ = read(clock);
        isRunning_ = true;
    }

    /// Returns whether the thread has begun. The others may only be called while it has not ended.
    bool isRunning() const { return isRunning_; }
    /// Returns the microseconds that the thread has taken for all it did.
    int64_t total() const { return isRunning_ ? read(clock_) : 0; }
    /// Returns the microseconds that it has taken for the letter so far.
    int64_t ofLetter() const { return isRunning_ ? read(clock_) - letterBegan_ : 0; }
    /// Gives the thread the priority that phones give to work in the background.
    void lowerPriority() const {
        constexpr int background = 10;
        if (isRunning_)
            setpriority(PRIO_PROCESS, static_cast<id_t>(thread_), background);
    }

private:
    static int64_t read(clockid_t clock) {
        timespec time = {};
        clock_gettime(clock, &time);
        return int64_t{time.tv_sec} * 1'000'000 + time.tv_nsec / 1000;
    }

    std::atomic<clockid_t> clock_ = 0;
    std::atomic<pid_t> thread_ = 0;
    std::atomic<int64_t> letterBegan_ = 0;
    std::atomic<bool> isRunning_ = false;
};

}  // namespace engine
