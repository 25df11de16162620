/*
 * Measures what recording the end of a level costs when a long history is already stored.
 * endLevels() first writes a full user record and fills the database, then starts the SDK and
 * plays 30 levels, timing only the finishing calls. benchStatistics() repeats this in five new
 * processes and reports the best average.
 */
#include <algorithm>
#include <limits>
#include <string>

#include "benchmarks/Bench.h"
#include "benchmarks/SdkPhone.h"
#include "engine/schedule/Clock.h"
#include "engine_ext/storage/SQLiteManager.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

using gtuser2::GTDataDay;
using gtuser2::GTDataUser;

constexpr int days = GTDataUser::DAY_SLOT_COUNT;
constexpr int64_t secondsPerDay = 86400;

/// Stores the record of a player who has used the app on each of `days` days. The server has all but the last
/// ones.
void storeUser() {
    const auto user = engine::adopt(new GTDataUser());
    // Lies days - 1 days back, so that today falls into the last slot.
    user->firstLoginTime = static_cast<int>(engine::wallTime() - (days - 1) * secondsPerDay);
    for (int day = 0; day < days; day++) {
        user->days[day] = GTDataDay::create();
        // Counts down towards today: the last day gets 0, the one before it 1, and older days are
        // capped at enoughSubmits.
        user->submitCounts[day] = std::min(days - 1 - day, GTDataUser::enoughSubmits);
        GTDataDay& figures = user->days[day]->loginGame();
        figures.gameSeconds = 3000;
        figures.levels.assign(30, {.levelId = 100 + day, .endState = 1, .seconds = 95});
        figures.interruptedLevels.assign(5, {.levelId = 100 + day, .endState = 1});
        for (const char* page : {"win", "lose", "pause", "revive"})
            figures.placements[page] = {12, 11, 10, 1, 0};
    }
    user->save();
}

/// Adds 50,000 attempts at levels and as many ads, evenly over all days.
void fillDatabase() {
    SQLiteManager* const database = SQLiteManager::getInstance();
    const int64_t start = engine::wallTime() - days * secondsPerDay;
    // Yields i from 0 to 49999, one row for each number. Both statements below select from it.
    const std::string numbers =
        "WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < 49999) ";
    // Asked for before the rows go in. The first statement below names no columns, so its six
    // values must match the columns of level_action in number and order.
    LevelActionStatistics::getInstance();
    TorvexAdStatistics::getInstance();
    // ?1 is the start and ?2 the step between rows in whole seconds. For 730 days, the step would
    // be 63,072,000 / 50,000 = 1261, rounded down.
    for (const char* rows :
         {"INSERT INTO level_action SELECT ?1 + i * ?2, ?1 + i * ?2 + 95, 1, i / 20, 2 + i % 3, 95 FROM n",
          "INSERT INTO ad_show (time_stamp, type, platform, worth, priority, bid) "
          "SELECT ?1 + i * ?2, i % 3, 'admob', 0.5, 1, 0 FROM n"})
        bench::require(
            database->executeWithValues(numbers + rows, {start, days * secondsPerDay / 50'000}) == 0,
            "filling the database");
}

/// Sets the milliseconds of the main thread that the end of a level costs, after two years of play.
void endLevels(double& time) {
    SdkPhone phone;
    // The history must be in place before startSdk(), so that the SDK starts with it and not as
    // for a new player.
    storeUser();
    fillDatabase();
    TorvexFile::getInstance()->setGTStatisticsUser(true);
    TorvexFile::getInstance()->setLevelStatisticsUser(true);
    phone.startSdk();

    // Waiting for the disk does not count.
    SQLiteManager::getInstance()->updateData("PRAGMA synchronous = OFF;");

    constexpr int count = 30;
    constexpr int firstLevel = 800;
    TorvexLevelStatistics* const levels = TorvexLevelStatistics::getInstance();
    time = 0;
    for (int level = firstLevel; level < firstLevel + count; level++) {
        // Starting a level is needed for the finish to have something to end, but stays outside
        // the timing.
        levels->levelStart_statistics(1, level);
        time += bench::milliseconds([&] {
            levels->levelFinish_statistics(1, level, 20, 4500, 3, 0, 100, std::string(2000, 'r'), {});
        });
    }
    // Turns the sum into the average for one level.
    time /= count;
}

void benchStatistics(bench::Report& report) {
    double time = std::numeric_limits<double>::infinity();
    // The lowest of the five averages is the one least disturbed by other work on the machine.
    for (int run = 0; run < 5; run++)
        time = std::min(time, bench::inNewProcess(endLevels));
    report.compare("recording the end of a level", time, 4, "ms");
}

const bench::Registration registration("statistics", benchStatistics);

}  // namespace
