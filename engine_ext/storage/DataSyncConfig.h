#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

/// The packaged configuration for converting data from app versions that had no storage spaces.
struct DataSyncConfig {
    DataSyncConfig() = default;
    /// Parses the configuration from JSON. Fields that are missing or have the wrong type keep
    /// their defaults.
    explicit DataSyncConfig(std::string_view text);

    /// Returns whether an old file belongs in a local space. `path` is relative to the old writable folder.
    bool staysOnDevice(const std::string& path) const;

    /// Whether the old files are moved at the next launch.
    bool enableOldDataConvert = false;
    /// The files that stay on this device, given as exact paths in the old folder and as substrings
    /// of such paths.
    std::unordered_set<std::string> insyncExactFiles;
    std::vector<std::string> insyncContainsFiles;
};
