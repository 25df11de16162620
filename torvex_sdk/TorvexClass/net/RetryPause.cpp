#include "torvex_sdk/TorvexClass/net/RetryPause.h"

#include <algorithm>

#include "engine/schedule/Clock.h"

namespace {

constexpr int64_t shortestPause = 5;
constexpr int64_t longestPause = 3600;
constexpr int64_t microseconds = 1'000'000;

/// How often endAll() has been called.
int returnCount = 0;

int64_t now() {
    return engine::Clock::current().steadyMicroseconds();
}

}  // namespace

bool RetryPause::isOver() const {
    return length_ == 0 || returns_ != returnCount || now() >= end_;
}

void RetryPause::onFailure() {
    const int64_t last = returns_ == returnCount ? length_ : 0;
    length_ = std::clamp(last * 2, shortestPause, longestPause);
    end_ = now() + length_ * microseconds;
    returns_ = returnCount;
}

void RetryPause::onSuccess() {
    length_ = 0;
}

void RetryPause::endAll() {
    returnCount++;
}
