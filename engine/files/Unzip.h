#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// Unpacks every entry of a zip archive into `folder`, replacing existing files. Stops and returns false at
/// the first entry that is damaged, cannot be written or would escape from the folder; entries that were
/// unpacked before it are not removed. An archive that unpacks to more than 100 MB, to 10,000 files and
/// folders, or to more than the disk's spare space (see getSpareSpace()) is refused and leaves nothing
/// behind. Several archives may share a limit instead of the 100 MB: `room` is how many bytes may still come
/// out, and is reduced by those that have. The password is used only for entries that are encrypted. Any
/// thread may call it.
bool unzipFile(const std::string& archivePath, const std::string& folder, const std::string& password = {},
               uint64_t* room = nullptr);
/// Does the same with an archive in memory, which may fill the disk, because it holds a player's progress.
bool unzipBytes(std::string_view archive, const std::string& folder);

}  // namespace engine
