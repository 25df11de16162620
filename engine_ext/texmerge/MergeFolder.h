#pragma once

#include <string>

namespace mtp {

/// Switches run-time texture merging on. While it is off, requests are dropped and lookups find nothing.
inline bool __TextureBatchService_Enable = true;

/// The name of the folder, relative to the insync path, that holds merged pages and reduced fonts.
inline constexpr char mergeFolderName[] = "mergeTexture/";

/// Returns the full path of that folder, ending in "/". Any thread may call it.
std::string getMergeFolder();
/// Creates the folder if needed. While merging is switched on, also makes its files available by their bare
/// names, after those of all other search paths.
void openMergeFolder();

/// Returns the file name of the picture that belongs to a reduced font: "title.png" for "title.fnt".
std::string getPictureOfReducedFont(const std::string& fontName);

}  // namespace mtp
