#include "engine_ext/storage/SQLiteManager.h"

#include <sqlite3.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <limits>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"

namespace {

/// How long a statement waits for another process that is writing. Statements run on the main thread, but
/// those that write do so when a level or an ad begins or ends, where such a pause goes unnoticed.
constexpr int longestWaitMilliseconds = 200;

constexpr const char* damagedSuffix = ".damaged";

int bindValue(sqlite3_stmt* statement, int position, const SQLiteManager::Value& value) {
    if (const auto* integer = std::get_if<int64_t>(&value))
        return sqlite3_bind_int64(statement, position, *integer);
    if (const auto* real = std::get_if<double>(&value))
        return sqlite3_bind_double(statement, position, *real);
    if (const auto* text = std::get_if<std::string>(&value))
        return sqlite3_bind_text(statement, position, text->data(), static_cast<int>(text->size()),
                                 SQLITE_TRANSIENT);
    return sqlite3_bind_null(statement, position);
}

SQLiteManager::Value readColumn(sqlite3_stmt* statement, int column) {
    switch (sqlite3_column_type(statement, column)) {
        case SQLITE_NULL:
            return {};
        case SQLITE_INTEGER:
            return int64_t{sqlite3_column_int64(statement, column)};
        case SQLITE_FLOAT:
            return sqlite3_column_double(statement, column);
        default:
            const void* const bytes = sqlite3_column_blob(statement, column);
            const int length = sqlite3_column_bytes(statement, column);
            return std::string(static_cast<const char*>(bytes), static_cast<size_t>(length));
    }
}

std::string databasePath() {
    const std::string folder = engine::FileUtils::getInstance()->getWritablePath();
    return folder.empty() ? ":memory:" : folder + "database.db";
}

bool isDamage(int code) {
    return code == SQLITE_NOTADB || code == SQLITE_CORRUPT;
}

/// Returns whether the file that the database was opened from is no longer found under its name.
bool hasMoved(sqlite3* db) {
    int moved = 0;
    if (db)
        sqlite3_file_control(db, nullptr, SQLITE_FCNTL_HAS_MOVED, &moved);
    return moved != 0;
}

/// Runs the first statement of a text from a file, whose author may have added others.
void runFirstStatement(sqlite3* db, const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(db, sql.c_str(), -1, &statement, nullptr) == SQLITE_OK)
        sqlite3_step(statement);
    sqlite3_finalize(statement);
}

/// Adds 1 to an int for each row.
int countRow(void* count, int, char**, char**) {
    ++*static_cast<int*>(count);
    return 0;
}

/// Copies what can be read of a table in the attached database "damaged". It is read from both ends, so that
/// one damaged page costs only its own rows. The row has the table's name and the list of its columns without
/// the computed ones, all in quotation marks.
int copyRows(void* database, int, char** names, char**) {
    sqlite3* const db = static_cast<sqlite3*>(database);
    for (const char* const order : {"ASC", "DESC"}) {
        const std::string rows =
            engine::format("SELECT %s FROM damaged.%s ORDER BY rowid %s", names[1], names[0], order);
        int readable = 0;
        const int code = sqlite3_exec(db, rows.c_str(), countRow, &readable, nullptr);
        const std::string copy = engine::format("INSERT OR IGNORE INTO main.%s (%s) %s LIMIT %d", names[0],
                                                names[1], rows.c_str(), readable);
        sqlite3_exec(db, copy.c_str(), nullptr, nullptr, nullptr);
        if (code == SQLITE_OK)
            break;
    }
    return 0;
}

}  // namespace

SQLiteManager* SQLiteManager::getInstance() {
    static SQLiteManager instance;
    return &instance;
}

SQLiteManager::SQLiteManager() {
    initDefaultDB();
}

SQLiteManager::~SQLiteManager() {
    _closeDB();
}

int SQLiteManager::initDefaultDB() {
    const std::string path = databasePath();
    const std::vector<std::string> tables = describeTables();
    int code = hasMoved(db_) ? open(path, tables) : open(path);
    if (code == SQLITE_IOERR) {
        // The disk may have no room for the file in which several processes share the log's index. A process
        // that is alone keeps it in memory, and can read what was stored.
        code = open(path, {"PRAGMA locking_mode = EXCLUSIVE;"});
    }
    if (isDamage(code))
        code = replace(path, tables);
    if (code != SQLITE_OK)
        engine::log("SQLiteManager: %s cannot be opened: %s", path.c_str(), sqlite3_errmsg(db_));
    return code;
}

