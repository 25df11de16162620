#include "engine/app/Director.h"
#include "engine/base/EngineConfig.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "lumora/reader/SceneImages.h"
#include "lumora/timeline/KeyframeValues.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {
namespace {

using engine::SpriteFrame;
using engine::SpriteFrameCache;
using mtp::AreaStatus;
using mtp::TexBatchService;

SpriteFrame* findFrame(const std::string& name, const std::set<std::string>& sheets) {
    return SpriteFrameCache::getInstance()->getSpriteFrameByName(name, sheets);
}

}  // namespace

void ORVAnimationManager::setAreaId(const std::string& areaId) {
    if (areaId == areaId_)
        return;
    areaId_ = areaId;
    engine::EventDispatcher* const events = engine::Director::getInstance()->getEventDispatcher();
    events->removeEventListenersForTarget(this);
    if (!areaId.empty()) {
        events->addCustomEventListener(mtp::mergeFinishEvent, this, [this](engine::EventCustom* event) {
            const auto* const mergedArea = event->getUserData<std::string>();
            if (mergedArea && *mergedArea == areaId_)
                resetSpriteFrameOfAllChildrenAnimtion();
        });
    }
}

void ORVAnimationManager::setReaderPlist(const std::set<std::string>& sheets,
                                         const std::set<std::string>& sheets2) {
    sheetFiles_ = sheets;
    readerSheetFiles_ = sheets2;
}

SpriteFrame* ORVAnimationManager::getSpriteFrameByName(const std::string& frameName,
                                                       const std::string& sheetFile, bool useDefault) {
    const auto merged = areaId_.empty() ? mtp::ResponseMergeResult()
                                        : TexBatchService::getInstance()->getMergeResult(areaId_);
    if (SpriteFrame* const known = findFrame(frameName, sheetFiles_.empty() ? merged.plists : sheetFiles_))
        return known;
    if (merged.status == AreaStatus::Merged) {
        loadSheets(merged.plists);
        if (SpriteFrame* const frame = findFrame(frameName, merged.plists))
            return frame;
    } else if (merged.status == AreaStatus::NotMerged) {
        TexBatchService::getInstance()->requestMerge(areaId_);
    }

    SpriteFrame* frame = nullptr;
    if (!sheetFiles_.empty()) {
        loadSheets(sheetFiles_);
        frame = findFrame(frameName, sheetFiles_);
    }
    if (!EngineConfig::getIgnoreCCBPath() && !sheetFile.empty()) {
        const std::set<std::string> sheet = {rootPath_ + sheetFile};
        loadSheets(sheet);
        frame = findFrame(frameName, sheet);
    } else if (SpriteFrame* const picture = loadPicture(rootPath_ + frameName)) {
        frame = picture;
        if (EngineConfig::getIgnoreCCBPath())
            frame->setName(frameName);
    }
    return frame || !useDefault ? frame : loadPicture(EngineConfig::getDefaultEmptyPic());
}

void ORVAnimationManager::resetSpriteFrameOfAllChildrenAnimtion() {
    for (ORVKeyframe* const keyframe : displayFrameKeyframes_) {
        const engine::Value& value = keyframe->getValue();
        keyframe->setObject(
            getSpriteFrameByName(entryOf(value, 1).asString(), entryOf(value, 0).asString(), true));
    }
    for (const auto& [node, properties] : spriteFrameSources_) {
        for (const auto& [property, source] : properties) {
            if (!getObject(node, property))
                continue;
            if (SpriteFrame* const frame = getSpriteFrameByName(source.frameName, source.sheetFile, true))
                setObject(frame, node, property);
        }
    }
}

}  // namespace lumora
