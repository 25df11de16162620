#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// Unpacks every entry of a zip archive into `folder`, replacing existing files. Stops and returns false at
/// the first entry that is damaged, cannot be written or would escape from the folder; entries that were
/// unpacked before it are not removed. An archive with more than 10,000 entries, or that unpacks to more than
/// 100 MB or the disk's spare space (see getSpareSpace()), is refused and leaves nothing behind. Several
/// archives may share a limit instead of the 100 MB: `room` is how many bytes may still come out, and is
/// reduced by those that have. It is 0 after an archive that needs more. The password is used only for
/// entries that are encrypted. Any thread may call it.
bool unzipFile(const std::string& archivePath, const std::string& folder, const std::string& password = {},
               uint64_t* room = nullptr);
/// Does the same with an archive in memory that holds a player's progress. It may be as large as the disk.
bool unzipBytes(std::string_view archive, const std::string& folder);

}  // namespace engine
