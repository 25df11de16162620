#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

/// The program's one database, "database.db" in the writable folder. Statements are run as they are given:
/// what comes from outside belongs into bound values. Main thread only.
class SQLiteManager {
public:
    /// Opened on first use, and closed at process exit.
    static SQLiteManager* getInstance();

    /// The program uses getInstance(); this is for tests.
    SQLiteManager();
    SQLiteManager(const SQLiteManager&) = delete;
    ~SQLiteManager();

    /// Closes the database and opens it again. Answers 0 on success; an open transaction is lost.
    int initDefaultDB();
    void _closeDB();

    /// The message of the last statement that failed, and the code of the last one that ran: 0 on success.
    /// Both cover every operation but executeSQLWithRetry().
    std::string getErrorMsg() const { return errorMessage_; }
    int32_t getErrorCode() const { return errorCode_; }

    // ---- Statements. Each answers its result code, 0 on success. The names beside a statement are not used.

    int createTable(const std::string& sql, const std::string& name);
    int deleteTable(const std::string& sql, const std::string& name);
    int insertData(const std::string& sql);
    int updateData(const std::string& sql);
    int deleteData(const std::string& sql);
    int createIndex(const std::string& index, const std::string& table, const std::string& columns);
    int alterTableName(const std::string& oldName, const std::string& newName);

    /// Called for every row with the texts and names of its columns; a text is null for NULL. An answer other
    /// than 0 ends the query with an error.
    using RowCallback = int (*)(void* userData, int columns, char** texts, char** names);
    int getDataInfo(const std::string& sql, RowCallback onRow, void* userData);

    /// NULL, a number or a text.
    using Value = std::variant<std::monostate, int64_t, double, std::string>;
    /// One statement whose "?" stand for the values, in their order. Values that it lacks are NULL.
    int executeWithValues(const std::string& sql, const std::vector<Value>& values);

    /// Whether the statement succeeded, with up to `retries` more attempts, each on a database opened anew.
    bool executeSQLWithRetry(const std::string& sql, const std::string& tag1, const std::string& tag2,
                             int retries);

    // ---- Questions. An error counts as absent.

    bool tableIsExist(const std::string& name);
    bool indexIsExist(const std::string& name);
    bool tableColumnIsExist(const std::string& table, const std::string& column);
    /// How many rows the query gives; -1 on error.
    int getDataCount(const std::string& sql);
    /// The number that the last row's first column begins with, or 0.
    int getOneLineOneInt(const std::string& sql);
    float getOneLineOneFloat(const std::string& sql);

private:
    int keepResult(int code);
    bool isInSchema(const char* type, const std::string& name);
    std::string firstColumnOfLastRow(const std::string& sql);

    sqlite3* db_ = nullptr;
    std::string errorMessage_;
    int32_t errorCode_ = 0;
};
