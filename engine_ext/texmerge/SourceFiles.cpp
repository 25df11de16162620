/*
 * Tells whether the files behind a merge area are still the ones it was made from.
 * findSourceFiles() records a checksum for each name, and areUnchanged() later computes the
 * checksums again and compares. A separate counter, shared by the whole process, only signals that
 * such a comparison may be due.
 */
#include "engine_ext/texmerge/SourceFiles.h"

#include <algorithm>
#include <set>

#include "engine/files/FileUtils.h"
#include "engine/label/BitmapFontFile.h"
#include "engine_ext/texmerge/ModAreaDat.h"
#include "engine_ext/texmerge/pkr/Image_st.h"

namespace mtp {

namespace {

unsigned replacements = 0;

const engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

// Adds the font file and its page images, whose names are resolved relative to the font file.
void addFont(const std::string& fntFile, std::set<std::string>* names) {
    names->insert(fntFile);
    engine::BitmapFontFile font;
    font.parse(files().getStringFromFile(fntFile));
    for (const std::string& page : font.pages)
        names->insert(files().fullPathFromRelativeFile(page, fntFile));
}

}  // namespace

SourceFiles findSourceFiles(const ModAreaDat& dat) {
    std::set<std::string> names = dat.sigleFrameNames;
    for (const auto& [sheet, frames] : dat.rawPlistInfo) {
        // The empty key groups loose images instead of naming a sheet. Requested ones are already
        // in sigleFrameNames, and the pictures of reduced fonts, which are also put there, are
        // products of the merge and not sources.
        if (!sheet.empty())
            names.insert({sheet, pkr::findTextureOfSheet(sheet, files().getValueMapFromFile(sheet))});
    }
    for (const auto& [fntFile, font] : dat.oldFntInfo) {
        if (font.needPickFnt)
            addFont(fntFile, &names);
    }
    names.erase("");  // from a sheet without an image
    SourceFiles sources;
    for (const std::string& name : names)
        sources.emplace(name, files().getChecksum(name));
    return sources;
}

bool areUnchanged(const SourceFiles& sources) {
    return std::all_of(sources.begin(), sources.end(),
                       [](const auto& source) { return files().getChecksum(source.first) == source.second; });
}

bool arePackaged(const SourceFiles& sources) {
    // A negative checksum is accepted without looking up the path. An empty map passes as well.
    return std::all_of(sources.begin(), sources.end(), [](const auto& source) {
        const auto& [name, checksum] = source;
        return checksum < 0 ||
               files().fullPathForFilename(name).starts_with(engine::FileUtils::packagePrefix);
    });
}

void noticeReplacedFiles() {
    ++replacements;
}

unsigned countReplacements() {
    return replacements;
}

}  // namespace mtp
