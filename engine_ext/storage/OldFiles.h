#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

/// Lists the game's own files below `folder`, where app versions without storage spaces kept them. The paths
/// are relative to `folder`. Throws std::filesystem::filesystem_error if the folder cannot be read.
std::vector<std::string> listOldFiles(const std::string& folder);

/// A transaction of file moves, each of which may replace an existing file. Unless keep() is called, the
/// destructor undoes all moves and restores the replaced files.
class FileMoves {
public:
    FileMoves() = default;
    FileMoves(const FileMoves&) = delete;
    ~FileMoves();

    /// Moves a file, creating the destination's folders as needed. Throws std::filesystem::filesystem_error
    /// if the file cannot be moved.
    void move(const std::filesystem::path& from, const std::filesystem::path& to);
    /// Commits the moves and deletes the replaced files.
    void keep();

private:
    void rename(const std::filesystem::path& from, const std::filesystem::path& to);

    std::vector<std::pair<std::filesystem::path, std::filesystem::path>> moves_;
    // The temporary paths of the replaced files.
    std::vector<std::filesystem::path> replaced_;
};
