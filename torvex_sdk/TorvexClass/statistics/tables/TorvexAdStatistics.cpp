/*
 * Writes a row to an SQLite table for each ad shown, answers questions about counts and worth with
 * SQL on that table, and sends reports to the server. The queries cache nothing, so a new row
 * counts at once. The reports do not read the table: they use counters and marks kept in
 * TorvexFile, and a count per placement that lives only as long as the run. The report of a
 * finished day and the one about clicks share a RetryPause, so the outcome of one also affects
 * when the other is sent.
 */
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"

#include <cmath>

#include <fmt/format.h>

#include "engine/base/Strings.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTime.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TableQuery.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

using ad::AdShowType;

namespace {

// Lets callers tell a failed query from a count of 0, which is what a table without matching rows
// gives.
constexpr int onError = -1;

// Gives the value that the column "type" holds. Some queries here contain such values as literals,
// so renumbering the enum would change the meaning of both those queries and the stored rows.
int64_t number(AdShowType type) {
    return static_cast<int64_t>(type);
}

}  // namespace

TorvexAdStatistics* TorvexAdStatistics::getInstance() {
    static auto* const instance = new TorvexAdStatistics();
    return instance;
}

TorvexAdStatistics::TorvexAdStatistics() {
    SQLiteManager* const database = SQLiteManager::getInstance();
    if (!database->tableIsExist("ad_show")) {
        database->createTable(
            "CREATE TABLE ad_show (id INTEGER PRIMARY KEY AUTOINCREMENT, time_stamp INTEGER NOT NULL, "
            "type INTEGER NOT NULL, platform TEXT NOT NULL, worth REAL NOT NULL, priority INTEGER NOT NULL, "
            "bid INTEGER NOT NULL);",
            "ad_show");
    }
    // The indexes are checked apart from the table, so a database that has the table but lacks one
    // of them gets it here.
    if (!database->indexIsExist("ad_show_time_stamp"))
        database->createIndex("ad_show_time_stamp", "ad_show", "time_stamp");
    // The time is in it because most queries ask for the first or the last shows of a type.
    if (!database->indexIsExist("ad_show_type"))
        database->createIndex("ad_show_type", "ad_show", "type, time_stamp");
    // The sums of all shows are read at each start of the game, from this index alone.
    if (!database->indexIsExist("ad_show_place"))
        database->createIndex("ad_show_place", "ad_show", "type, platform, bid, priority, worth");
}

void TorvexAdStatistics::recordAdShow(const std::string& adKey, bool isBidding, float price) {
    const ad::AdIdInfo* const unit = ad::AdWorthStatistic::getInstance()->getAdIdInfo(adKey);
    if (!unit)
        return;
    const std::string sql =
        "INSERT INTO ad_show (time_stamp, type, platform, worth, priority, bid) VALUES (?, ?, ?, ?, ?, ?);";
    // The order must match the columns in the statement, since the values are bound by position.
    // The worth is rounded to three decimals: 12.34567 is stored as 12.346.
    const std::vector<SQLiteManager::Value> values = {
        TorvexTime::getClientTimestamp(),
        number(unit->showType),  //
        unit->platform,
        std::round(double{price} * 1000) / 1000,
        int64_t{unit->priority},
        int64_t{isBidding},
    };
    SQLiteManager* const database = SQLiteManager::getInstance();
    // A failed insert is tried once more after initDefaultDB(). If that fails too, the show is
    // lost and the caller is not told.
    if (database->executeWithValues(sql, values) != 0) {
        database->initDefaultDB();
        database->executeWithValues(sql, values);
    }
}

// ---- Counts

int TorvexAdStatistics::queryInterVideoShowCount(int from, int to) const {
    return queryInt("SELECT COUNT(*) FROM ad_show WHERE type IN (1, 2) AND time_stamp BETWEEN ? AND ?;",
                    {int64_t{from}, int64_t{to}}, onError);
}

int TorvexAdStatistics::queryAdShowCount(AdShowType type) const {
    return queryInt("SELECT COUNT(*) FROM ad_show WHERE type = ?;", {number(type)}, onError);
}

int TorvexAdStatistics::queryAdShowCountInDay(AdShowType type) const {
    // The range includes its start but not its end, so a show at exactly the next midnight belongs
    // to the next day. The upper end also leaves out rows with a later time, which can exist if
    // the device's clock was set back.
    const int64_t today = utcMidnight();
    return queryInt("SELECT COUNT(*) FROM ad_show WHERE type = ? AND time_stamp >= ? AND time_stamp < ?;",
                    {number(type), today, today + secondsPerDay}, onError);
}

