#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include <nlohmann/json_fwd.hpp>

#include "engine_ext/texmerge/CharSet.h"
#include "engine_ext/texmerge/MergeResults.h"
#include "engine_ext/texmerge/SourceFiles.h"

namespace mtp {

/// A bitmap font that an area uses.
struct OldFNTData {
    std::string newFntName;
    /// True once the area has shown some text in this font, so that a reduced font is worth making.
    bool needPickFnt = false;
};

/// A reduced font of an area.
struct NewFNTData {
    /// True if its files were made for the current characters.
    bool isMerged = false;
    CharSet charSet;

    bool canBeUsed() const { return isMerged && !charSet.empty(); }
};

/// The frames to pack, by sprite sheet. The key "" stands for single image files.
using SheetFrames = std::map<std::string, std::set<std::string>>;

/// What is stored about a merge area.
struct ModAreaDat {
    /// Reads the stored form. What is missing or has another type gets its default.
    void initWithJson(const nlohmann::json& json);
    nlohmann::json dump2Obj() const;

    /// The version of the last merge that was saved.
    int32_t version = 0;
    /// The scale of the merged pages.
    float scale = 1;
    AreaStatus status = AreaStatus::NotMerged;
    /// The sprite sheets of the merged pages, without their folder.
    std::set<std::string> plist;
    /// By font file.
    std::map<std::string, OldFNTData> oldFntInfo;
    /// By the name of the reduced font.
    std::map<std::string, NewFNTData> newFntInfo;
    SheetFrames rawPlistInfo;
    /// The image files that the area uses directly.
    std::set<std::string> sigleFrameNames;
    /// What the pages and the reduced fonts were made from. States of earlier builds do not tell.
    SourceFiles sources;
};

}  // namespace mtp
