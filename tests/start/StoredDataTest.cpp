/*
 * Checks that data stored by an earlier build still serves the current one: progress, play
 * statistics, ad values, hot updates, merged textures and unsent events. The fixture copies a
 * stored device folder into a temporary one, prepares the fake Java side, the package and the
 * clock, and leaves it to the test bodies to ask for the singletons under test. That order
 * matters, since these must find the data already in place. Each fixture test runs once per
 * storage configuration, with the same expectations. The last test instead starts the whole
 * program on a copy of the data and reads its log.
 */
#include <gmock/gmock.h>

#include <charconv>
#include <chrono>
#include <filesystem>
#include <optional>
#include <sstream>
#include <string>

#include "Classes/game/PlayerData.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/Hooks.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "kvstore/Record.h"
#include "tests/start/RunProgram.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/PatchServer.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LocalEventLogDB.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataUser.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr const char* storedFolder = BRISVALE_STORED_DATA "/2026-12-27";
constexpr const char* unfinishedUpdate = BRISVALE_STORED_DATA "/2026-12-27-update-cut-short";
// Relative to the temporary folder of FakeDevice, so the leading "device/" is the writable folder.
constexpr const char* settingsFile =
    "device/_game_data/sync/mmkv/rodad_data_default/_sync_rodad_data_default.kv";
constexpr const char* moveFiles =
    R"({"enableOldDataConvert": true, "insyncContainsFiles": ["mergeTexture/"]})";
constexpr std::chrono::seconds nextEvening{1798480800};  // 28 December 2026, 18:00

/// Gives the SDK what it has stored on the Java side, from the file of the desktop's stand-in for that.
void restoreJavaValues(const std::string& properties, FakeJavaSide* java) {
    std::istringstream lines(properties);
    for (std::string line; std::getline(lines, line);) {
        // Drops the backslashes with which a properties file escapes characters such as colons,
        // before the line is split: "a\:b=1" gives the key "a:b" and the text "1".
        std::erase(line, '\\');
        const size_t end = line.find('=');
        if (line.starts_with('#') || end == line.npos)
            continue;
        const std::string text = line.substr(end + 1);
        int32_t number = 0;
        // Only a text that can be read to its end as an int32_t becomes a number: "12" does, while
        // "1.5", an empty text and "1798389705780", which overflows, stay strings. The type
        // matters, because getLongForKey of the fake widens nothing but an int32_t.
        const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
        const bool isNumber = read.ec == std::errc() && read.ptr == text.data() + text.size();
        engine::java::Value ignored;
        // One setter serves both types, because the fake keeps whatever value it is given,
        // whichever setter is called.
        java->callStatic("", "setStringForKey", "",
                         {line.substr(0, end), isNumber ? engine::java::Value(number) : text}, &ignored);
    }
}

/// An earlier build has left its data in the writable folder, and this one starts on the next evening.
/// stored/README.md tells what the player has done. The parameter is the package's configuration of the
/// storage spaces, which may move all files.
class StoredDataTest : public testing::TestWithParam<const char*> {
protected:
    StoredDataTest() {
        fs::copy(storedFolder, device.writablePath(), fs::copy_options::recursive);
        restoreJavaValues(device.read("device/platform.properties"), &java);
        device.write("package/app.txt", "version = 3\n[hot_update]\nhost = " + updates.url() + "\n");
        // Has no price in it, so the "0.99" that expectHotUpdate() looks for in iap.json cannot
        // come from the package.
        device.write("package/iap.json", "packaged");
        device.write("package/data_sync_config.json", GetParam());
        engine.clock().setWallTime(nextEvening);
        installEngineHooks();
    }

    /// Starts the hot update, and expects everything that the patch "look" has brought.
    void expectHotUpdate() {
        TXHotUpdate::HotUpdateController* const controller = TXHotUpdate::HotUpdateController::getInstance();
        // Keeps questions()[0] from being read while the list is empty. A failed ASSERT here ends
        // only this helper, not the test that called it.
        ASSERT_TRUE(engine.stepUntil([&] { return !updates.questions().empty(); }));
        EXPECT_THAT(updates.questions()[0].body, HasSubstr(R"([{"id":"look","ver":2}])"));
        controller->getCurrentLocalState();  // waits until the server's answer has been dealt with
        engine.step(2);
        EXPECT_EQ(controller->getCurrentHotUpdatePatchInfo(), "look:2");
        const engine::FileUtils& files = *engine::FileUtils::getInstance();
        EXPECT_THAT(files.getStringFromFile("iap.json"), HasSubstr("0.99"));
        EXPECT_EQ(files.getStringFromFile("zip/winter/greeting.txt"), "Snow falls on the map.\n");
        EXPECT_EQ(engine::SettingsStore::getInstance()->getIntegerForKey("winter_event"), 7);
    }

