#pragma once

#include <string>

namespace engine {

/// Returns whether a zip archive has more than `most` entries. Reads no further ones, and keeps none. The zip
/// library takes some hundred bytes of memory for each entry as soon as it opens an archive, and a large one
/// could have millions. Returns false if the file is no archive. Any thread may call it.
bool hasMoreZipEntries(const std::string& archivePath, int most);

}  // namespace engine
