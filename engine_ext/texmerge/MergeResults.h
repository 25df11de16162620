#pragma once

#include <cstdint>
#include <set>
#include <string>

namespace mtp {

/// The custom event that announces the end of a merge, when the new pages are loaded. Its user data is the id
/// of the area, a std::string.
inline constexpr char mergeFinishEvent[] = "K_EventForMergeFinish";

/// How far the merge of an area has come. The numbers are stored.
enum class AreaStatus : int32_t {
    NotMerged = 0,
    /// The merged pages are saved or loaded, and serve the area.
    Merged = 1,
    /// A merge was decided on and has not ended yet.
    Merging = 2,
};

/// The answer to a lookup of an area. The default one tells the caller to use the source images.
struct ResponseMergeResult {
    AreaStatus status = AreaStatus::Merging;
    /// The content version of the last merge.
    int32_t version = 0;
    /// The sprite sheets of the merged pages. There are none while the area is not merged.
    std::set<std::string> plists;
};

/// The answer to a lookup of a bitmap font.
struct ResponseMergeFntResult {
    enum class Code : int32_t {
        /// The reduced font has every character of the text.
        Covered = 0,
        /// The reduced font lacks characters of the text.
        LacksCharacters = 2,
        /// The area uses the font, but has no record of its reduced font.
        NoReducedFont = 3,
        UnknownFont = 4,
        /// The file is itself a reduced font of the area.
        IsReducedFont = 10,
    };

    /// True if the reduced font covers the text and the area is merged.
    bool usable = false;
    Code code = Code::Covered;
    std::string newFntName;
};

}  // namespace mtp
