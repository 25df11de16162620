#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace pkr {

/// Frames to take from one sprite sheet.
struct ImagesInPlist {
    std::string plistPath;
    /// The names of the frames. If there are none, every frame of the sheet is taken.
    std::vector<std::string> frameNames;
};

/// What packImages() packs, and how.
struct PackCfg {
    std::vector<ImagesInPlist> plists;
    /// Image files to pack as they are. Each becomes a frame with the file's name.
    std::vector<std::string> images;

    /// The placement rule: "short-side", "long-side", "best-area", "bottom-left" or "contact-point". "auto"
    /// is the same as "bottom-left". With any other name nothing is packed. "contact-point" takes minutes for
    /// a thousand sprites, and the others a second.
    std::string mode = "auto";
    /// Keeps the size that a page was laid out with, instead of cropping it to its sprites.
    bool keepPageSize = false;
    /// Allows a sprite to be stored turned by 90 degrees.
    bool allowRotation = true;
    /// Cuts the transparent borders off single images.
    bool trim = true;
    /// The space between sprites, in addition to the two pixels that they always keep.
    int32_t padding = 2;
    /// The largest size of a page. 0 or less means no limit of the caller's; Packer::largestSide still holds.
    int32_t maxWidth = 0;
    int32_t maxHeight = 0;
    /// If false, and both maxima are set, every page has exactly that size.
    bool maxIsLimit = false;

    /// Scales the finished pages, and all numbers in their sprite sheets.
    float scale = 1;
    /// Only computes the page sizes. Composes and writes nothing.
    bool sizesOnly = false;

    /// The start of the output files' names. It may begin with folders, which are created if needed.
    std::string fileName;
    /// Writes the pages as WebP, and otherwise as PNG.
    bool useWebp = true;
    /// The folder of the output files, ending in "/". If it is empty, they are written to the insync folder.
    std::string outputDir;
};

}  // namespace pkr
