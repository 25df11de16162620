/*
 * Locates and opens the folder for merged pages and reduced fonts, and derives the name of a
 * font's picture.
 */
#include "engine_ext/texmerge/MergeFolder.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace mtp {

std::string getMergeFolder() {
    // Joined without a separator, so the insync path must end in one.
    return engine::FileUtils::getInstance()->getInsyncPath() + mergeFolderName;
}

void openMergeFolder() {
    engine::FileUtils& files = *engine::FileUtils::getInstance();
    const std::string folder = getMergeFolder();
    if (!files.createDirectory(folder))
        engine::log("Texture merging: folder %s cannot be created", folder.c_str());
    if (__TextureBatchService_Enable)
        files.addSearchPath(folder);
}

std::string getPictureOfReducedFont(const std::string& fontName) {
    // Only the last extension is replaced: "a.b.fnt" gives "a.b.png". A name without a dot just
    // gets ".png" appended.
    return fontName.substr(0, fontName.rfind('.')) + ".png";
}

}  // namespace mtp
