#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The font files that are installed on the machine, found by the names of the files.
class SystemFonts {
public:
    /// Looks below these folders, once; folders that are missing are skipped.
    explicit SystemFonts(const std::vector<std::string>& folders);

    /// The file of a family ("DejaVu Sans"), or of the machine's usual font when there is no such family; ""
    /// when it has no fonts.
    std::string findFile(std::string_view family) const;
    /// All files, those for plain running text first.
    const std::vector<std::string>& getFiles() const { return files_; }

private:
    std::vector<std::string> files_;
};

}  // namespace engine
