/*
 * Checks what TorvexFile remembers about an install: its first launch, its user id, counters,
 * progress in the levels, decisions and the reports already sent. Nearly all of it is stored on
 * the Java side, and several tests name the keys literally, because a renamed key would lose the
 * values of existing installs. An earlier run is imitated by storing values before the instance is
 * first used, an update by another answer for the app version. The last test uses the instance
 * from two threads.
 */
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

namespace {

class TorvexFileTest : public testing::Test {
protected:
    /// Returns the values of the running install. What a test needs from an earlier run must be stored
    /// before.
    static TorvexFile& file() { return *TorvexFile::getInstance(); }

    static void storeInEarlierRun(const char* key, int value) { TorvexPlatform::setIntForKey(key, value); }

    FakeClock clock_;
    FakeJavaSide java_;
    MemorySettings settings_;
};

TEST_F(TorvexFileTest, FirstRunRecordsWhenAndByWhatItWasLaunched) {
    const int start = static_cast<int>(FakeClock::start.count());
    EXPECT_TRUE(file().isFirstLaunchGame());
    EXPECT_EQ(file().getFirstLaunchSec(), start);
    // Whole minutes, rounded down by the integer division.
    EXPECT_EQ(file().getFirstLaunchMin(), start / 60);
    EXPECT_EQ(file().getFirstVersionCode(), 12);
    EXPECT_TRUE(TorvexUserData::getInstance()->getIsFirstInstallVersion());

    // An hour and an update later, the records of the first launch are unchanged, and this run
    // still counts as the first. Only getIsFirstInstallVersion turns false, because the app is now
    // at 13 and was installed at 12.
    clock_.advance(std::chrono::hours(1));
    java_.answer("getAppVersion", 13);
    EXPECT_TRUE(file().isFirstLaunchGame());
    EXPECT_EQ(file().getFirstLaunchSec(), start);
    EXPECT_EQ(TorvexPlatform::getIntForKey("TorvexFirstLaunchSec", 0), start);
    EXPECT_EQ(file().getFirstVersionCode(), 12);
    EXPECT_FALSE(TorvexUserData::getInstance()->getIsFirstInstallVersion());
}

TEST_F(TorvexFileTest, LaterRunKeepsWhatTheFirstRecorded) {
    // All four values must be there before file() is first called. A run that took itself for the
    // first would record the clock's time, version 12 and a new id instead.
    storeInEarlierRun("isNewUser_1", 1);
    storeInEarlierRun("TorvexFirstLaunchSec", 1'600'000'000);
    storeInEarlierRun("StatisticsFirstVersionCode", 7);
    TorvexPlatform::setStringForKey("RandomUUID", "the same user");

    EXPECT_FALSE(file().isFirstLaunchGame());
    EXPECT_EQ(file().getFirstLaunchSec(), 1'600'000'000);
    EXPECT_EQ(file().getFirstVersionCode(), 7);
    EXPECT_EQ(file().getRandomUUID(), "the same user");
}

TEST_F(TorvexFileTest, UserIdIsDrawnOnce) {
    const std::string id = file().getRandomUUID();
    EXPECT_EQ(id.size(), 50);
    EXPECT_EQ(file().getRandomUUID(), id);
    // The id has to be stored as soon as it is drawn, or the next run would draw another one.
    EXPECT_EQ(TorvexPlatform::getStringForKey("RandomUUID"), id);
}

TEST_F(TorvexFileTest, EveryCounterContinuesUnderItsOwnKey) {
    using Add = void (TorvexFile::*)();
    using Get = int (TorvexFile::*)();
    // Each pair adds to a counter and reads it. A new counter needs only a line here to be checked
    // for its start value, its storage and its key.
    const std::pair<Add, Get> counters[] = {
        {&TorvexFile::aLSN, &TorvexFile::gLSN},
        {&TorvexFile::aLFN, &TorvexFile::gLFN},
        {&TorvexFile::aASSN, &TorvexFile::gASSN},
        {&TorvexFile::addLoginGameNum, &TorvexFile::getLoginGameNum},
        {&TorvexFile::addTotalAdShowNum, &TorvexFile::getTotalAdShowNum},
        {&TorvexFile::addTotalBannerAdClickNum, &TorvexFile::getTotalBannerAdClickNum},
        {&TorvexFile::addTotalInterstitialAdClickNum, &TorvexFile::getTotalInterstitialAdClickNum},
        {&TorvexFile::addTotalInterstitialAdClickNum_admob,
         &TorvexFile::getTotalInterstitialAdClickNum_admob},
        {&TorvexFile::addTotalInterstitialAdClickNum_facebook,
         &TorvexFile::getTotalInterstitialAdClickNum_facebook},
        {&TorvexFile::addTotalInterstitialAdValidClickNum, &TorvexFile::getTotalInterstitialAdValidClickNum},
        {&TorvexFile::addTotalInterstitialAdValidClickNum_admob,
         &TorvexFile::getTotalInterstitialAdValidClickNum_admob},
        {&TorvexFile::addTotalInterstitialAdValidClickNum_facebook,
         &TorvexFile::getTotalInterstitialAdValidClickNum_facebook},
    };
    // Whatever key is read, the store says 40, even after something else was written. Two
    // additions therefore reach 42 only if the counter stays in memory after its first read;
    // reading the store each time would give 41.
    java_.answerBy("getIntForKey", [](const FakeJavaSide::Arguments&) { return 40; });
    std::set<std::string> keys;
    for (const auto& [add, get] : counters) {
        (file().*add)();
        (file().*add)();
        EXPECT_EQ((file().*get)(), 42);
        // The latest write must hold the new total. Argument 0 is the key and argument 1 the
        // value.
        const FakeJavaSide::Arguments stored = java_.callsOf("setIntForKey").back().arguments;
        EXPECT_EQ(std::get<int>(stored[1]), 42);
        // The set refuses a key it already has, so two counters that share one fail here.
        EXPECT_TRUE(keys.insert(std::get<std::string>(stored[0])).second);
    }
}

TEST_F(TorvexFileTest, CountsEachLevelOnItsOwn) {
    // Level 8 goes on from 3 to 4, while level 9, of which nothing is stored, starts at 0.
    storeInEarlierRun("PlayNumForLevel:8", 3);
    file().addPlayNumForLevel(8);
    file().addPlayNumForLevel(9);
    file().addLevelFailNum(8);
    file().addLevelFailNum(8);
    file().addLevelQuitNum(9);

    EXPECT_EQ(file().getPlayNumForLevel(8), 4);
    EXPECT_EQ(file().getPlayNumForLevel(9), 1);
    EXPECT_EQ(TorvexPlatform::getIntForKey("PlayNumForLevel:8", 0), 4);
    // Here the level stands in front of the name, unlike in the key above. Both forms have to stay
    // as they are for stored counts to be found.
    EXPECT_EQ(TorvexPlatform::getIntForKey("8levelFailNum", 0), 2);
    EXPECT_EQ(file().getLevelFailNum(9), 0);
    EXPECT_EQ(file().getLevelQuitNum(9), 1);
}

TEST_F(TorvexFileTest, HighestLevelOnlyRises) {
    storeInEarlierRun("CurMaxLevel", 7);
    // 5 is below the stored 7 and is ignored; the 9 further down replaces it and is stored at
    // once.
    file().setMaxLevel(5);
    EXPECT_EQ(file().getMaxLevel(), 7);
    file().setMaxLevel(9);
    EXPECT_EQ(file().getMaxLevel(), 9);
    EXPECT_EQ(TorvexPlatform::getIntForKey("CurMaxLevel", 0), 9);
}

TEST_F(TorvexFileTest, DecisionsAreOpenUntilTheyAreMade) {
    // -1 means that nothing is decided yet, which callers must tell apart from 0 for no and 1 for
    // yes. The login of the second day uses -2 for this.
    EXPECT_EQ(file().getLevelStatisticsUserState(), -1);
    EXPECT_EQ(file().getGTStatisticsUserState(), -1);
    EXPECT_EQ(file().getIsEUCountryState(), -1);
    EXPECT_EQ(file().getIs2DayLoginUser(), -2);

    file().setLevelStatisticsUser(false);
    file().setGTStatisticsUser(true);
    EXPECT_EQ(file().getLevelStatisticsUserState(), 0);
    EXPECT_EQ(file().getGTStatisticsUserState(), 1);
    // GT and GT2 are separate decisions, so the one made above leaves this one open.
    EXPECT_EQ(file().getGT2StatisticsUserState(), -1);
}

TEST_F(TorvexFileTest, ReportsAreMarkedAsSent) {
    EXPECT_FALSE(file().getAdVipUserSend());
    EXPECT_FALSE(file().isDeviceInfoSendFinished());
    EXPECT_FALSE(file().isDeviceInfoSendFinished_levelStatistics());
    EXPECT_FALSE(file().isSendScreenRecordFinished(3));
    // This state works the other way round: it is true until it is set for the same three numbers,
    // and false from then on.
    EXPECT_TRUE(file().getFirstLevelState(1, 12, 3));

    file().setAdVipUserSend();
    file().setDeviceInfoSendFinish(true);
    file().setDeviceInfoSendFinish_levelStatistics(true);
    file().setSendScreenRecordFinished(3);
    file().setFirstLevelState(1, 12, 3);
    EXPECT_TRUE(file().getAdVipUserSend());
    EXPECT_TRUE(file().isDeviceInfoSendFinished());
    EXPECT_TRUE(file().isDeviceInfoSendFinished_levelStatistics());
    EXPECT_TRUE(file().isSendScreenRecordFinished(3));
    // The mark belongs to the one number it was set for.
    EXPECT_FALSE(file().isSendScreenRecordFinished(4));
    EXPECT_FALSE(file().getFirstLevelState(1, 12, 3));
}

TEST_F(TorvexFileTest, EachVersionOfTheAppHasItsServerConfiguration) {
    file().setServerConfig("twelve");
    // The text is stored for the version that wrote it. Version 13 finds none, and back at 12 the
    // old one is there again.
    java_.answer("getAppVersion", 13);
    EXPECT_EQ(file().getServerConfig(), "");
    java_.answer("getAppVersion", 12);
    EXPECT_EQ(file().getServerConfig(), "twelve");
}

TEST_F(TorvexFileTest, OfferedPackagesAreListedOnce) {
    file().addAdPackages({"com.one"});
    // Names that are already known or repeated within the call are dropped; the others keep the
    // order in which they first came.
    file().addAdPackages({"com.two", "com.one", "com.two"});
    EXPECT_EQ(file().getAdPackageSet(), R"(["com.one","com.two"])");
    // The package names must not be readable in the store.
    EXPECT_EQ(TorvexPlatform::getStringForKey("TorvexAdPackageSet").find("com"), std::string::npos);

    // A stored list that cannot be read counts as empty, so the next addition starts a new one.
    TorvexPlatform::setStringForKey("TorvexAdPackageSet", "damaged");
    file().addAdPackages({"com.three"});
    EXPECT_EQ(file().getAdPackageSet(), R"(["com.three"])");

    file().addAdPackages({"com.four"});
    std::vector<std::string> many;
    // With "com.three" and "com.four" these make 2 + 299 = 301 names. Just one has to go,
    // "com.three", which leaves 300.
    for (int i = 0; i < 299; i++)
        many.push_back(std::to_string(i));
    file().addAdPackages(many);
    EXPECT_TRUE(file().getAdPackageSet().starts_with(R"(["com.four","0",)")) << "the oldest give way";
}

TEST_F(TorvexFileTest, CrashesAreCountedInTheSettings) {
    file().addCrashRecord();
    file().addCrashRecord();
    EXPECT_EQ(file().getCrashTimes(), 2);
    // This count is kept in the settings, where it is stored as an int.
    EXPECT_EQ(std::get<int>(settings_.values.at("TXCrashTimes")), 2);
}

TEST_F(TorvexFileTest, JavaThreadMayAskForTheDeviceIdWhileItArrives) {
    // Waits until the id is there and must then see all of it. Either thread may be the first to
    // call file(), so the creation of the instance has to stand this as well. The text is too long
    // to be kept inside the string object, so a read without a lock could meet memory that is
    // being replaced.
    std::thread javaThread([] {
        while (file().getDeviceId().empty())
            std::this_thread::yield();
        EXPECT_EQ(file().getDeviceId(), "a device id that fits no small string");
    });
    file().setDeviceId("a device id that fits no small string");
    // The thread uses the instance and must end before the fixture's fakes are destroyed.
    javaThread.join();
}

}  // namespace
