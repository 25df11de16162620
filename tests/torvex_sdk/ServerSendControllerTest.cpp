/*
 * Checks how often a report may be sent to a server. The static isSendCheckOk computes the answer
 * from the last success, the day of the first launch and the present time, and is tried with a
 * table of cases. The singleton keeps the last success of each report type and forgets them all
 * when the player leaves the game.
 */
#include "torvex_sdk/TorvexClass/statistics/ServerSendController.h"

#include <gtest/gtest.h>

#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeJavaSide.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

using namespace std::chrono_literals;

namespace {

struct Interval {
    int day;      ///< since the first launch
    int seconds;  ///< since the last success
    bool isOk;
};

class ServerSendInterval : public testing::TestWithParam<Interval> {};
// Days 0 and 2 need no pause, days 3 and 5 need 300 seconds and day 6 needs 600. On a day before
// the first launch, as after the clock was set back, even 10'000 seconds are not enough.
INSTANTIATE_TEST_SUITE_P(Days, ServerSendInterval,
                         testing::Values(Interval{0, 0, true}, Interval{2, 1, true}, Interval{3, 299, false},
                                         Interval{3, 300, true}, Interval{5, 299, false},
                                         Interval{5, 300, true}, Interval{6, 599, false},
                                         Interval{6, 600, true}, Interval{-1, 10'000, false}));

TEST_P(ServerSendInterval, GrowsWithTheDaysSinceTheFirstLaunch) {
    constexpr int firstLaunchDay = 19'000;
    // Days count from the epoch. For day 3 this gives 19'003 * 86'400 + 50'000 = 1'641'909'200,
    // which fits into an int.
    const int now = (firstLaunchDay + GetParam().day) * 86'400 + 50'000;
    EXPECT_EQ(ServerSendController::isSendCheckOk(now - GetParam().seconds, firstLaunchDay, now),
              GetParam().isOk);
    // A last success of 0 stands for none so far, which allows sending even on day -1.
    EXPECT_TRUE(ServerSendController::isSendCheckOk(0, firstLaunchDay, now));
}

TEST(ServerSendControllerTest, LeavingTheGameAllowsEachReportAgain) {
    constexpr auto retained = ServerSendController::SERVER_TYPE_RETAINED;
    constexpr auto userRecord = ServerSendController::SERVER_TYPE_USER_RECORD;
    FakeJavaSide java;
    FakeClock clock;
    ServerSendController* const controller = ServerSendController::getInstance();
    // Four days after the start the pause is 300 seconds, so 299 are one too few. The other report
    // type is not held up by this success.
    clock.advance(96h);
    controller->onSendSuccess(retained);
    clock.advance(299s);
    EXPECT_FALSE(controller->isSendCheckOk(retained));
    EXPECT_TRUE(controller->isSendCheckOk(userRecord));

    // An ad that covers the game does not count as leaving it.
    ad::AdUtils::shared()->setAdShowing(true);
    controller->resetAllOnPause();
    EXPECT_FALSE(controller->isSendCheckOk(retained));
    ad::AdUtils::shared()->setAdShowing(false);
    // Videos have a flag of their own, which must prevent the reset as well.
    ad::AdUtils::shared()->setAdShowingVideo(true);
    controller->resetAllOnPause();
    EXPECT_FALSE(controller->isSendCheckOk(retained));
    ad::AdUtils::shared()->setAdShowingVideo(false);
    controller->resetAllOnPause();
    EXPECT_TRUE(controller->isSendCheckOk(retained));
}

}  // namespace
