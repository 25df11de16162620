#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

/// The game's only database, "database.db" in the writable folder, or in memory if there is none. SQL is run
/// exactly as given, so untrusted input must be passed as bound values (see executeWithValues()). While
/// another process writes, a statement waits for a moment before it fails. One that finds the file damaged
/// fails as well, and then a new database begins with the same tables and with all rows that can be read; the
/// file is renamed to "database.db.damaged", which replaces an earlier one. Triggers and views do nothing,
/// since the file may come from a foreign backup. If another file takes the database's place while it is
/// open, as when a save is imported, the next statement runs in that one, which first gets the tables that it
/// lacks. Main thread only.
class SQLiteManager {
public:
    /// Returns the singleton. The database is opened on first use and closed at process exit.
    static SQLiteManager* getInstance();

    /// Public for tests; the game uses getInstance().
    SQLiteManager();
    SQLiteManager(const SQLiteManager&) = delete;
    ~SQLiteManager();

    /// Closes and reopens the database, rolling back any open transaction. If the file is too damaged to be
    /// opened, it is replaced in the same way, but without any tables unless the database was open before.
    /// Returns 0 on success.
    int initDefaultDB();
    void _closeDB();

    /// These return the message of the last failed statement, and the result code of the last statement that
    /// ran (0 on success). executeSQLWithRetry() does not record its statement's result in them.
    std::string getErrorMsg() const { return errorMessage_; }
    int32_t getErrorCode() const { return errorCode_; }

    // ---- Statements. Each returns its result code, 0 on success. A `name` passed with `sql` is ignored.

    int createTable(const std::string& sql, const std::string& name);
    int deleteTable(const std::string& sql, const std::string& name);
    int insertData(const std::string& sql);
    int updateData(const std::string& sql);
    int deleteData(const std::string& sql);
    int createIndex(const std::string& index, const std::string& table, const std::string& columns);
    int alterTableName(const std::string& oldName, const std::string& newName);

    /// Called for each row with the values and names of its columns. A NULL value is passed as a null
    /// pointer. Returning anything but 0 aborts the query with an error.
    using RowCallback = int (*)(void* userData, int columns, char** texts, char** names);
    int getDataInfo(const std::string& sql, RowCallback onRow, void* userData);

    /// A value to bind: NULL, a number or a string.
    using Value = std::variant<std::monostate, int64_t, double, std::string>;
    /// Runs one statement, binding `values` to its "?" parameters in order. Parameters without a value are
    /// bound to NULL.
    int executeWithValues(const std::string& sql, const std::vector<Value>& values);
    using Row = std::vector<Value>;
    /// Runs a query in the same way and returns its rows, or nullopt on error.
    std::optional<std::vector<Row>> selectWithValues(const std::string& sql,
                                                     const std::vector<Value>& values = {});

    /// Runs the statement and, if it fails, retries up to `retries` times, reopening the database before each
    /// retry. Returns whether it succeeded.
    bool executeSQLWithRetry(const std::string& sql, const std::string& tag1, const std::string& tag2,
                             int retries);

    // ---- Queries. The existence checks return false on error.

    bool tableIsExist(const std::string& name);
    bool indexIsExist(const std::string& name);
    bool tableColumnIsExist(const std::string& table, const std::string& column);
    /// Returns the number of rows that the query produces, or -1 on error.
    int getDataCount(const std::string& sql);
    /// These return the number at the start of the last row's first column, or 0 if there is none.
    int getOneLineOneInt(const std::string& sql);
    float getOneLineOneFloat(const std::string& sql);

private:
    int open(const std::string& path, const std::vector<std::string>& settings = {});
    bool setAside(const std::string& path);
    std::vector<std::string> describeTables() const;
    int replace(const std::string& path, const std::vector<std::string>& tables);
    void replaceIfDamaged(int code);
    void openSuccessor();
    int keepResult(int code);
    bool isInSchema(const char* type, const std::string& name);
    std::string firstColumnOfLastRow(const std::string& sql);

    sqlite3* db_ = nullptr;
    std::string errorMessage_;
    int32_t errorCode_ = 0;
};
