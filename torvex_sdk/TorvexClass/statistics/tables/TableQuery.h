#pragma once

#include <string>
#include <vector>

#include "engine_ext/storage/SQLiteManager.h"

/// Return the first number of the query's only row, or 0 if it is NULL. If the query fails, queryInt()
/// returns `onError` and queryFloat() 0.
int queryInt(const std::string& sql, const std::vector<SQLiteManager::Value>& values = {}, int onError = 0);
float queryFloat(const std::string& sql, const std::vector<SQLiteManager::Value>& values = {});
