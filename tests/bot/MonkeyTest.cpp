/*
 * Lets the monkey play level 7 with a fixed seed, then checks that a play was counted, a preload
 * was requested and the session's piles pass.
 */
#include "bot/Monkey.h"

#include <gmock/gmock.h>

namespace {

// A fault would throw.
TEST(MonkeyTest, PlaysALevelWhileAdsLoadAndServersFail) {
    constexpr unsigned seed = 1;
    bot::Task task{.level = 7, .seed = seed};
    bot::Session session(seed);
    bot::playAsMonkey(session, task);
    EXPECT_GT(task.played, 0);
    EXPECT_THAT(session.java().callsOf("preload"), testing::Not(testing::IsEmpty()));
    session.checkPiles();
}

}  // namespace
