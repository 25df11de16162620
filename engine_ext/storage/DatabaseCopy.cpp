#include "engine_ext/storage/DatabaseCopy.h"

#include <sqlite3.h>

#include <filesystem>
#include <vector>

#include "engine/base/Strings.h"
#include "engine_ext/storage/SQLiteManager.h"

namespace fs = std::filesystem;

namespace {

/// The tables of an imported database, with the statements that create and fill them.
constexpr const char* tableQuery = R"(
    WITH columns AS (
        SELECT t.name AS "table", group_concat(printf('"%w"', c.name)) AS names,
               group_concat(printf('"%w" "%w"', c.name, c.type)) AS types
        FROM pragma_table_list AS t, pragma_table_xinfo(t.name, t.schema) AS c
        WHERE t.schema = 'imported' AND t.type = 'table' AND c.hidden = 0 GROUP BY t.name),
    own AS (
        SELECT m.name AS "table", m.sql, group_concat(printf('"%w"', c.name)) AS names
        FROM own.sqlite_master AS m, pragma_table_xinfo(m.name, 'own') AS c
        WHERE m.type = 'table' AND c.hidden = 0 GROUP BY m.name)
    SELECT ifnull(own.sql, printf('CREATE TABLE "%w" (%s)', columns."table", types)),
           printf('SELECT %s FROM imported."%w" NOT INDEXED', columns.names, columns."table"),
           printf('main."%w" (%s)', columns."table", columns.names)
    FROM columns LEFT JOIN own USING ("table", names) WHERE columns."table" NOT LIKE 'sqlite\_%' ESCAPE '\')";

void run(sqlite3* database, const std::string& sql) {
    sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr);
}

/// Attaches a file as `name`, or an empty database if there is none.
void attach(sqlite3* database, const std::string& path, const char* name) {
    std::error_code error;
    char* const sql =
        sqlite3_mprintf("ATTACH %Q AS %s", fs::exists(path, error) ? path.c_str() : ":memory:", name);
    run(database, sql);
    sqlite3_free(sql);
}

struct Table {
    std::string creation;
    std::string rows;
    std::string target;
};

std::vector<Table> findTables(sqlite3* database) {
    std::vector<Table> tables;
    const auto append = [](void* list, int, char** texts, char**) {
        static_cast<std::vector<Table>*>(list)->push_back({texts[0], texts[1], texts[2]});
        return 0;
    };
    sqlite3_exec(database, tableQuery, append, &tables, nullptr);
    return tables;
}

void removeDatabase(const std::string& path) {
    std::error_code error;
    for (const char* const suffix : {"", "-wal", "-shm", "-journal"})
        fs::remove(path + suffix, error);
}

}  // namespace

void copyReadableRows(sqlite3* database, const std::string& rows, const std::string& target) {
    const auto countRow = [](void* count, int, char**, char**) {
        ++*static_cast<int*>(count);
        return 0;
    };
    for (const char* const order : {"", " ORDER BY rowid DESC"}) {
        int readable = 0;
        const int code = sqlite3_exec(database, (rows + order).c_str(), countRow, &readable, nullptr);
        run(database, engine::format("INSERT OR IGNORE INTO %s %s%s LIMIT %d", target.c_str(), rows.c_str(),
                                     order, readable));
        if (code == SQLITE_OK)
            break;
    }
}

bool keepOnlyRows(const std::string& imported, const std::string& own) {
    std::error_code error;
    if (!fs::exists(imported, error))
        return true;
    const std::string copy = imported + ".copy";
    removeDatabase(copy);
    sqlite3* database = nullptr;
    sqlite3_open(copy.c_str(), &database);
    sqlite3_limit(database, SQLITE_LIMIT_LENGTH, SQLiteManager::longestValue);
    attach(database, imported, "imported");
    attach(database, own, "own");
    run(database, "BEGIN");
    for (const Table& table : findTables(database)) {
        run(database, table.creation);
        copyReadableRows(database, table.rows, table.target);
    }
    const bool isCopied = sqlite3_exec(database, "COMMIT", nullptr, nullptr, nullptr) == SQLITE_OK;
    sqlite3_close(database);
    removeDatabase(isCopied ? imported : copy);
    if (isCopied)
        fs::rename(copy, imported, error);
    return isCopied && !error;
}