/// Closes the database and renames it and its journals, so that the next one starts without them. If that
/// fails, all stays as it is, and the result is false.
bool SQLiteManager::setAside(const std::string& path) {
    // Otherwise the journal would be written into the damaged file and deleted.
    sqlite3_db_config(db_, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    _closeDB();
    const std::string copy = path + damagedSuffix;
    if (std::rename(path.c_str(), copy.c_str()) != 0)
        return false;
    engine::log("SQLiteManager: %s is damaged. It is now %s, and a new database begins.", path.c_str(),
                copy.c_str());
    for (const char* const suffix : {"-wal", "-shm", "-journal"}) {
        // An earlier copy may have had a journal that this one has not.
        std::remove((copy + suffix).c_str());
        std::rename((path + suffix).c_str(), (copy + suffix).c_str());
    }
    return true;
}

/// Returns the statements that create the tables and indexes of the open database, or none if there is no
/// database or they cannot be read.
std::vector<std::string> SQLiteManager::describeTables() const {
    std::vector<std::string> tables;
    const auto append = [](void* userData, int, char** texts, char**) {
        static_cast<std::vector<std::string>*>(userData)->emplace_back(texts[0]);
        return 0;
    };
    if (db_) {
        sqlite3_exec(db_,
                     "SELECT sql FROM sqlite_master WHERE sql NOT NULL AND name NOT LIKE 'sqlite_%' "
                     "AND type IN ('table', 'index')",
                     append, &tables, nullptr);
    }
    return tables;
}

/// Begins a new database with these tables, and with the rows of the damaged one that can be read. Returns
/// the result of opening it.
int SQLiteManager::replace(const std::string& path, const std::vector<std::string>& tables) {
    const bool isSetAside = setAside(path);
    const int code = open(path, tables);
    if (!isSetAside)
        return code;
    // Otherwise the damaged file's journal would be written into it.
    sqlite3_db_config(db_, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    char* const attach = sqlite3_mprintf("ATTACH %Q AS damaged", (path + damagedSuffix).c_str());
    sqlite3_exec(db_, attach, nullptr, nullptr, nullptr);
    sqlite3_free(attach);
    sqlite3_exec(db_,
                 "SELECT printf('\"%w\"', name), "
                 "(SELECT group_concat(printf('\"%w\"', name)) FROM pragma_table_info(tables.name)) "
                 "FROM main.sqlite_master AS tables "
                 "WHERE type = 'table' AND name NOT LIKE 'sqlite_%'",
                 copyRows, db_, nullptr);
    sqlite3_exec(db_, "DETACH damaged", nullptr, nullptr, nullptr);
    sqlite3_db_config(db_, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
    return code;
}

/// Replaces the database if a statement with this result has met damage. Otherwise every further one that
/// meets it would fail too, in this run of the game and in all later ones.
void SQLiteManager::replaceIfDamaged(int code) {
    if (!isDamage(code))
        return;
    const int32_t lastCode = errorCode_;
    replace(databasePath(), describeTables());
    errorCode_ = lastCode;
}

/// Opens the file that has taken the database's place, if there is one.
void SQLiteManager::openSuccessor() {
    if (hasMoved(db_))
        initDefaultDB();
}

/// Returns 0 only if the file's tables are known.
int SQLiteManager::open(const std::string& path, const std::vector<std::string>& settings) {
    _closeDB();
    errorCode_ = sqlite3_open(path.c_str(), &db_);
    if (errorCode_ != SQLITE_OK)
        return errorCode_;
    sqlite3_busy_timeout(db_, longestWaitMilliseconds);
    // The game has neither triggers nor views. A file from a restored backup may have some that never end.
    for (const int foreign : {SQLITE_DBCONFIG_ENABLE_TRIGGER, SQLITE_DBCONFIG_ENABLE_VIEW})
        sqlite3_db_config(db_, foreign, 0, nullptr);
    for (const std::string& setting : settings)
        runFirstStatement(db_, setting);
    sqlite3_exec(db_, "PRAGMA synchronous = NORMAL;", nullptr, nullptr, nullptr);
    sqlite3_exec(db_, "PRAGMA journal_mode=WAL;", nullptr, nullptr, nullptr);
    return sqlite3_exec(db_, "SELECT 1 FROM sqlite_master;", nullptr, nullptr, nullptr);
}

void SQLiteManager::_closeDB() {
    sqlite3_close(db_);
    db_ = nullptr;
}

int SQLiteManager::keepResult(int code) {
    if (code != SQLITE_OK) {
        errorMessage_ = sqlite3_errmsg(db_);
        // Statements that fail alike one after another are reported once.
        if (code != errorCode_)
            engine::log("SQLiteManager: a statement has failed: %s", errorMessage_.c_str());
    }
    errorCode_ = code;
    return code;
}

int SQLiteManager::getDataInfo(const std::string& sql, RowCallback onRow, void* userData) {
    openSuccessor();
    const int code = keepResult(sqlite3_exec(db_, sql.c_str(), onRow, userData, nullptr));
    replaceIfDamaged(code);
    return code;
}

int SQLiteManager::createTable(const std::string& sql, const std::string&) {
    return getDataInfo(sql, nullptr, nullptr);
}

int SQLiteManager::deleteTable(const std::string& sql, const std::string&) {
    return getDataInfo(sql, nullptr, nullptr);
}

int SQLiteManager::insertData(const std::string& sql) {
    return getDataInfo(sql, nullptr, nullptr);
}

int SQLiteManager::updateData(const std::string& sql) {
    return getDataInfo(sql, nullptr, nullptr);
}

int SQLiteManager::deleteData(const std::string& sql) {
    return getDataInfo(sql, nullptr, nullptr);
}

int SQLiteManager::createIndex(const std::string& index, const std::string& table,
                               const std::string& columns) {
    return getDataInfo(
        engine::format("CREATE INDEX %s ON %s(%s);", index.c_str(), table.c_str(), columns.c_str()), nullptr,
        nullptr);
}

int SQLiteManager::alterTableName(const std::string& oldName, const std::string& newName) {
    return getDataInfo(engine::format("ALTER TABLE %s RENAME TO %s", oldName.c_str(), newName.c_str()),
                       nullptr, nullptr);
}

int SQLiteManager::executeWithValues(const std::string& sql, const std::vector<Value>& values) {
    selectWithValues(sql, values);
    return errorCode_;
}

std::optional<std::vector<SQLiteManager::Row>> SQLiteManager::selectWithValues(
    const std::string& sql, const std::vector<Value>& values) {
    openSuccessor();
    std::vector<Row> rows;
    sqlite3_stmt* statement = nullptr;
    int code = sqlite3_prepare_v2(db_, sql.c_str(), -1, &statement, nullptr);
    for (size_t i = 0; i < values.size() && code == SQLITE_OK; i++)
        code = bindValue(statement, static_cast<int>(i) + 1, values[i]);
    if (code == SQLITE_OK) {
        while ((code = sqlite3_step(statement)) == SQLITE_ROW) {
            Row& row = rows.emplace_back();
            for (int column = 0; column < sqlite3_column_count(statement); column++)
                row.push_back(readColumn(statement, column));
        }
    }
    keepResult(code == SQLITE_DONE ? SQLITE_OK : code);
    sqlite3_finalize(statement);
    replaceIfDamaged(errorCode_);
    if (errorCode_ != SQLITE_OK)
        return std::nullopt;
    return rows;
}

bool SQLiteManager::executeSQLWithRetry(const std::string& sql, const std::string&, const std::string&,
                                        int retries) {
    openSuccessor();
    for (int attempt = 0; db_ && attempt <= retries; attempt++) {
        const int code = sqlite3_exec(db_, sql.c_str(), nullptr, nullptr, nullptr);
        if (code == SQLITE_OK)
            return true;
        replaceIfDamaged(code);
        if (attempt < retries)
            initDefaultDB();
    }
    return false;
}

bool SQLiteManager::isInSchema(const char* type, const std::string& name) {
    char* const sql = sqlite3_mprintf("select count(type) from sqlite_master where type='%q' and name ='%q'",
                                      type, name.c_str());
    const std::string count = firstColumnOfLastRow(sql);
    sqlite3_free(sql);
    return !count.empty() && !count.starts_with('0');
}

bool SQLiteManager::tableIsExist(const std::string& name) {
    return isInSchema("table", name);
}

bool SQLiteManager::indexIsExist(const std::string& name) {
    return isInSchema("index", name);
}

bool SQLiteManager::tableColumnIsExist(const std::string& table, const std::string& column) {
    if (!tableIsExist(table))
        return false;
    struct Search {
        const std::string& column;
        bool found;
    } search{column, false};
    const auto onRow = [](void* userData, int columns, char** texts, char**) {
        Search* const wanted = static_cast<Search*>(userData);
        wanted->found |= columns > 1 && texts[1] && wanted->column == texts[1];
        return 0;
    };
    char* const sql = sqlite3_mprintf("PRAGMA table_info(%Q)", table.c_str());
    getDataInfo(sql, onRow, &search);
    sqlite3_free(sql);
    return search.found;
}

int SQLiteManager::getDataCount(const std::string& sql) {
    int count = 0;
    return getDataInfo(sql, countRow, &count) == SQLITE_OK ? count : -1;
}

/// Returns "" if there are no rows, if the value is NULL, or on error.
std::string SQLiteManager::firstColumnOfLastRow(const std::string& sql) {
    std::string text;
    const auto onRow = [](void* userData, int, char** texts, char**) {
        *static_cast<std::string*>(userData) = texts[0] ? texts[0] : "";
        return 0;
    };
    return getDataInfo(sql, onRow, &text) == SQLITE_OK ? text : std::string();
}

int SQLiteManager::getOneLineOneInt(const std::string& sql) {
    using Limits = std::numeric_limits<int>;
    const long long number = std::strtoll(firstColumnOfLastRow(sql).c_str(), nullptr, 10);
    return static_cast<int>(std::clamp<long long>(number, Limits::min(), Limits::max()));
}

float SQLiteManager::getOneLineOneFloat(const std::string& sql) {
    return std::strtof(firstColumnOfLastRow(sql).c_str(), nullptr);
}
