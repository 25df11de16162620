#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

/// The game's own files below `folder`, where versions without storage spaces kept them, by their paths in
/// it. Throws std::filesystem::filesystem_error when the folder cannot be read.
std::vector<std::string> listOldFiles(const std::string& folder);

/// Moves files, each over what is at its new place. Unless keep() is called, all go back in the end.
class FileMoves {
public:
    FileMoves() = default;
    FileMoves(const FileMoves&) = delete;
    ~FileMoves();

    /// Makes the folders of the new place. Throws std::filesystem::filesystem_error when the file stays.
    void move(const std::filesystem::path& from, const std::filesystem::path& to);
    void keep() { moves_.clear(); }

private:
    std::vector<std::pair<std::filesystem::path, std::filesystem::path>> moves_;
};
