#include "lumora/reader/SceneImages.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/LogOnce.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/TexBatchService.h"

namespace lumora {

using engine::SpriteFrame;
using engine::SpriteFrameCache;

SpriteFrame* SceneImages::find(const std::string& frameName, const std::string& sheet, bool useDefault) {
    const SpriteFrameCache* const frames = SpriteFrameCache::getInstance();
    SpriteFrame* frame = frames->getSpriteFrameByName(frameName, plists);
    if (!areaId.empty()) {
        const auto merged = mtp::TexBatchService::getInstance()->getMergeResult(areaId);
        if (merged.status == mtp::AreaStatus::Merged) {
            loadSheets(merged.plists);
            frame = frames->getSpriteFrameByName(frameName, merged.plists);
        } else if (merged.status == mtp::AreaStatus::NotMerged) {
            mtp::TexBatchService::getInstance()->requestMerge(areaId);
        }
    }
    if (!frame) {
        frame = EngineConfig::getIgnoreCCBPath() ? loadPicture(rootPath + frameName)
                                                 : findInSheets(frameName, sheet);
    }
    return frame || !useDefault ? frame : loadPicture(EngineConfig::getDefaultEmptyPic());
}

SpriteFrame* SceneImages::findInSheets(const std::string& frameName, const std::string& sheet) {
    const SpriteFrameCache* const frames = SpriteFrameCache::getInstance();
    if (!plists.empty()) {
        loadSheets(plists);
        if (SpriteFrame* const frame = frames->getSpriteFrameByName(frameName, plists))
            return frame;
    }
    if (sheet.empty())
        return loadPicture(rootPath + frameName);
    const std::string path = loadSheet(sheet);
    SpriteFrame* const frame = frames->getSpriteFrameByName(frameName, {path});
    if (!frame && frames->isSpriteFramesWithFileLoaded(path))
        engine::logOnce("A scene shows \"%s\", which the sheet \"%s\" does not have", frameName.c_str(),
                        path.c_str());
    return frame;
}

std::string SceneImages::loadSheet(const std::string& sheet) {
    const std::string path = rootPath + sheet;
    if (loadedSheets.insert(path).second)
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(path);
    return path;
}

void loadSheets(const std::set<std::string>& paths) {
    for (const std::string& path : paths)
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(path);
}

SpriteFrame* loadPicture(const std::string& path) {
    return path.empty() ? nullptr : SpriteFrame::create(path);
}

}  // namespace lumora
