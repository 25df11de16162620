#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Unpack every entry of a zip archive into `folder`, replacing existing files. They stop and return false at
/// the first entry that is damaged, cannot be written or would escape from the folder; entries that were
/// unpacked before it are not removed. An archive that unpacks to more than 100 MB, or 10,000 files and
/// folders, is refused and leaves nothing behind. The password is used only for entries that are encrypted.
/// Any thread may call them.
bool unzipFile(const std::string& archivePath, const std::string& folder, const std::string& password = {});
bool unzipBytes(std::string_view archive, const std::string& folder);

}  // namespace engine
