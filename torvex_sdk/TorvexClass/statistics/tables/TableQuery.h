#pragma once

#include <string>
#include <vector>

#include "engine_ext/storage/SQLiteManager.h"

/// Return the first number of the query's only row, or 0 if it is NULL. They return `onError` if the query
/// fails.
int queryInt(const std::string& sql, const std::vector<SQLiteManager::Value>& values = {}, int onError = 0);
float queryFloat(const std::string& sql, const std::vector<SQLiteManager::Value>& values = {});
