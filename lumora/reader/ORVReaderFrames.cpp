/*
 * Finds sprite frames by trying sources in a fixed order: the sheets in atlasKeys_, the merged
 * textures of the batch area, then the sheet or image named by the file, and last the default
 * empty picture if the caller wants it. Merged textures take precedence over a frame already
 * found.
 */
#include "lumora/reader/ORVReader.h"

#include "engine/base/EngineConfig.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/TexBatchService.h"

namespace lumora {
namespace {

engine::SpriteFrame* loadPicture(const std::string& path) {
    return path.empty() ? nullptr : engine::SpriteFrame::create(path);
}

}  // namespace

engine::SpriteFrame* ORVReader::getSpriteFrameByName(const std::string& frameName, const std::string& sheet,
                                                     bool useDefault) {
    engine::SpriteFrameCache* const frames = engine::SpriteFrameCache::getInstance();
    engine::SpriteFrame* frame = frames->getSpriteFrameByName(frameName, atlasKeys_);
    if (!areaId_.empty()) {
        const auto merged = mtp::TexBatchService::getInstance()->getMergeResult(areaId_);
        if (merged.status == mtp::AreaStatus::Merged) {
            for (const std::string& plist : merged.plists)
                frames->addSpriteFramesWithFile(plist);
            // Replaces the earlier result even with null, in which case the fallbacks below still
            // apply.
            frame = frames->getSpriteFrameByName(frameName, merged.plists);
        } else if (merged.status == mtp::AreaStatus::NotMerged) {
            // The frame found so far stays in use for this call.
            mtp::TexBatchService::getInstance()->requestMerge(areaId_);
        }
    }
    if (!frame) {
        // With this setting the sheet is ignored and the frame name is taken as an image path.
        frame = EngineConfig::getIgnoreCCBPath() ? loadPicture(rootPath_ + frameName)
                                                 : findSpriteFrameInSheets(frameName, sheet);
    }
    return frame || !useDefault ? frame : loadPicture(EngineConfig::getDefaultEmptyPic());
}

engine::SpriteFrame* ORVReader::getFrameOfProperty(const std::string& frameName, const std::string& sheet) {
    return getSpriteFrameByName(frameName, sheet, true);
}

engine::SpriteFrame* ORVReader::getFrameOfTexture(const std::string& name) {
    // With an empty sheet, a name that no sheet in atlasKeys_ provides is loaded as an image below
    // rootPath_.
    return getSpriteFrameByName(name, "", true);
}

engine::SpriteFrame* ORVReader::findSpriteFrameInSheets(const std::string& frameName,
                                                        const std::string& sheet) {
    engine::SpriteFrameCache* const frames = engine::SpriteFrameCache::getInstance();
    if (!atlasKeys_.empty()) {
        for (const std::string& plist : atlasKeys_)
            frames->addSpriteFramesWithFile(plist);
        if (engine::SpriteFrame* const frame = frames->getSpriteFrameByName(frameName, atlasKeys_))
            return frame;
    }
    if (sheet.empty())
        return loadPicture(rootPath_ + frameName);
    const std::string sheetPath = rootPath_ + sheet;
    // insert() reports true only for a path not yet in the set, so repeated lookups don't add the
    // sheet again.
    if (loadedSheets_.insert(sheetPath).second)
        frames->addSpriteFramesWithFile(sheetPath);
    // Searches this one sheet only, so a frame of the same name in another sheet is not picked up.
    return frames->getSpriteFrameByName(frameName, std::set{sheetPath});
}

}  // namespace lumora
