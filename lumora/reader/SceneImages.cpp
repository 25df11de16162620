/*
 * Resolves an image name by trying sources from the most specific to the most general and stopping
 * at the first hit. findInOwnSheets() covers the sheets tied to the scene, and find() and
 * findFrame() both start with it; find() then adds image files and the default picture. Lookups
 * can change state: they load sheets into the shared sprite frame cache, record them in
 * loadedSheets and may request a merge.
 */
#include "lumora/reader/SceneImages.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/LogOnce.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/TexBatchService.h"

namespace lumora {
namespace {

using engine::FileUtils;
using engine::SpriteFrame;
using engine::SpriteFrameCache;

void loadSheets(const std::set<std::string>& paths) {
    for (const std::string& path : paths)
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(path);
}

/// Returns the frame if one of these sheets has it.
SpriteFrame* findIn(const std::set<std::string>& sheets, const std::string& frameName) {
    SpriteFrame* const frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(frameName, sheets);
    // The frame counts only if its plist is in the set. A frame of the same name from elsewhere
    // gives null, so that the caller goes on to its next source.
    return frame && sheets.contains(frame->getPlist()) ? frame : nullptr;
}

SpriteFrame* loadPicture(const std::string& path) {
    return path.empty() ? nullptr : SpriteFrame::create(path);
}

}  // namespace

SpriteFrame* SceneImages::find(const std::string& frameName, const std::string& sheet, bool useDefault) {
    const bool isPlain = EngineConfig::getIgnoreCCBPath();
    const bool mayBeFile = sheet.empty() || isPlain;
    SpriteFrame* frame = findInOwnSheets(frameName, sheet);
    // Comes before the search of all loaded frames, so a picture beside the scene wins over a
    // frame of the same name from an unrelated sheet.
    if (!frame && mayBeFile && !folder.empty() && FileUtils::getInstance()->isRegularFile(folder + frameName))
        frame = loadPicture(folder + frameName);
    if (!frame)
        frame = SpriteFrameCache::getInstance()->findSpriteFrameByName(frameName);
    if (!frame && mayBeFile) {
        frame = loadPicture(rootPath + frameName);
        // Merged textures know the image by the name that the file has for it.
        if (frame && isPlain)
            frame->setName(frameName);
    }
    // Logged only if the named sheet is loaded, since otherwise the missing frame says nothing
    // about the sheet's contents.
    if (!frame && !mayBeFile &&
        SpriteFrameCache::getInstance()->isSpriteFramesWithFileLoaded(rootPath + sheet)) {
        engine::logOnce("A scene shows \"%s\", which the sheet \"%s\" does not have", frameName.c_str(),
                        (rootPath + sheet).c_str());
    }
    // The condition is `frame || !useDefault` as a whole, so the default picture is loaded only if
    // nothing was found and the caller wants it.
    return frame || !useDefault ? frame : loadPicture(EngineConfig::getDefaultEmptyPic());
}

SpriteFrame* SceneImages::findFrame(const std::string& frameName, const std::string& sheet) {
    SpriteFrame* const own = findInOwnSheets(frameName, sheet);
    return own ? own : SpriteFrameCache::getInstance()->findSpriteFrameByName(frameName);
}

SpriteFrame* SceneImages::findInOwnSheets(const std::string& frameName, const std::string& sheet) {
    if (SpriteFrame* const frame = findOnPages(frameName, sheet))
        return frame;
    if (SpriteFrame* const frame = findInNamedSheet(frameName, sheet))
        return frame;
    // Runs only after the merged pages and the named sheet have failed. It does not consult
    // loadedSheets, so the cache is asked for these sheets on each such lookup.
    loadSheets(plists);
    if (SpriteFrame* const frame = findIn(plists, frameName))
        return frame;
    return folder.empty() ? nullptr
                          : SpriteFrameCache::getInstance()->findSpriteFrameInFolder(frameName, folder);
}

SpriteFrame* SceneImages::findInNamedSheet(const std::string& frameName, const std::string& sheet) {
    if (sheet.empty())
        return nullptr;
    if (!folder.empty()) {
        // A sheet beside the scene replaces the named one: with folder "/a/hero/",
        // "ui/icons.plist" is sought as "/a/hero/icons.plist". It is not loaded here, so it must
        // be in the cache already.
        if (SpriteFrame* const frame =
                findIn({folder + std::string(engine::lastPathComponent(sheet))}, frameName))
            return frame;
    }
    return findIn({EngineConfig::getIgnoreCCBPath() ? rootPath + sheet : loadSheet(sheet)}, frameName);
}

SpriteFrame* SceneImages::findOnPages(const std::string& frameName, const std::string& sheet) const {
    if (areaId.empty())
        return nullptr;
    mtp::TexBatchService& merging = *mtp::TexBatchService::getInstance();
    const mtp::ResponseMergeResult merged = merging.getMergeResult(areaId);
    // The request does not help this lookup, which still uses the status read above and returns
    // null. Later lookups can find the pages merged.
    if (merged.status == mtp::AreaStatus::NotMerged)
        merging.requestMerge(areaId);
    if (merged.status != mtp::AreaStatus::Merged)
        return nullptr;
    // Merged pages can hold equal names from different sheets, so a named sheet must be the one
    // that supplied the frame. Without a sheet, the name alone decides.
    if (!sheet.empty() && !merging.getArea(areaId)->hasMerged(frameName, rootPath + sheet))
        return nullptr;
    loadSheets(merged.plists);
    return findIn(merged.plists, frameName);
}

std::string SceneImages::loadSheet(const std::string& sheet) {
    const std::string path = rootPath + sheet;
    // The path is recorded before loading, so a sheet is requested once per object even if loading
    // it fails.
    if (loadedSheets.insert(path).second)
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(path);
    return path;
}

}  // namespace lumora
