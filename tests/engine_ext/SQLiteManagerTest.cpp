/*
 * Tests a wrapper around an SQLite database that lies in the device folder, on real files. The
 * first tests cover statements, bound values, errors and retries. The later ones damage, replace,
 * lock or starve the file, mostly between _closeDB and initDefaultDB, and check what the manager
 * saves, what it sets aside under a name with ".damaged", and which result code the caller sees.
 * Where rows not yet in the main file matter, the tests also handle the journal, the file ending
 * in "-wal".
 */
#include "engine_ext/storage/SQLiteManager.h"

#include <gmock/gmock.h>
#include <sqlite3.h>

#include <chrono>

#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/FullDisk.h"
#include "tests/tools/LogCapture.h"

namespace {

class SQLiteManagerTest : public DeviceFolderTest {
protected:
    void SetUp() override {
        // Results of 0 mean success, as with SQLite's own codes.
        ASSERT_EQ(
            db.createTable("CREATE TABLE shows (id INTEGER PRIMARY KEY, platform TEXT, worth REAL)", ""), 0);
    }

    SQLiteManager db;
};

TEST_F(SQLiteManagerTest, TablesIndexesAndColumnsAreFound) {
    EXPECT_EQ(db.createIndex("by_platform", "shows", "platform"), 0);
    EXPECT_TRUE(db.tableIsExist("shows"));
    EXPECT_FALSE(db.tableIsExist("by_platform"));
    EXPECT_TRUE(db.indexIsExist("by_platform"));
    // An apostrophe in a name must be escaped or bound, or it would end the string literal in the
    // query.
    EXPECT_FALSE(db.indexIsExist("o'clock"));
    EXPECT_TRUE(db.tableColumnIsExist("shows", "platform"));
    EXPECT_TRUE(db.tableColumnIsExist("shows", "worth"));
    // Column names are compared by case here, although SQLite itself ignores it.
    EXPECT_FALSE(db.tableColumnIsExist("shows", "Worth"));
    EXPECT_FALSE(db.tableColumnIsExist("missing", "worth"));
    ASSERT_EQ(db.createTable("CREATE TABLE \"today's shows\" (worth)", ""), 0);
    EXPECT_TRUE(db.tableColumnIsExist("today's shows", "worth"));

    EXPECT_EQ(db.alterTableName("shows", "old_shows"), 0);
    EXPECT_TRUE(db.tableIsExist("old_shows"));
    EXPECT_EQ(db.deleteTable("DROP TABLE old_shows", ""), 0);
    EXPECT_FALSE(db.tableIsExist("old_shows"));
}

TEST_F(SQLiteManagerTest, QueriesAnswerNumbers) {
    db.insertData("INSERT INTO shows (platform, worth) VALUES ('12abc', 0.5), ('-7', NULL)");
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows"), 2);
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows WHERE id > 5"), 0);
    // -1 tells a failed query from one that finds no rows.
    EXPECT_EQ(db.getDataCount("SELECT * FROM missing"), -1);
    // SQLite turns text into a number by its leading digits, so '12abc' gives 12.
    EXPECT_EQ(db.getOneLineOneInt("SELECT platform FROM shows WHERE id = 1"), 12);
    EXPECT_EQ(db.getOneLineOneInt("SELECT platform FROM shows ORDER BY id"), -7) << "the last row counts";
    EXPECT_EQ(db.getOneLineOneInt("SELECT worth FROM shows WHERE id = 2"), 0) << "NULL";
    EXPECT_EQ(db.getOneLineOneInt("SELECT worth FROM shows WHERE id = 3"), 0) << "no row";
    EXPECT_EQ(db.getOneLineOneFloat("SELECT worth FROM shows WHERE id = 1"), 0.5f);
}

TEST_F(SQLiteManagerTest, BoundValuesAreNeverPartOfTheStatement) {
    // Pasted into a statement, this text would close the string and drop the table.
    const std::string hostile = "x'); DROP TABLE shows; --";
    const std::string insert = "INSERT INTO shows (id, platform, worth) VALUES (?, ?, ?)";
    // 1 << 40 does not fit into 32 bits, so a narrowed id would show.
    EXPECT_EQ(db.executeWithValues(insert, {int64_t(1) << 40, hostile, 0.125}), 0);
    // The empty value is NULL, for which SQLite picks the id itself. The third placeholder gets no
    // value and is NULL as well.
    EXPECT_EQ(db.executeWithValues(insert, {{}, "text"}), 0);
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows WHERE platform LIKE 'x''); DROP%' AND worth = 0.125"), 1);
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows WHERE platform = 'text' AND worth IS NULL"), 1);

    EXPECT_NE(db.executeWithValues(insert, {int64_t(1) << 40}), 0) << "taken";
    EXPECT_EQ(db.getErrorMsg(), "UNIQUE constraint failed: shows.id");
    // More values than placeholders are an error, while fewer are not.
    EXPECT_NE(db.executeWithValues("INSERT INTO shows (id) VALUES (?)", {int64_t(5), int64_t(6)}), 0);
    EXPECT_NE(db.executeWithValues("no statement", {}), 0);
    // None of the failed statements has left a row.
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows"), 2);
}

TEST_F(SQLiteManagerTest, ErrorsAreKeptUntilTheNextOnes) {
    EXPECT_NE(db.updateData("UPDATE missing SET a = 1"), 0);
    EXPECT_EQ(db.getErrorMsg(), "no such table: missing");
    EXPECT_NE(db.getErrorCode(), 0);
    EXPECT_EQ(db.deleteData("DELETE FROM shows"), 0);
    // The code belongs to the latest operation and is 0 after a success, while the message stays.
    // So only the code tells whether something failed.
    EXPECT_EQ(db.getErrorCode(), 0);
    EXPECT_EQ(db.getErrorMsg(), "no such table: missing");
}

TEST_F(SQLiteManagerTest, RetriesOpenTheDatabaseAnew) {
    EXPECT_TRUE(db.executeSQLWithRetry("INSERT INTO shows (id) VALUES (1)", "", "", 0));
    // The last argument counts the retries after the first attempt: 0 runs the statement once, -1
    // not at all.
    EXPECT_FALSE(db.executeSQLWithRetry("INSERT INTO shows (id) VALUES (2)", "", "", -1));

    // A temporary table is dropped when its connection closes, so only the first attempt fails.
    ASSERT_EQ(db.insertData("CREATE TEMP TABLE once (id)"), 0);
    EXPECT_FALSE(db.executeSQLWithRetry("CREATE TEMP TABLE once (id)", "", "", 0));
    // The first attempt finds the table still there. The retry runs on a new connection, which no
    // longer has it.
    EXPECT_TRUE(db.executeSQLWithRetry("CREATE TEMP TABLE once (id)", "", "", 1));

    db._closeDB();
    // After _closeDB no number of retries helps; the database must be opened explicitly.
    EXPECT_FALSE(db.executeSQLWithRetry("INSERT INTO shows (id) VALUES (2)", "", "", 3));
    EXPECT_EQ(db.initDefaultDB(), 0);
    // Only the first row was stored, none of those with the id 2.
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows"), 1);
}

TEST_F(SQLiteManagerTest, SelectsRowsOfAllTypes) {
    // One value of each type, with std::monostate as NULL. They must come back equal and with the
    // same types.
    const std::vector<SQLiteManager::Value> values = {std::monostate(), int64_t{1} << 40, 0.5, "it's"};
    const auto rows = db.selectWithValues("SELECT ?, ?, ?, ? UNION ALL SELECT 1, 2, 3, ''", values);
    ASSERT_TRUE(rows);
    ASSERT_EQ(rows->size(), 2);
    EXPECT_EQ(rows->front(), values);
    EXPECT_EQ(rows->back().back(), SQLiteManager::Value(""));
    // A failed query gives no result at all, which differs from a list without rows.
    EXPECT_FALSE(db.selectWithValues("SELECT missing FROM shows"));
}

TEST_F(SQLiteManagerTest, ADamagedFileIsSetAsideWithItsJournal) {
    const std::string first(10'000, 'x'), second(10'000, 'y');
    // The file has the tables, and its journal only a row.
    db.initDefaultDB();
    db.insertData("INSERT INTO shows (id) VALUES (1)");
    // Read while the database is open, because SQLite normally removes the journal when the last
    // connection closes.
    const std::string journal = read(device + "database.db-wal");
    const LogCapture log;
    db._closeDB();
    write("device/database.db", first);
    write("device/database.db-wal", journal);
    EXPECT_EQ(db.initDefaultDB(), 0);
    EXPECT_FALSE(db.tableIsExist("shows"));
    EXPECT_EQ(db.insertData("CREATE TABLE shows (id)"), 0);
    // Compared inside EXPECT_TRUE, so a failure does not print 10,000 characters.
    EXPECT_TRUE(read(device + "database.db.damaged") == first);
    EXPECT_TRUE(read(device + "database.db.damaged-wal") == journal);
    EXPECT_EQ(log.lines().size(), 1);

    db._closeDB();
    write("device/database.db", second);
    EXPECT_EQ(db.initDefaultDB(), 0);
    EXPECT_TRUE(read(device + "database.db.damaged") == second) << "Only the newest is kept.";
    // The second damaged file came without a journal. That of the first must not stay beside it,
    // since SQLite would take the two for a pair.
    EXPECT_TRUE(read(device + "database.db.damaged-wal") == "-");
}

TEST_F(SQLiteManagerTest, DamageInATableFailsOneStatementAndNoFurtherOnes) {
    for (const char* statement : {"INSERT INTO shows (id) VALUES (2)", "SELECT * FROM shows"}) {
        db._closeDB();
        std::string damaged = read(device + "database.db");
        // The first page holds the header and the schema. It stays intact, so opening succeeds and
        // the damage shows only when a statement reaches the table.
        constexpr size_t schemaSize = 4096;
        std::fill(damaged.begin() + schemaSize, damaged.end(), 'x');
        write("device/database.db", damaged);
        ASSERT_EQ(db.initDefaultDB(), 0);
        // The statement that meets the damage fails, whether it writes or reads. The next one
        // already runs in a new database with the same table.
        EXPECT_EQ(db.executeWithValues(statement, {}), SQLITE_CORRUPT);
        EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (1)"), 0);
        EXPECT_EQ(db.getDataCount("SELECT * FROM shows"), 1);
        EXPECT_TRUE(read(device + "database.db.damaged") == damaged);
    }
}

TEST_F(SQLiteManagerTest, ADamagedPageCostsOnlyItsOwnRows) {
    db.createTable("CREATE TABLE levels (id INTEGER PRIMARY KEY)", "");
    db.insertData("INSERT INTO levels VALUES (1), (2)");
    // A generated column cannot be inserted into, so copying the rows to a new database has to
    // leave it out.
    db.insertData("ALTER TABLE shows ADD COLUMN length AS (length(platform))");
    for (int i = 0; i < 100; i++)
        db.executeWithValues("INSERT INTO shows (platform) VALUES (?)", {std::string(1000, 'p')});
    db._closeDB();
    std::string damaged = read(device + "database.db");
    constexpr size_t pageSize = 4096;
    // The integer division finds the start of the middle page: 30 pages give 15 * 4096 = 61440. At
    // most four rows of 1000 characters fit into a page, so at least 95 of the 100 must survive.
    std::fill_n(damaged.begin() + damaged.size() / pageSize / 2 * pageSize, pageSize, '\0');
    write("device/database.db", damaged);
    ASSERT_EQ(db.initDefaultDB(), 0);
    // The update visits every row and so meets the damaged page. Its one retry runs on the rescued
    // rows.
    EXPECT_TRUE(db.executeSQLWithRetry("UPDATE shows SET worth = 1", "", "", 1));
    EXPECT_EQ(db.getDataCount("SELECT * FROM levels"), 2);
    EXPECT_GE(db.getDataCount("SELECT * FROM shows"), 95);
    EXPECT_TRUE(read(device + "database.db.damaged") == damaged);
}

// Such a file can come with a restored backup.
TEST_F(SQLiteManagerTest, AForeignFileBringsOnlyTablesAndRows) {
    db._closeDB();
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open((device + "database.db").c_str(), &other), 0);
    // Adds a table with a quote in its name, a trigger that refuses inserts into shows, and a
    // view. The last statement appends a second CREATE to the stored text of shows, which would
    // run if that text were executed as it stands.
    ASSERT_EQ(sqlite3_exec(other, R"(
        CREATE TABLE "a "" b" (id);
        INSERT INTO "a "" b" VALUES (1);
        CREATE TRIGGER refusal AFTER INSERT ON shows BEGIN SELECT RAISE(ABORT, 'refused'); END;
        CREATE VIEW refused AS SELECT * FROM shows;
        PRAGMA writable_schema = ON;
        UPDATE sqlite_master SET sql = sql || '; CREATE TABLE hidden (id)' WHERE name = 'shows';)",
                           nullptr, nullptr, nullptr),
              0);
    sqlite3_close(other);
    ASSERT_EQ(db.initDefaultDB(), 0);
    // The trigger would have refused this row.
    EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (1)"), 0);
    EXPECT_EQ(db.getDataCount("SELECT * FROM refused"), -1);

    // The same holds for the database that takes the place of a damaged one.
    db._closeDB();
    std::string damaged = read(device + "database.db");
    // Overwrites only the second page, which holds shows. The schema in the first page and the
    // other table remain readable.
    std::fill_n(damaged.begin() + 4096, 4096, 'x');
    write("device/database.db", damaged);
    ASSERT_EQ(db.initDefaultDB(), 0);
    EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (2)"), SQLITE_CORRUPT);
    EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (2)"), 0);
    EXPECT_EQ(db.getDataCount("SELECT * FROM \"a \"\" b\""), 1);
    // Just the two tables are left: no trigger, no view and no table called hidden.
    EXPECT_EQ(db.getDataCount("SELECT * FROM sqlite_master"), 2);
}

