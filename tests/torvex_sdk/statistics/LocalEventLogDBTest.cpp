/*
 * Checks with four kinds of install when login events are stored, and how they are counted up to a
 * given moment. The age of the install and the rows already stored must be in place before the log
 * is opened; then two logins are recorded ten seconds apart.
 */
#include "torvex_sdk/TorvexClass/statistics/tables/LocalEventLogDB.h"

#include <gtest/gtest.h>

#include "engine/base/Strings.h"
#include "engine_ext/storage/SQLiteManager.h"
#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

using namespace std::chrono_literals;

namespace {

constexpr int now = FakeClock::start.count();

struct Install {
    int day;     ///< the number of the day since the first launch
    int events;  ///< how many are in the table when the game starts
    bool isRecording;
};

class LocalEventLogDBTest : public testing::TestWithParam<Install> {
protected:
    const FakeDevice device_;
    FakeJavaSide java_;
    FakeClock clock_;
};
INSTANTIATE_TEST_SUITE_P(Installs, LocalEventLogDBTest,
                         testing::Values(Install{1, 0, true}, Install{90, 1999, true}, Install{91, 0, false},
                                         Install{1, 2000, false}));

TEST_P(LocalEventLogDBTest, RecordsTheFirstEventsOfAnInstall) {
    // The launch itself falls on day 1, so day 90 puts it 89 days, or 128160 minutes, before now.
    TorvexFile::getInstance()->setFirstLaunchMin(now / 60 - (GetParam().day - 1) * 24 * 60);
    SQLiteManager* const database = SQLiteManager::getInstance();
    db::LocalEventLogDB* log = nullptr;
    if (GetParam().events > 0) {
        ASSERT_EQ(database->insertData("CREATE TABLE event_log (id INTEGER PRIMARY KEY AUTOINCREMENT, "
                                       "time_stamp INTEGER NOT NULL, type INTEGER NOT NULL)"),
                  0);
        // Time stamp 5 lies before each moment asked about below, so the zero for now - 1 also
        // shows that rows of type 7 do not count as logins.
        ASSERT_EQ(database->insertData(engine::format(
                      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < %d) "
                      "INSERT INTO event_log (time_stamp, type) SELECT 5, 7 FROM n",
                      GetParam().events)),
                  0);
    }
    log = db::LocalEventLogDB::getInstance();
    log->recordEventLog(db::GT_LOGIN);
    clock_.advance(10s);
    log->recordEventLog(db::GT_LOGIN);

    // The moment given is included: the first login, at now, counts for now but not for now - 1.
    EXPECT_EQ(log->countGTLogin(now - 1), 0);
    EXPECT_EQ(log->countGTLogin(now), GetParam().isRecording ? 1 : 0);
    EXPECT_EQ(log->countGTLogin(now + 10), GetParam().isRecording ? 2 : 0);
}

}  // namespace
