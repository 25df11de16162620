#pragma once

struct sqlite3;

/// Adds 1 to the int that `count` points to. Counts the rows of a query, as the callback of sqlite3_exec().
int countRow(void* count, int columns, char** texts, char** names);

/// Copies the tables of the attached database "damaged" into the main one, with all rows that can be read.
/// Tables that the main one lacks are created with the same columns and keys, and without anything else that
/// the file's author has given them.
void copyReadableTables(sqlite3* database);
