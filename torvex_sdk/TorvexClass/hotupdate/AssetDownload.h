#pragma once

#include <string>

namespace TXHotUpdate {

class AssetDownloadState;
class PatchUpdateInfo;

/// Downloads one file into a folder, which must exist, and compares its MD5 sum. What an earlier attempt has
/// left there is continued. A wrong file is refused, and one for which the disk has no spare space (see
/// engine::getSpareSpace()) leaves nothing there. Blocks until it is done. Returns whether the complete file
/// is there, which the entry's stage tells, too.
bool downloadFile(AssetDownloadState* entry, const std::string& folder);

/// Makes a file that is of no use wait until the server offers another one, but at most for an hour, or for a
/// day if it was refused before.
void refuseDownload(const AssetDownloadState& entry);
/// Does the same with all files of a patch, until the server offers another one of them.
void refuseDownloads(const PatchUpdateInfo& patch);
/// Return whether the file, or all those of the patch, have yet to wait.
bool isRefused(const AssetDownloadState& entry);
bool areRefused(const PatchUpdateInfo& patch);

}  // namespace TXHotUpdate