// Each step of the recursion yields the first show of a day. After the last day the inner MIN()
// gives NULL, which ends the recursion and which COUNT(first) skips. Two shows on the 1st and one
// on the 4th yield the 1st, the 4th and NULL, so the result is 2. An empty table yields just the
// NULL, and so 0.
int TorvexAdStatistics::queryAdShowDays() const {
    // Steps from the first show of each day to that of the next one, which is faster than looking at all.
    // Where the clocks change at midnight, SQLite may be wrong about that midnight by an hour. So the search
    // begins an hour early, and only a later date ends it.
    return queryInt(
        "WITH RECURSIVE days(first) AS (SELECT MIN(time_stamp) FROM ad_show UNION ALL SELECT "
        "(SELECT MIN(time_stamp) FROM ad_show WHERE time_stamp >= CAST(strftime('%s', first, 'unixepoch', "
        "'localtime', 'start of day', '+1 day', 'utc') AS INTEGER) - 3600 AND date(time_stamp, 'unixepoch', "
        "'localtime') > date(first, 'unixepoch', 'localtime')) FROM days WHERE first IS NOT NULL) "
        "SELECT COUNT(first) FROM days;",
        {}, onError);
}

// Lets SQLite add up the rows that agree in type, platform, bidding and priority. Two shows of the
// same place worth 2 and 3 become one entry with 2 shows and a worth of 5. Types other than 0, 1
// and 2 are left out.
std::vector<TorvexAdStatistics::PlaceSum> TorvexAdStatistics::queryPlaceSums() const {
    const auto rows = SQLiteManager::getInstance()->selectWithValues(
        "SELECT type, platform, bid, priority, COUNT(*), SUM(worth) FROM ad_show WHERE type IN (0, 1, 2) "
        "GROUP BY type, platform, bid, priority;");
    std::vector<PlaceSum> sums;
    // value_or() returns a vector of its own, which the loop keeps alive. It is empty after a
    // failed query, so the caller cannot tell a failure from a table without shows.
    for (const SQLiteManager::Row& row : rows.value_or(std::vector<SQLiteManager::Row>())) {
        const auto* const type = std::get_if<int64_t>(&row[0]);
        const auto* const platform = std::get_if<std::string>(&row[1]);
        const auto* const bid = std::get_if<int64_t>(&row[2]);
        const auto* const priority = std::get_if<int64_t>(&row[3]);
        const auto* const shows = std::get_if<int64_t>(&row[4]);
        const auto* const worth = std::get_if<double>(&row[5]);
        // std::get_if gives null if a column holds another type than expected, and such a row is
        // skipped. The worth can be expected as a double because SUM() of a REAL column is real.
        if (type && platform && bid && priority && shows && worth)
            sums.push_back({static_cast<AdShowType>(*type), *platform, *bid != 0, static_cast<int>(*priority),
                            static_cast<int>(*shows), static_cast<float>(*worth)});
    }
    return sums;
}

// ---- Worth

float TorvexAdStatistics::getAvgPriceOfAdShow(AdShowType type, int count) const {
    // The inner query picks the newest shows before the average is taken, since a LIMIT outside
    // would only apply to the single result row. With worths of 1, 2 and 6 in order of time and a
    // count of 2, the result is 4. If there are fewer shows than `count`, the average is over
    // those.
    return queryFloat(
        "SELECT AVG(worth) FROM (SELECT worth FROM ad_show WHERE type = ? ORDER BY time_stamp DESC LIMIT ?);",
        {number(type), int64_t{count}});
}

float TorvexAdStatistics::getMaxPriceOfAdShow(AdShowType type, int count) const {
    return queryFloat(
        "SELECT MAX(worth) FROM (SELECT worth FROM ad_show WHERE type = ? ORDER BY time_stamp DESC LIMIT ?);",
        {number(type), int64_t{count}});
}

float TorvexAdStatistics::getAvgPriceOfAdShowAfterRegister(AdShowType type, int count) const {
    // Sorts upwards, so the oldest shows are picked: worths of 1, 2 and 6 with a count of 2 give
    // 1.5.
    return queryFloat(
        "SELECT AVG(worth) FROM (SELECT worth FROM ad_show WHERE type = ? ORDER BY time_stamp ASC LIMIT ?);",
        {number(type), int64_t{count}});
}

float TorvexAdStatistics::getMaxPriceOfBeginAdShow(AdShowType type, int count) const {
    return queryFloat(
        "SELECT MAX(worth) FROM (SELECT worth FROM ad_show WHERE type = ? ORDER BY time_stamp ASC LIMIT ?);",
        {number(type), int64_t{count}});
}

