#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

/// What the package says about data of versions without storage spaces.
struct DataSyncConfig {
    DataSyncConfig() = default;
    /// From a JSON text; what is missing in it or of another type keeps its default.
    explicit DataSyncConfig(std::string_view text);

    /// Whether an old file goes to a local space, by its path in the old folder.
    bool staysOnDevice(const std::string& path) const;

    /// Move the old files at the next start.
    bool enableOldDataConvert = false;
    /// Files that stay on this device: by their paths in the old folder, and by parts of those paths.
    std::unordered_set<std::string> insyncExactFiles;
    std::vector<std::string> insyncContainsFiles;
    /// Read and kept for the package's maker.
    std::unordered_set<std::string> insyncKVList;
};
