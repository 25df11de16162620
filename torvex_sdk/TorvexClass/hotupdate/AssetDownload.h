#pragma once

#include <string>

namespace TXHotUpdate {

class AssetDownloadState;

/// Downloads one file into a folder, which must exist, and compares its MD5 sum. What an earlier attempt has
/// left there is continued. Blocks until it is done. Returns whether the complete file is there, which the
/// entry's stage tells, too.
bool downloadFile(AssetDownloadState* entry, const std::string& folder);

}  // namespace TXHotUpdate