// What an app creates itself must still be there after a restart.
TEST_F(SQLiteManagerTest, WhatAnAppHasCreatedStays) {
    for (const char* const part : {
             "CREATE TABLE other (id INTEGER PRIMARY KEY AUTOINCREMENT, name VARCHAR(20) NOT NULL UNIQUE)",
             "CREATE TABLE other (id DEFAULT (lower(hex(randomblob(16)))), age CHECK (age > 0))",
             "CREATE TABLE other (name PRIMARY KEY, length AS (length(name))) WITHOUT ROWID",
             "CREATE INDEX other ON shows (lower(platform))",
             "CREATE UNIQUE INDEX other ON shows (platform) WHERE worth IN (1, 2)",
         }) {
        SCOPED_TRACE(part);
        ASSERT_EQ(db.insertData(part), 0);
        db._closeDB();
        ASSERT_EQ(db.initDefaultDB(), 0);
        // sqlite_master keeps the text of the CREATE statement, so an equal text means that
        // constraints, expressions and options have survived the reopening.
        EXPECT_EQ(db.selectWithValues("SELECT sql FROM sqlite_master WHERE name = 'other'"),
                  (std::vector<SQLiteManager::Row>{{part}}));
        // Each part uses the same name, so it has to be free for the next one.
        db.deleteTable(db.tableIsExist("other") ? "DROP TABLE other" : "DROP INDEX other", "");
    }
}

