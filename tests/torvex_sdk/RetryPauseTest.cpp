#include "torvex_sdk/TorvexClass/net/RetryPause.h"

#include <gtest/gtest.h>

#include "tests/tools/FakeClock.h"

using namespace std::chrono_literals;

namespace {

class RetryPauseTest : public testing::Test {
protected:
    /// Asks every second, as impatient code does, and fails each time. Returns how often the service was
    /// asked.
    int attemptsWithin(std::chrono::seconds time) {
        int attempts = 0;
        for (std::chrono::seconds second = 0s; second < time; second++) {
            if (pause_.isOver()) {
                attempts++;
                pause_.onFailure();
            }
            clock_.advance(1s);
        }
        return attempts;
    }

    FakeClock clock_;
    RetryPause pause_;
};

TEST_F(RetryPauseTest, DoublesUpToAnHour) {
    EXPECT_EQ(attemptsWithin(1h), 10);
    EXPECT_EQ(attemptsWithin(24h), 24);
    pause_.onSuccess();
    EXPECT_TRUE(pause_.isOver());
    EXPECT_EQ(attemptsWithin(15s), 2) << "the next trouble starts with a short pause";
}

TEST_F(RetryPauseTest, RequestsThatFailTogetherAreOneFailure) {
    for (int i = 0; i < 10; i++)
        pause_.onFailure();
    clock_.advance(5s);
    EXPECT_TRUE(pause_.isOver());
}

TEST_F(RetryPauseTest, AReturnToTheGameStartsAllOver) {
    attemptsWithin(24h);
    RetryPause::endAll();
    EXPECT_TRUE(pause_.isOver());
    pause_.onFailure();  // of a request that was sent before the player left
    EXPECT_EQ(attemptsWithin(16s), 2);
}

}  // namespace