    // Members are destroyed in reverse order, so the engine goes first, while the server, the Java
    // side and the folders still exist.
    const FakeDevice device;
    FakeJavaSide java;
    PatchServer updates;
    SteppedEngine engine;
};
INSTANTIATE_TEST_SUITE_P(LeftAndMoved, StoredDataTest, testing::Values("{}", moveFiles));

TEST_P(StoredDataTest, ThePlayerHasTheProgress) {
    PlayerData* const player = PlayerData::getInstance();
    EXPECT_EQ(player->getMaxLevel(), 5);
    EXPECT_EQ(player->getLevelTypeAndroid(), 1);
    const int scores[] = {44820, 84260, 91550, 67900};
    for (int level = 1; level <= 4; level++) {
        const PlayLvMes& record = *player->getLevelMes(level);
        EXPECT_TRUE(record.complete) << level;
        EXPECT_EQ(record.star, 3) << level;
        EXPECT_EQ(record.score, scores[level - 1]) << level;
    }
    // Level 5 is reached but not won, so the highest level is 5 while only four successes are
    // counted.
    EXPECT_FALSE(player->getLevelMes(5)->complete);
    EXPECT_EQ(player->getLife(), 3);
    // In milliseconds: this is 16:41:45 UTC on 27 December, about 25 hours before the time of the
    // test's clock. A countdown begun anew at this start would have a later value.
    EXPECT_EQ(player->getLifeCD()->start, 1798389705780);
    EXPECT_FALSE(player->getMusicEnabled());
    EXPECT_TRUE(player->getSoundEnabled());
    EXPECT_EQ(player->getTotalGameTimes(), 7);
    EXPECT_EQ(player->getTotalSuccessTimes(), 4);
    EXPECT_EQ(player->getBalanceLastMoveRateLen(), 4);
    // The divisor is a float because 7 / 17 in integers would be 0. The expected rate is about
    // 0.412, compared with a tolerance of a few rounding steps.
    EXPECT_FLOAT_EQ(player->getLeftMoveRate()[0], 7 / 17.0f);
}

TEST_P(StoredDataTest, TheDaysOfPlayAreKnown) {
    const GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    for (const bool utc : {false, true}) {
        EXPECT_EQ(monitor->getPlayTimeInDaySec(0, utc), 90);
        EXPECT_EQ(monitor->getPlayTimeInDaySec(1, utc), 95);
        EXPECT_EQ(monitor->getTotalLoginDays(utc), 3);
    }
    EXPECT_EQ(monitor->getTotalSessionCount(), 3);

    const auto user = engine::adopt(new gtuser2::GTDataUser());
    user->init();
    // Both entries are checked before they are dereferenced. The first is then compared in full,
    // the second by a fragment.
    ASSERT_TRUE(user->days[0] && user->days[1]);
    EXPECT_EQ(user->days[0]->toJsonString(), "1,148,1,4,2,0,0,0,0.000,0,0,0*0*0|1*1*40|2*1*68|2*0*0,N,-1*0");
    EXPECT_THAT(user->days[1]->toJsonString(), HasSubstr("3*1*52|4*1*42|5*4*"));
    EXPECT_EQ(user->randomUUID, "9c3ilnrlhj2rqd9z4my00i8maykrirpelkyfk5fclwzysbbv94");
    EXPECT_EQ(TorvexUserData::getInstance()->getMaxLevel(), 5);
}

TEST_P(StoredDataTest, TheDatabaseHasAllAttempts) {
    const LevelActionStatistics* const levels = LevelActionStatistics::getInstance();
    // Seconds since 1970, so the range from 0 to now spans everything that was stored.
    const int64_t now = nextEvening.count();
    EXPECT_EQ(levels->getTotalLevelOpenNum(0, now), 7);
    // Counts different levels, not attempts: seven attempts have finished four levels, which
    // agrees with the games and successes that PlayerData reports.
    EXPECT_EQ(levels->getTotalLevelFinishDistinctNum(0, now), 4);
    EXPECT_EQ(levels->getTotalLevelPlayTime(), 225);
    // 1798480800 is below 2147483647, so the cast to int keeps the value.
    EXPECT_EQ(db::LocalEventLogDB::getInstance()->countGTLogin(static_cast<int>(now)), 3);
}

