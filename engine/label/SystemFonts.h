#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The font files that are installed on the system, looked up by file name.
class SystemFonts {
public:
    /// Scans the folders recursively, once. Skips folders that are missing.
    explicit SystemFonts(const std::vector<std::string>& folders);

    /// Returns the file of a font family ("DejaVu Sans"), or the default font's file if there is no such
    /// family. Returns "" if no fonts are installed.
    std::string findFile(std::string_view family) const;
    /// Returns all font files, with regular body-text fonts first.
    const std::vector<std::string>& getFiles() const { return files_; }

private:
    std::vector<std::string> files_;
};

}  // namespace engine
