#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/AssetSource.h"

/// Plain access to files on disk, for FileUtils and its asset sources. Other code uses FileUtils, which also
/// finds packaged files.
namespace engine::disk {

/// Returns the kind and size of the entry at `path`, following symbolic links.
FileInfo inspect(const std::string& path);
/// Replaces `data` with the whole content of a regular file. `data` is empty after a failure.
FileUtils::Status read(const std::string& path, std::vector<uint8_t>* data);
/// Creates or overwrites a file. Returns false if not all bytes were written.
bool write(const std::string& path, std::string_view bytes);

}  // namespace engine::disk