TEST_P(StoredDataTest, TheAdsThatWereSeenCount) {
    EXPECT_EQ(ad::AdWorthStatistic::getInstance()->adShow(ad::AdShowType::interstitial), 2);
    // The suffix matters, since 19.6 has no exact binary form and a float result would not equal
    // the double 19.6.
    EXPECT_EQ(ad::AdWorthStatistic::getInstance()->adWorth("admob"), 19.6F);

    // Written before AdWorthUtils is first asked for. It names only the banner, so the banner's 2
    // must come from the package, and the interstitial's 9.5 from what was stored.
    device.write("package/ad_worth.json", R"({"countries": {"US": {"test_banner": 2}}})");
    PlayerData::getInstance();  // The game opens the storage with the player's progress.
    const ad::AdWorthUtils* const worth = ad::AdWorthUtils::getInstance();
    EXPECT_EQ(worth->getCountry(), "US");
    EXPECT_EQ(worth->getEcpmForAdKey("test_banner"), 2) << "The app has a new value for it.";
    EXPECT_EQ(worth->getEcpmForAdKey("test_interstitial"), 9.5F);
}

TEST_P(StoredDataTest, TheHotUpdateIsInUse) {
    expectHotUpdate();
}

TEST_P(StoredDataTest, AHotUpdateThatWasCutShortHasTakenNothingAway) {
    // The finished update has to go first, because fs::copy with these options fails on a file
    // that already exists.
    fs::remove_all(device.path("device/tx_hot_update"));
    fs::copy(unfinishedUpdate, device.writablePath(), fs::copy_options::recursive);
    expectHotUpdate();
}

TEST_P(StoredDataTest, TheMergedPagesServe) {
    mtp::TexBatchService* const service = mtp::TexBatchService::getInstance();
    const mtp::ResponseMergeResult result = service->getMergeResult("map");
    EXPECT_EQ(result.status, mtp::AreaStatus::Merged);
    EXPECT_EQ(result.version, 1);
    EXPECT_THAT(result.plists, ElementsAre("mergetexture_map.plist"));
    // The test loads no plist itself, so the frame must already be in the cache at this point.
    EXPECT_TRUE(engine::SpriteFrameCache::getInstance()->getSpriteFrameByName("login_check_tick.png"));
    EXPECT_TRUE(service->getMergeResultOfFnt("map", "fnt_text.fnt", "2026").usable);
}

TEST_P(StoredDataTest, TheUnsentEventsAreStillThere) {
    PlayerData::getInstance();  // The game opens the storage with the player's progress.
    orvlog::OrvEventStorage storage;
    // Tells "not answered yet" from an empty list, which would also end the wait below but then
    // fail the check of the size.
    std::optional<orvlog::OrvEventList> events;
    storage.readFromFile([&](orvlog::OrvEventList stored) { events = std::move(stored); });
    ASSERT_TRUE(engine.stepUntil([&] { return events.has_value(); }));
    ASSERT_EQ(events->size(), 56);
    EXPECT_EQ(events->front().number, 102);
    EXPECT_THAT(events->front().document, HasSubstr("ANA_kLevelEnd"));
}

TEST_P(StoredDataTest, DataOfALaterBuildStayAsTheyAre) {
    std::string content = device.read(settingsFile);
    // A view into `content`, not a copy. Writing the header through it changes the string, which
    // is therefore both what is stored below and what the file is compared with at the end.
    std::byte* const bytes = reinterpret_cast<std::byte*>(content.data());
    kv::RecordHeader later = kv::readHeader(bytes, 0);
    later.version = kv::formatVersion + 1;
    kv::writeHeader(bytes, 0, later);
    // Must come before PlayerData is asked for, which would otherwise find the header with its old
    // version.
    device.write(settingsFile, content);

    PlayerData* const player = PlayerData::getInstance();
    EXPECT_EQ(player->getMaxLevel(), 1) << "a new player, who can play all the same";
    player->updateMaxLevel();
    EXPECT_EQ(player->getMaxLevel(), 2);
    // Progress was made in between, and still no byte of the later build's file may differ.
    // Comparing inside EXPECT_TRUE keeps a failure from printing the binary content.
    EXPECT_TRUE(device.read(settingsFile) == content);
}

TEST(StoredGameTest, GoesOnAtTheLevelThatWasLeft) {
    const TemporaryFolder folder;
    // The program works on a copy, so whatever it writes leaves the stored data as they are for
    // the other tests.
    fs::copy(storedFolder, folder.path("data"), fs::copy_options::recursive);
    // The taps come at 0.5, 2 and 2.7 seconds, all inside the window of 320x568, and the rest of
    // the 7 seconds is left for the level to start.
    const std::string log =
        runProgram(BRISVALE_HOST " --offscreen --size 320x568 --data " + folder.path("data") +
                   " --tap 160,460@0.5 --tap 123,245@2 --tap 160,440@2.7 --seconds 7");
    EXPECT_THAT(log, HasSubstr("start of level 5 in set 1"));
}

}  // namespace
