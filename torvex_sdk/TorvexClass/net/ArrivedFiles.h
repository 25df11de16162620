#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

/// Checks files that have come together from a server. The game decodes most of them on its main thread, and
/// must not stand still for what somebody sends who has taken the server over. Any thread but the main one
/// may use an object of its own.
class ArrivedFiles {
public:
    /// What the files may have together.
    struct Limits {
        int64_t pixels = INT64_MAX;  ///< of all pictures, each of which also has the limit of engine::Image
        size_t sheetBytes;           ///< of all sprite sheets and other property lists
    };
    explicit ArrivedFiles(const Limits& limits) : left_(limits) {}

    /// Returns why the game cannot use a file beside those before it, or "". Takes some seconds for a font
    /// with many letters. What the name says does not count: a scene can use any file as a picture, a sheet
    /// or a font.
    std::string findFault(const std::string& fullPath);

    /// Returns the full paths of all files in a folder and its subfolders.
    static std::vector<std::string> listFiles(const std::string& folder);

private:
    Limits left_;
};