float TorvexAdStatistics::getAvgPriceOfAdShowAfterRegisterInDays(AdShowType type, int days,
                                                                 int perDay) const {
    // "days" lists the UTC midnights of days with a show of the type: the integer division by
    // 86400 cuts off the time of day, and each step looks for the first show after that day. Days
    // without shows are skipped and do not use up `days`. "ranked" then numbers the shows within
    // each day. The average is over shows, not over daily averages: with 2 days and 2 per day,
    // worths of 4 on one day and 1, 1, 9 on the next give (4 + 1 + 1) / 3 = 2.
    return queryFloat(
        "WITH RECURSIVE days(start) AS (SELECT MIN(time_stamp) / 86400 * 86400 FROM ad_show WHERE type = ?1 "
        "UNION ALL SELECT (SELECT MIN(time_stamp) / 86400 * 86400 FROM ad_show WHERE type = ?1 AND "
        "time_stamp >= start + 86400) FROM days WHERE start IS NOT NULL LIMIT ?2), "
        "ranked AS (SELECT worth, ROW_NUMBER() OVER (PARTITION BY start ORDER BY time_stamp) AS place "
        "FROM days JOIN ad_show ON type = ?1 AND time_stamp >= start AND time_stamp < start + 86400) "
        "SELECT AVG(worth) FROM ranked WHERE place <= ?3;",
        {number(type), int64_t{days}, int64_t{perDay}});
}

float TorvexAdStatistics::getAvgPriceOfTodayBeginAdSHow(AdShowType type, int count) const {
    const int64_t today = utcMidnight();
    // Shows without worth are filtered out before the LIMIT, so they take no place among the first
    // `count`: worths of 0, 3, 5 and 7 with a count of 2 give 4.
    return queryFloat(
        "SELECT AVG(worth) FROM (SELECT worth FROM ad_show WHERE type = ? AND worth > 0 AND time_stamp >= ? "
        "AND time_stamp < ? ORDER BY time_stamp ASC LIMIT ?);",
        {number(type), today, today + secondsPerDay, int64_t{count}});
}

// ---- Reports

void TorvexAdStatistics::sendAdPositionShow(const std::string& position) {
    if (!reportsPositions_)
        return;
    TorvexFile* const file = TorvexFile::getInstance();
    const int today = TorvexTool::getInstance()->getIntervalDayForFirstLaunch();
    // Counts the show under the install's day number, by which reportFinishedDay() looks the total
    // up on a later day.
    file->setAdShowForDay(today, file->getAdShowForDay(today) + 1);
    reportFinishedDay(today);
    // The number after the name starts at 1 in each run: the first two shows of a placement "a"
    // send "a_1" and "a_2". There is no callback, so a lost report is not repeated.
    TorvexNet::getInstance()->sendHttp(NET_ACT_AD_POSITION,
                                       fmt::format("packname={}&pos={}_{}", TorvexPlatform::getPackageName(),
                                                   position, ++positionShows_[position]),
                                       nullptr, 1, 5);
}

/// Reports how many ads were shown on the last day with any, until the server has taken that.
void TorvexAdStatistics::reportFinishedDay(int today) {
    TorvexFile* const file = TorvexFile::getInstance();
    // The stored day is the one whose total is still to be sent, and 0 means that none is noted
    // yet. If day 3 is noted and the next ad is shown on day 5, the total of day 3 is sent and day
    // 5 is noted once the server has replied.
    const int day = file->getLastSendAdShowDay();
    if (day == 0) {
        file->setLastSendAdShowDay(today);
    } else if (day != today && retryPause_.isOver()) {
        TorvexNet::getInstance()->sendHttp(
            NET_ACT_AD_POSITION_DAY,
            fmt::format("packname={}&times={}&spareDay={}", TorvexPlatform::getPackageName(),
                        file->getAdShowForDay(day), day),
            [this, file, today](const std::string& reply) {
                if (engine::trim(reply) == "1") {
                    retryPause_.onSuccess();
                    // Notes the day on which the report was sent, not that of the reply. If
                    // midnight passes in between, the day with the show that caused the report
                    // still gets its own.
                    file->setLastSendAdShowDay(today);
                } else {
                    retryPause_.onFailure();
                }
            },
            1, 5);
    }
}

void TorvexAdStatistics::sendAdVipUser() {
    constexpr int manyClicks = 10;
    TorvexFile* const file = TorvexFile::getInstance();
    // The tenth click is the first that can send the notice. Later clicks try again, outside the
    // pause, until the server has accepted it and the mark is set.
    if (file->getAdVipUserSend() || file->getTotalInterstitialAdClickNum() < manyClicks ||
        !retryPause_.isOver())
        return;
    const Json notice = {{"gghm", file->getDeviceId()}, {"pn", TorvexPlatform::getPackageName()}};
    TorvexNet::getInstance()->sendHttp(
        NET_ACT_AD_CLICKER, TorvexTool::getInstance()->encrypt(compactJsonText(notice)),
        [this, file](const std::string& reply) {
            if (isRequestAccepted(reply)) {
                retryPause_.onSuccess();
                file->setAdVipUserSend();
            } else {
                retryPause_.onFailure();
            }
        },
        1, 5);
}
