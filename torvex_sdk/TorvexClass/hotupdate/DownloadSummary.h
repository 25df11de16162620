#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

namespace TXHotUpdate {

/// The outcome of one run of the hot update.
struct DownloadSummary {
    bool success = false;
    int32_t downloadedBytes = 0;
    int32_t downloadedCount = 0;
    /// The assets that the run has brought, as paths without a leading slash.
    std::vector<std::string> updatedPaths;

    /// Returns whether the run has succeeded and brought that asset.
    bool hasUpdated(const std::string& path) const {
        return success && std::find(updatedPaths.begin(), updatedPaths.end(), path) != updatedPaths.end();
    }
};

}  // namespace TXHotUpdate
