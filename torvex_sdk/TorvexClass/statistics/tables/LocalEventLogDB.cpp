/*
 * Stores game events as rows of an SQLite table and counts them by type and time. The constructor
 * creates the table if it is missing and then decides whether the log still takes events. That
 * decision holds for the whole run, so recording needs no further check of age or size, while
 * counting asks the database each time.
 */
#include "torvex_sdk/TorvexClass/statistics/tables/LocalEventLogDB.h"

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TableQuery.h"

namespace db {

LocalEventLogDB* LocalEventLogDB::getInstance() {
    static auto* const instance = new LocalEventLogDB();
    return instance;
}

LocalEventLogDB::LocalEventLogDB() {
    SQLiteManager* const database = SQLiteManager::getInstance();
    if (!database->tableIsExist("event_log")) {
        database->createTable(
            "CREATE TABLE event_log (id INTEGER PRIMARY KEY AUTOINCREMENT, time_stamp INTEGER NOT NULL, "
            "type INTEGER NOT NULL, i_1 INTEGER, i_2 INTEGER, i_3 INTEGER, f_1 REAL, f_2 REAL, f_3 REAL, "
            "s_1 TEXT, s_2 TEXT, s_3 TEXT);",
            "event_log");
    }
    // Must come after the table's creation, because the check counts its rows. A run that starts
    // with 1999 events may therefore go past 2000.
    full_ = _checkIsFull();
}

bool LocalEventLogDB::_checkIsFull() {
    constexpr int lastDay = 90;
    constexpr int maxEvents = 2000;
    // The age is tested first, which spares an old install the query. Day 90 still records, day 91
    // does not.
    return TorvexTool::getInstance()->getIntervalDayForFirstLaunch() > lastDay ||
           queryInt("SELECT COUNT(*) FROM event_log;") >= maxEvents;
}

void LocalEventLogDB::recordEventLog(LOG_EVENT_TYPE type) {
    if (!full_) {
        SQLiteManager::getInstance()->executeWithValues(
            "INSERT INTO event_log (time_stamp, type) VALUES (?, ?);", {engine::wallTime(), int64_t{type}});
    }
}

int LocalEventLogDB::countGTLogin(int time) const {
    return queryInt("SELECT COUNT(*) FROM event_log WHERE type = ? AND time_stamp <= ?;",
                    {int64_t{GT_LOGIN}, int64_t{time}});
}

}  // namespace db
