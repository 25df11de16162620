#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct hb_set_t;

namespace engine {

/// The font files that are installed on the system, looked up by file name or by characters.
class SystemFonts {
public:
    /// Scans the folders recursively, once. Skips folders that are missing.
    explicit SystemFonts(const std::vector<std::string>& folders);

    /// Returns the file of a font family ("DejaVu Sans"), or the default font's file if there is no such
    /// family. Returns "" if no fonts are installed.
    std::string findFile(std::string_view family) const;
    /// Returns the file of a scalable font that has all of `characters`, regular body-text fonts first.
    /// Returns "" if there is none.
    std::string findFileWith(std::u32string_view characters);

private:
    struct File {
        /// Better fonts have lower ranks.
        int rank;
        std::string path;
        /// Null until a search first comes to this file.
        std::shared_ptr<hb_set_t> characters;
    };
    std::vector<File> files_;
};

}  // namespace engine
