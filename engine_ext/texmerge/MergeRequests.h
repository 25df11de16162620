#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

namespace mtp {

/// The images that a merge area uses. The pages have them under their file names alone. So the area's scene
/// files must name the sprite sheet of any other image that has the name of one of them.
struct RequestMergeImage {
    struct ReqPlist {
        /// The sprite sheet's file, as it is passed to the sprite frame cache.
        std::string plist;
        /// The frames of the sheet that the area uses. If there are none, all of them are merged.
        std::set<std::string> frames;
    };

    std::string areaId;
    /// The version of the area's content. A version above that of the last merge forces a new one.
    int32_t version = 0;
    /// Merges even if nothing has changed.
    bool force = false;
    /// Once the new pages are loaded, unloads the frames of the area's previous pages.
    bool removeLastMergeFrames = false;
    /// Once the new pages are loaded, unloads the area's source frames.
    bool removeRawFrames = false;
    /// The image files that the area uses directly. Their names are also the names of their frames.
    std::set<std::string> singleImages;
    std::vector<ReqPlist> plists;
};

/// The texts that a merge area shows in bitmap fonts.
struct RequestMergeFont1 {
    struct ReqFnt {
        std::string fntFile;
        /// The file name of the reduced font to make, with its extension. No other area, and no file of the
        /// game, may have the same name.
        std::string newFntName;
        /// A localised text: its key, or "", and its file. Without a file, the key's texts in all languages
        /// are included.
        std::string lanFile;
        std::string lanKey;
        /// A literal text, or "".
        std::string text;
    };

    std::vector<ReqFnt> fonts;
};

}  // namespace mtp
