#pragma once

#include <cstdint>
#include <mutex>
#include <string>

#include "torvex_sdk/TorvexClass/config/KeptValue.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

/// The downloads that were of no use once they were there: a damaged archive, say, or a file with another
/// checksum than its server has announced. They wait, because the server mostly offers them again and again,
/// and each attempt costs the player as much as the first. A failed connection is no reason to wait.
///
/// A download is named by whatever would change if the server's mistake were corrected, such as its address
/// and checksum. Any thread may call all of this.
class RefusedDownloads {
public:
    static RefusedDownloads* getInstance();

    /// A first pause for files that the maker may still be uploading when the first players ask.
    static constexpr int64_t uploadPause = 3600;

    void add(const std::string& download);
    /// Returns whether the download has yet to wait. That is for a day since it was refused last, but only
    /// for `firstPause` seconds if it was refused once.
    bool contains(const std::string& download, int64_t firstPause = secondsPerDay) const;

private:
    RefusedDownloads() = default;

    mutable std::mutex mutex_;  ///< held while the list is read and written
    mutable KeptText list_{"refused_downloads"};
};
