#pragma once

#include <atomic>
#include <cstdint>
#include <ctime>
#include <mutex>
#include <string>

#include "engine/base/Trackable.h"
#include "engine/schedule/WorkerThread.h"

/// A point in time as TorvexTime tells it. Times are in seconds since 1970.
struct TorvexTimeInfo {
    /// The best known time, also in its UTC and local calendar forms.
    int64_t timestamp = 0;
    std::tm utc{};
    std::tm local{};
    /// What the device's clock said.
    int64_t clientTimestamp = 0;
    /// True once a time server has answered in this run.
    bool isSynced = false;
    /// True if the device's clock is more than 3 seconds off, so that `timestamp` differs from it.
    bool isCalibrated = false;
    /// The same as `timestamp`.
    int64_t chosenTimestamp = 0;
};

/// A clock that does not follow changes of the device's clock. It starts from the device's time or, once a
/// time server has answered, from the server's, and then counts on steadily.
class TorvexTime : public engine::Trackable {
public:
    /// Returns the clock, which is created on first use and never destroyed. The first use must be on the
    /// main thread.
    static TorvexTime* getInstance();

    /// Returns the current time. Any thread may call this; it never waits for the network.
    TorvexTimeInfo getTimeInfo() const;
    /// Returns the time of the device's clock, in seconds since 1970. Any thread may call this.
    static int64_t getClientTimestamp();

    /// Asks the time server in the background, unless it is being asked already or "app.txt" names none. A
    /// failure changes nothing. Main thread only.
    void calibrateTime();

private:
    /// What the clock counts on from: a time, and what the steady clock said then.
    struct Base {
        int64_t timestamp;
        int64_t steadyMicroseconds;
        bool isSynced;
    };

    TorvexTime();
    void tick();
    void countFrom(const Base& base);
    Base getBase() const;

    mutable std::mutex mutex_;
    /// Guarded by the mutex, since the worker replaces it.
    Base base_;

    std::atomic<bool> isQuerying_ = false;
    /// The number of timer ticks since the timer last asked the server.
    int tickCount_ = 0;
    engine::WorkerThread worker_;
};

/// Asks an NTP server for the time and waits up to 5 seconds for the answer. Returns false, and leaves
/// `*seconds` as it is, if there is no valid one. `*seconds` counts from 1970.
bool queryNtpTime(const std::string& host, int port, int64_t* seconds);

/// Fills all of `*info` but `isSynced` for a time that was derived from a server's. The device's clock is
/// preferred while the two differ by at most 3 seconds.
void updateTimeInfo(TorvexTimeInfo* info, int64_t serverSeconds);
