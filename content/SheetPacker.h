#pragma once

#include <string>
#include <vector>

namespace content {

/// Packs the pictures, by their paths, into the picture `page` (PNG, or WebP when it ends in ".webp") and
/// writes the sheet of the same name with ".plist" beside it. Each frame has its picture's file name. Clear
/// borders are cut off and remembered. False, with a log line, when a picture cannot be read, when all do not
/// fit or when a file cannot be written.
bool packSheet(const std::vector<std::string>& pictures, const std::string& page);

}  // namespace content
