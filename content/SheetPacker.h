#pragma once

#include <string>
#include <vector>

namespace content {

/// Packs the image files `pictures` into the atlas image `page` (WebP if it ends in ".webp", otherwise PNG)
/// and writes the sprite sheet beside it, under the same name with the extension ".plist". Each frame is
/// named after its image file. Transparent borders are trimmed, and the sheet records the original size and
/// the offset. Logs an error and returns false if an image cannot be read, the images do not all fit, or a
/// file cannot be written.
bool packSheet(const std::vector<std::string>& pictures, const std::string& page);

/// Works like packSheet(), but writes a skeleton's ".atlas" file beside the page.
bool packAtlas(const std::vector<std::string>& pictures, const std::string& page);

}  // namespace content