// An imported save brings the database of another device, whose journal may hold its latest rows.
TEST_F(SQLiteManagerTest, StatementsRunInTheFileThatHasTakenTheDatabasesPlace) {
    namespace fs = std::filesystem;
    db.insertData("INSERT INTO shows (id) VALUES (1), (2)");
    // Copied while the database is open, so the newest rows may be only in the journal that is
    // copied along.
    fs::copy(device, root + "imported");
    db.insertData("DELETE FROM shows");
    db.createTable("CREATE TABLE newer (id)", "");
    // The folders change places under an open connection, which would otherwise go on writing to
    // the dropped file.
    fs::rename(device, root + "dropped");
    fs::rename(root + "imported", device);
    fs::remove_all(root + "dropped");

    EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (3)"), 0);
    // This table was created after the copy and is not in the imported file, so the manager has to
    // create it there.
    EXPECT_EQ(db.insertData("INSERT INTO newer VALUES (1)"), 0);
    // A second manager opens the file by its path. It sees the two imported rows and the new one,
    // so the deletion went away with the dropped file.
    EXPECT_EQ(SQLiteManager().getDataCount("SELECT * FROM shows"), 3);
}

TEST_F(SQLiteManagerTest, TheTablesOutliveADamagedSchema) {
    ASSERT_EQ(db.initDefaultDB(), 0);
    // Nothing in the file is readable any more, but the manager has not been closed and can still
    // supply the tables. After _closeDB, as in the test with the journal, shows is gone.
    write("device/database.db", std::string(10'000, 'x'));
    EXPECT_EQ(db.initDefaultDB(), 0);
    EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (1)"), 0);
}

TEST_F(SQLiteManagerTest, ADamagedFileThatCannotBeSetAsideStaysAndIsReported) {
    db._closeDB();
    const std::string damaged(10'000, 'x');
    write("device/database.db", damaged);
    // A folder with something in it takes the name that the damaged file would get, so the
    // renaming fails.
    write("device/database.db.damaged/file", "in the way");
    const LogCapture log;
    EXPECT_EQ(db.initDefaultDB(), SQLITE_NOTADB);
    // The file must not be deleted or overwritten when it cannot be kept under another name.
    EXPECT_TRUE(read(device + "database.db") == damaged);
    EXPECT_THAT(log.lines(), testing::ElementsAre(testing::HasSubstr("cannot be opened")));
}

TEST_F(SQLiteManagerTest, AFileThatAnotherProcessLocksIsNotDamaged) {
    db.insertData("INSERT INTO shows (id) VALUES (1)");
    db._closeDB();
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open((device + "database.db").c_str(), &other), 0);
    // With a journal of this kind, others could still read during a plain transaction. The
    // exclusive locking mode shuts them out too.
    ASSERT_EQ(
        sqlite3_exec(other, "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE", nullptr, nullptr, nullptr),
        0);
    const LogCapture log;
    // A lock must be reported as such. Taken for damage, it would cost the player a good file.
    EXPECT_EQ(db.initDefaultDB(), SQLITE_BUSY);
    sqlite3_close(other);
    EXPECT_EQ(db.initDefaultDB(), 0);
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows"), 1);
}

TEST_F(SQLiteManagerTest, WaitsALittleForAnotherWriterAndThenSaysWhatIsLost) {
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open((device + "database.db").c_str(), &other), 0);
    // Takes only the write lock, so readers are not held up.
    ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), 0);
    const LogCapture log;
    const auto begin = std::chrono::steady_clock::now();
    EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (1)"), SQLITE_BUSY);
    // The manager waits for the lock before it gives up, at least a tenth of a second.
    EXPECT_GE(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(100));
    EXPECT_THAT(log.text(), testing::HasSubstr("locked"));
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows"), 0) << "reading goes on";

    sqlite3_exec(other, "COMMIT", nullptr, nullptr, nullptr);
    sqlite3_close(other);
    EXPECT_EQ(db.insertData("INSERT INTO shows (id) VALUES (1)"), 0);
}

