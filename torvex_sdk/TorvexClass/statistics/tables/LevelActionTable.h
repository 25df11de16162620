#pragma once

#include <string>
#include <vector>

#include "engine_ext/storage/SQLiteManager.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"

/// How LevelActionStatistics stores its rows. What the table does not take is kept as a list in the settings
/// store.

/// Creates the table, or brings one of the old layout to the current one.
void prepareLevelActionTable();
/// Creates the table anew, without rows.
void recreateLevelActionTable();
/// Moves what was kept to the table, unless that has the attempt already. One that has ended replaces one
/// that was still running. What the table does not take stays kept.
void recoverLevelActions();

/// Writes a row, which replaces one with the same start. Keeps the attempt if that fails.
void storeLevelAction(const LevelAction& action);
void keepLevelAction(const LevelAction& action);

/// Returns the rows that `clauses`, the part of a query after the table's name, selects. Returns none if the
/// query fails.
std::vector<LevelAction> readLevelActions(const std::string& clauses,
                                          const std::vector<SQLiteManager::Value>& values);
