#pragma once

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
};

}  // namespace TXHotUpdate