TEST_F(SQLiteManagerTest, AFullDiskTakesNoRowThatWasStored) {
    const std::string text(900, 'x');
    const LogCapture log;
    int stored = 0, refused = 0;
    // The room grows by an uneven amount, so the disk fills up at many different points of the
    // work, from the opening to the last row.
    for (size_t room = 0; room < 300'000; room += 7'001) {
        SCOPED_TRACE(room);
        {
            // The limit holds until the end of this block.
            const FullDisk disk(room);
            db.initDefaultDB();
            for (int i = 0; i < 20; i++) {
                const bool taken =
                    db.executeWithValues("INSERT INTO shows (platform) VALUES (?)", {text}) == 0;
                ++(taken ? stored : refused);
            }
            // Rows reported as stored are there and refused ones are not, even while the disk is
            // full.
            ASSERT_EQ(db.getDataCount("SELECT * FROM shows"), stored);
        }
        // There is room again, before and after a restart.
        for (int launch = 0; launch < 2; launch++) {
            // The first pass uses the connection that has seen the full disk, the second one the
            // database reopened at the end of the first.
            ASSERT_EQ(db.executeWithValues("INSERT INTO shows (platform) VALUES (?)", {text}), 0);
            ASSERT_EQ(db.getDataCount("SELECT * FROM shows"), ++stored);
            ASSERT_EQ(db.initDefaultDB(), 0);
        }
    }
    // Without a refusal the limits would never have taken hold, and the test would prove nothing.
    EXPECT_GT(refused, 0);
    // A full disk must not pass for damage, which would set the file aside.
    EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("damaged")));
}

TEST_F(SQLiteManagerTest, WithoutAFolderEveryOperationFails) {
    files.setOriginWritablePath(root + "missing");
    // Opening anew gives up the working connection from SetUp, so the statements below fail
    // instead of reaching the old file.
    EXPECT_NE(db.initDefaultDB(), 0);
    EXPECT_NE(db.insertData("INSERT INTO shows (id) VALUES (2)"), 0);
    EXPECT_FALSE(db.tableIsExist("shows"));
    EXPECT_EQ(db.getDataCount("SELECT * FROM shows"), -1);
}

}  // namespace
