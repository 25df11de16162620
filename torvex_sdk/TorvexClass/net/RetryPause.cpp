#include "torvex_sdk/TorvexClass/net/RetryPause.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace {

constexpr int shortestPause = 5;
constexpr int longestPause = 3600;

/// How often endAll() has been called.
int returnCount = 0;

}  // namespace

bool RetryPause::isOver() const {
    return length_ == 0 || returns_ != returnCount || steadySeconds() >= end_;
}

void RetryPause::onFailure() {
    if (!isOver())
        return;
    const int last = returns_ == returnCount ? length_ : 0;
    length_ = std::clamp(last * 2, shortestPause, longestPause);
    end_ = steadySeconds() + length_;
    returns_ = returnCount;
}

void RetryPause::onSuccess() {
    length_ = 0;
}

void RetryPause::endAll() {
    returnCount++;
}
