#pragma once

#include <string>

struct sqlite3;

/// Copies the rows of a query like "SELECT * FROM other.levels" into the table `target`. If some cannot be
/// read, it copies those before and behind them.
void copyReadableRows(sqlite3* database, const std::string& rows, const std::string& target);

/// Replaces the database of an imported save by a copy that has only its tables and their rows. Whatever else
/// its author has put there, such as an index on an expression that takes minutes, would run with each
/// statement. Tables that the database `own` has, with the same columns, are created as they are there.
/// Returns false if there is a database, but no room for its copy. Any thread may call this.
bool keepOnlyRows(const std::string& imported, const std::string& own);
