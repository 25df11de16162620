#include "torvex_sdk/TorvexClass/statistics/UserBehaviorData.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <regex>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/Payloads.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

using namespace std::chrono_literals;

namespace {

constexpr int noon = FakeClock::start.count();

/// A player who installed version 9 an hour ago, and whose reports are on.
class UserBehaviorDataTest : public testing::Test {
protected:
    UserBehaviorDataTest() {
        device_.write("package/app.txt", "version = 3\n[server]\nstatistics = " + server_.url() + "\n");
        java_.answer("getCurrentLanguage", std::string("fr"));
        TorvexPlatform::setStringForKey("RandomUUID", "user");
        TorvexPlatform::setIntForKey("TorvexFirstLaunchSec", noon - 3600);
        TorvexPlatform::setIntForKey("StatisticsFirstVersionCode", 9);
        TorvexSdk::getInstance()->setIsUserBehaviorData(true);
        TorvexUserData::getInstance()->setCurLoginGameTimeSec(noon);
        server_.answer({.body = R"({"status":"1"})"});
    }

    /// Waits for the next report and returns its number and content. No other one may have arrived.
    std::string report() {
        ++count_;
        EXPECT_TRUE(engine_.stepUntil([&] { return server_.requests().size() >= count_; }));
        engine_.step(30);  // for the reply
        EXPECT_EQ(server_.requests().size(), count_);
        const HttpServer::Request request = server_.requests().back();
        EXPECT_EQ(request.path, "/other/www/wwwroot/gateway.php");
        std::smatch parts;
        if (!std::regex_match(request.query, parts, std::regex("act=(.*)&data=(.*)&test=1")))
            return request.query;
        return parts.str(1) + " " + unscramble(parts.str(2));
    }

