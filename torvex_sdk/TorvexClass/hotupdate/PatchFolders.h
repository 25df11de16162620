#pragma once

#include <set>
#include <string>
#include <system_error>
#include <vector>

/// The files of patches. Any thread may call these functions.
namespace TXHotUpdate {

/// Returns whether a path that the server has sent names something inside the folder that it is appended to.
bool isInsideFolder(const std::string& path);

/// Returns the full path of something in a folder, which is the same text for all ways to write `path`. It
/// may begin with a slash.
std::string pathInFolder(const std::string& folder, const std::string& path);

/// Returns the full paths of the folders directly in a folder.
std::vector<std::string> foldersIn(const std::string& folder);

/// Removes what is directly in a folder, except what has one of these names.
void removeAllExcept(const std::set<std::string>& names, const std::string& folder);

/// Merges the folder `from` into the folder `to`, and removes it. A missing one has been merged before. After
/// a failure the rest is still in `from`, and the move can be repeated.
bool moveTempFilesToPatch(const std::string& from, const std::string& to);

// ---- These return the error, if there is one.

/// Creates the folder that is to contain `path`, if it is missing.
std::error_code ensureDirectoryExists(const std::string& path);

/// Copies a file if the disk has the spare space (see engine::getSpareSpace()). The target appears only once
/// it is complete, and its folder must exist.
std::error_code copyFile(const std::string& source, const std::string& target);

/// Moves a file or a folder. A file replaces one of the same path, and a folder is merged into one. The
/// target's folder must exist.
std::error_code moveEntry(const std::string& source, const std::string& target);

}  // namespace TXHotUpdate
