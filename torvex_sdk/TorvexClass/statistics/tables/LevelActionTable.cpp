#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionTable.h"

#include "engine/base/Strings.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TableQuery.h"
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

constexpr const char* table = "level_action";
/// The table that replaces one of the old layout.
constexpr const char* newTable = "level_actionNew";

constexpr const char* keptKey = "LevelActionStatistics_Temp_LevelAction_Data";
/// If the database takes nothing at all, the list must not grow for good.
constexpr size_t maxKept = 50;

int createLevelActionTable(const std::string& name) {
    return SQLiteManager::getInstance()->createTable(
        "CREATE TABLE " + name +
            " (start_time INTEGER PRIMARY KEY UNIQUE ON CONFLICT ROLLBACK NOT NULL ON CONFLICT ROLLBACK, "
            "end_time INTEGER NOT NULL, level_type INTEGER NOT NULL, level_id INTEGER NOT NULL, "
            "end_state INTEGER NOT NULL, play_time INTEGER NOT NULL);",
        name);
}

void dropTable(const std::string& name) {
    SQLiteManager::getInstance()->deleteTable("DROP TABLE IF EXISTS " + name, name);
}

/// Returns whether the table has taken the row.
bool insert(const std::string& name, const LevelAction& action) {
    return SQLiteManager::getInstance()->executeWithValues(
               "INSERT OR REPLACE INTO " + name + " VALUES (?, ?, ?, ?, ?, ?);",
               {int64_t{action.startTime}, int64_t{action.endTime}, int64_t{action.levelType},
                int64_t{action.levelId}, int64_t{action.endState}, int64_t{action.playTime}}) == 0;
}

/// Reads what the old layout calls a level: "2_15" is level 15 of type 2, and "15" has no type.
void readOldLevel(const std::string& text, LevelAction* action) {
    const std::vector<std::string> numbers = engine::split(text, '_');
    action->levelType = numbers.size() > 1 ? string2Int(numbers[0]) : 0;
    action->levelId = string2Int(numbers.size() > 1 ? numbers[1] : numbers[0]);
}

// ---- The list of what was kept

Json readKept() {
    Json list;
    parseJsonText(engine::SettingsStore::getInstance()->getStringForKey(keptKey), &list);
    return list.is_array() ? list : Json::array();
}

void writeKept(const Json& list) {
    engine::SettingsStore::getInstance()->setStringForKey(keptKey, compactJsonText(list));
}

LevelAction readKeptAction(const Json& entry) {
    LevelAction action{.levelType = jsonInt(entry, "level_type"),
                       .levelId = jsonInt(entry, "level_id"),
                       .startTime = jsonInt(entry, "start_time"),
                       .endTime = jsonInt(entry, "end_time"),
                       .endState = jsonInt(entry, "end_state"),
                       .playTime = jsonInt(entry, "play_time")};
    if (jsonAt(entry, "level_type").is_null())
        readOldLevel(jsonString(entry, "level_id"), &action);
    return action;
}

// ---- Rows

int toInt(const SQLiteManager::Value& value) {
    const auto* const number = std::get_if<int64_t>(&value);
    return number ? static_cast<int>(*number) : 0;
}

/// Replaces a table of the old layout, in which the third column names the level, with a new one that has its
/// last ten rows.
void upgradeLayout() {
    SQLiteManager* const database = SQLiteManager::getInstance();
    dropTable(newTable);
    if (createLevelActionTable(newTable) != 0)
        return;
    const auto rows = database->selectWithValues(
        "SELECT * FROM level_action WHERE end_state != 0 ORDER BY start_time DESC LIMIT 10;");
    for (const SQLiteManager::Row& row : rows.value_or(std::vector<SQLiteManager::Row>())) {
        LevelAction action{.startTime = toInt(row[0]),
                           .endTime = toInt(row[1]),
                           .endState = toInt(row[3]),
                           .playTime = toInt(row[4])};
        if (const auto* const level = std::get_if<std::string>(&row[2]))
            readOldLevel(*level, &action);
        if (!insert(newTable, action))
            keepLevelAction(action);
    }
    dropTable(table);
    database->alterTableName(newTable, table);
}

}  // namespace

void prepareLevelActionTable() {
    SQLiteManager* const database = SQLiteManager::getInstance();
    if (!database->tableIsExist(table)) {
        // An upgrade that was interrupted may have dropped the old table already.
        if (database->tableIsExist(newTable))
            database->alterTableName(newTable, table);
        else
            createLevelActionTable(table);
    } else if (!database->tableColumnIsExist(table, "level_type")) {
        upgradeLayout();
    }
    if (!database->indexIsExist("level_action_end_state"))
        database->createIndex("level_action_end_state", table, "end_state");
}

void recreateLevelActionTable() {
    dropTable(table);
    prepareLevelActionTable();
}

void recoverLevelActions() {
    const Json kept = readKept();
    Json rest = Json::array();
    // Each refusal may take a while, and the game is starting.
    bool isRefused = false;
    for (const Json& entry : kept) {
        const LevelAction action = readKeptAction(entry);
        if (action.startTime <= 0)
            continue;  // It is damaged, and would count as played since 1970.
        constexpr int unknown = -1;
        const int leastState = action.endState > LEVEL_STATE_START ? LEVEL_STATE_FINISH : 0;
        const int rows =
            queryInt("SELECT COUNT(*) FROM level_action WHERE start_time = ? AND end_state >= ?;",
                     {int64_t{action.startTime}, int64_t{leastState}}, unknown);
        isRefused = isRefused || rows == unknown || (rows == 0 && !insert(table, action));
        if (isRefused)
            rest.push_back(entry);
    }
    if (rest.size() != kept.size())
        writeKept(rest);
}

void storeLevelAction(const LevelAction& action) {
    if (!insert(table, action))
        keepLevelAction(action);
}

void keepLevelAction(const LevelAction& action) {
    Json list = readKept();
    if (list.size() >= maxKept)
        list.erase(list.begin());
    list.push_back({{"start_time", action.startTime},
                    {"end_time", action.endTime},
                    {"level_type", action.levelType},
                    {"level_id", action.levelId},
                    {"end_state", action.endState},
                    {"play_time", action.playTime}});
    writeKept(list);
}

std::vector<LevelAction> readLevelActions(const std::string& clauses,
                                          const std::vector<SQLiteManager::Value>& values) {
    std::vector<LevelAction> actions;
    // The columns are named because a table whose upgrade has failed has others.
    const auto rows = SQLiteManager::getInstance()->selectWithValues(
        "SELECT start_time, end_time, level_type, level_id, end_state, play_time FROM level_action " +
            clauses,
        values);
    for (const SQLiteManager::Row& row : rows.value_or(std::vector<SQLiteManager::Row>())) {
        actions.push_back({.levelType = toInt(row[2]),
                           .levelId = toInt(row[3]),
                           .startTime = toInt(row[0]),
                           .endTime = toInt(row[1]),
                           .endState = toInt(row[4]),
                           .playTime = toInt(row[5])});
    }
    return actions;
}