    HttpServer server_;
    FakeDevice device_;
    MemorySettings settings_;
    FakeJavaSide java_;
    SteppedEngine engine_;
    TorvexFile* const file_ = TorvexFile::getInstance();
    UserBehaviorData* const behavior_ = UserBehaviorData::getInstance();
    size_t count_ = 0;
};

TEST_F(UserBehaviorDataTest, DescribesTheDeviceUntilTheServerHasAccepted) {
    file_->setMaxLevel(5);
    file_->addGameTotalTimeSec(70);
    file_->addLevelTotalTimeSec(60);
    const std::string start = fmt::format(R"(501 {{"createTime":{},)", noon - 3600);
    const std::string device = R"("deviceInfo":"Test Phone,1080x2400,13,fr,DE",)";
    const std::string rest = fmt::format(
        R"("firstVersion":9,"packname":"com.brisvale.test","usInfo":"{},0,3600,70,60,5,0","uuid":"user"}})",
        noon);

    // The text "1" is not an acceptance, but the number is.
    for (const char* status : {R"({"status":"1"})", R"({"status":1})"}) {
        server_.answer({.body = status});
        behavior_->sendUserInfo();
        EXPECT_EQ(report(), start + device + rest);
    }
    ASSERT_TRUE(engine_.stepUntil([&] { return file_->isDeviceInfoSendFinished(); }));
    behavior_->sendUserInfo();
    EXPECT_EQ(report(), start + rest);
}

TEST_F(UserBehaviorDataTest, DecidesOnceWhetherThePlayerCameBackOnTheSecondDay) {
    struct Visit {
        std::chrono::hours later;
        const char* state;
    };
    const auto visit = [&](const Visit& expected) {
        engine_.clock().advance(expected.later);
        behavior_->sendUserInfo();
        EXPECT_THAT(report(), testing::HasSubstr(std::string(",0,0,0,") + expected.state + "\""));
    };
    visit({0h, "0"});
    EXPECT_EQ(file_->getIs2DayLoginUser(), -2);
    visit({24h, "1"});
    visit({24h, "1"});
    file_->setIs2DayLoginUser(-2);
    visit({0h, "0"});
    EXPECT_EQ(file_->getIs2DayLoginUser(), 0);
}

TEST_F(UserBehaviorDataTest, ReportsTheRunsOfBeginners) {
    file_->setMaxLevel(10);
    behavior_->sendGameOutInfo(false);
    behavior_->addClickNumBeforeStartButton();
    behavior_->setStartButtonTimeMsec(500);
    behavior_->setStartButtonTimeMsec(900);
    behavior_->addClickNumBeforeStartButton();
    behavior_->setSkipStartAnimPosition(3);
    behavior_->setSkipStartAnimTimeMsec(250);
    TorvexUserData::getInstance()->addCurPlayGameTimeSec(12);
    behavior_->sendGameOutInfo(true);
    const std::string expected = fmt::format(
        R"(502 {{"createTime":{},"loginId":0,"loginInfo":"500,1,3,250,12","packname":"com.brisvale.test","uuid":"user"}})",
        noon);
    EXPECT_EQ(report(), expected);

    // The run goes on being reported when the player advances.
    file_->setMaxLevel(11);
    behavior_->sendGameOutInfo(false);
    EXPECT_EQ(report(), expected);
}

TEST_F(UserBehaviorDataTest, ReportsAnAttemptWithItsShots) {
    behavior_->sendPlayLevelInfo();
    TorvexLevelStatistics::getInstance()->levelStart_statistics(1, 3);
    EXPECT_EQ(report(), fmt::format(R"(503 {{"createTime":{},"loginId":0,"lvId":3,"lvInfo":"@0,0,0,0,0",)"
                                    R"("packname":"com.brisvale.test","playId":1,"uuid":"user"}})",
                                    noon));

    TorvexSdk::getInstance()->levelShootStart();
    behavior_->addCurMoveTimeMsecString(120);
    behavior_->addCurMoveTimeMsecString(80);
    behavior_->setCurAreaVec2({5, 7});
    behavior_->setCurAreaVec2({9, 2});
    behavior_->addCurClickSwapNum();
    behavior_->setCurShootCollisionNum(2);
    behavior_->setCurShootExplodeNum(3);
    behavior_->setCurShootDropNum(4);
    behavior_->setCurContinueShootNum(5);
    TorvexSdk::getInstance()->levelShootEnd();
    behavior_->setCurGameState(1);
    behavior_->setCurPlayLevelTimeSec(95);
    behavior_->setCurLevelStar(3);
    behavior_->setCurShootBubbleNum(8);
    behavior_->setCurRemainShootBubbleNum(9);
    behavior_->sendPlayLevelInfo();
    EXPECT_THAT(report(),
                testing::ContainsRegex(R"("lvInfo":"1,[0-9]+,120,80@5,2,9,7,1,2,3,4,5@1,95,3,8,9")"));

    TorvexSdk::getInstance()->levelShootStart();
    TorvexSdk::getInstance()->levelShootEnd();
    behavior_->sendPlayLevelInfo();
    EXPECT_THAT(report(), testing::ContainsRegex(R"("lvInfo":"1,[0-9]+,120,80@5,[^@]*,2,[0-9]+,@)"));
    TorvexLevelStatistics::getInstance()->levelStart_statistics(1, 3);
    EXPECT_THAT(report(), testing::HasSubstr(R"("lvInfo":"@)")) << "Another attempt has no shots yet.";
}

TEST_F(UserBehaviorDataTest, IsSilentUnlessItIsSwitchedOn) {
    TorvexSdk::getInstance()->setIsUserBehaviorData(false);
    behavior_->sendUserInfo();
    behavior_->sendGameOutInfo(true);
    TorvexLevelStatistics::getInstance()->levelStart_statistics(1, 3);
    TorvexSdk::getInstance()->setIsUserBehaviorData(true);
    behavior_->sendGameOutInfo(false);
    behavior_->setGameLevelType(5);
    behavior_->sendUserInfo();
    behavior_->setGameLevelType(6);

    // Neither the runs nor the attempts of advanced players are reported.
    file_->setMaxLevel(11);
    behavior_->sendGameOutInfo(true);
    behavior_->sendGameOutInfo(false);
    TorvexLevelStatistics::getInstance()->levelStart_statistics(1, 11);
    // If anything was sent, it arrives before the second of these.
    for (int i = 0; i < 2; i++) {
        behavior_->sendUserInfo();
        EXPECT_THAT(report(), testing::StartsWith("501"));
    }
}

}  // namespace
