#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

/// The game's own files below `folder`, where versions without storage spaces kept them, by their paths in
/// it. Throws std::filesystem::filesystem_error when the folder cannot be read.
std::vector<std::string> listOldFiles(const std::string& folder);

/// Moves files, each in the place of the one that is there. Unless keep() is called, all go back in the end,
/// the replaced ones too.
class FileMoves {
public:
    FileMoves() = default;
    FileMoves(const FileMoves&) = delete;
    ~FileMoves();

    /// Makes the folders of the new place. Throws std::filesystem::filesystem_error when the file stays.
    void move(const std::filesystem::path& from, const std::filesystem::path& to);
    void keep();

private:
    void rename(const std::filesystem::path& from, const std::filesystem::path& to);

    std::vector<std::pair<std::filesystem::path, std::filesystem::path>> moves_;
    // Where the replaced files wait.
    std::vector<std::filesystem::path> replaced_;
};
