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

    /// Returns true if a font's name asks for its bold face, as "Noto Sans Bold" does.
    static bool isBold(std::string_view name);

    /// Returns the file of a font ("DejaVu Sans", "Noto Sans Bold"), or that of the default font if there is
    /// none of that name. For a bold face that is missing it returns the regular one. Returns "" if no fonts
    /// are installed.
    std::string findFile(std::string_view name) const;
    /// Returns the file of a scalable font that has all of `characters`, regular body-text fonts first, or
    /// the file of its bold face if `isBold` is true and there is one. Returns "" if no font has them.
    std::string findFileWith(std::u32string_view characters, bool isBold) const;
    /// Makes later searches pass over a file that turned out to be unusable.
    void remove(const std::string& path);

private:
    struct File {
        /// Better fonts have lower ranks.
        int rank;
        std::string path;
        /// Null until a search first comes to this file.
        mutable std::shared_ptr<hb_set_t> characters;
    };

    static bool hasAll(const File& file, std::u32string_view characters);
    // `plainName` is a name without spaces, capitals and the word "regular". Returns null if there is no such
    // font.
    const File* findNamed(std::string_view plainName) const;

    std::vector<File> files_;
};

}  // namespace engine
