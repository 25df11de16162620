#include "engine_ext/storage/DatabaseCopy.h"

#include <sqlite3.h>

#include <string>

#include "engine/base/Strings.h"

namespace {

/// The names of the tables in quotation marks, without those that SQLite or a module of it creates itself.
constexpr const char* namesQuery = R"(
    SELECT printf('"%w"', name), name FROM damaged.sqlite_master
    WHERE type = 'table' AND rootpage > 0 AND name NOT LIKE 'sqlite\_%' ESCAPE '\')";

/// The columns that a table stores, first alone and then as they are declared.
constexpr const char* columnsQuery = R"(
    WITH columns AS (SELECT printf('"%%w"', name) AS name, printf('"%%w"', type) AS type, "notnull", pk
                     FROM pragma_table_xinfo(%Q, 'damaged') WHERE hidden = 0)
    SELECT group_concat(name),
           group_concat(name || ' ' || type || iif("notnull", ' NOT NULL', '')) ||
               ifnull(', PRIMARY KEY (' || group_concat(iif(pk, name, NULL)) || ')', '')
    FROM columns)";

/// Copies the rows of a query into the table `target`. They are read from both ends, so that one damaged page
/// costs only its own rows.
void copyRows(sqlite3* database, const std::string& query, const std::string& target) {
    for (const char* const order : {"ASC", "DESC"}) {
        const std::string rows = engine::format("%s ORDER BY rowid %s", query.c_str(), order);
        int readable = 0;
        const int code = sqlite3_exec(database, rows.c_str(), countRow, &readable, nullptr);
        const std::string copy =
            engine::format("INSERT OR IGNORE INTO %s %s LIMIT %d", target.c_str(), rows.c_str(), readable);
        sqlite3_exec(database, copy.c_str(), nullptr, nullptr, nullptr);
        if (code == SQLITE_OK)
            break;
    }
}

int copyTable(void* userData, int, char** names, char**) {
    sqlite3* const database = static_cast<sqlite3*>(userData);
    const std::string table = names[0];
    struct Columns {
        std::string names, declarations;
    } columns;
    const auto keep = [](void* result, int, char** texts, char**) {
        if (texts[0] && texts[1])
            *static_cast<Columns*>(result) = {texts[0], texts[1]};
        return 0;
    };
    char* const query = sqlite3_mprintf(columnsQuery, names[1]);
    sqlite3_exec(database, query, keep, &columns, nullptr);
    sqlite3_free(query);

    const std::string creation = engine::format("CREATE TABLE IF NOT EXISTS main.%s (%s)", table.c_str(),
                                                columns.declarations.c_str());
    sqlite3_exec(database, creation.c_str(), nullptr, nullptr, nullptr);
    // An index of the file may compute something.
    copyRows(database, "SELECT " + columns.names + " FROM damaged." + table + " NOT INDEXED",
             "main." + table + " (" + columns.names + ")");
    return 0;
}

}  // namespace

int countRow(void* count, int /*columns*/, char** /*texts*/, char** /*names*/) {
    ++*static_cast<int*>(count);
    return 0;
}

void copyReadableTables(sqlite3* database) {
    sqlite3_exec(database, namesQuery, copyTable, database, nullptr);
}
