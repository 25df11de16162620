/*
 * Looks up sprite frames for a scene's timelines and renews them once the textures of its merge
 * area have been merged. setAreaId() listens for the merge event, whose handler repeats the lookup
 * for the registered keyframes and base values. Each lookup uses the root path, area and sheets
 * that are set at that moment.
 */
#include "engine/app/Director.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/texture/SpriteFrame.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "lumora/reader/SceneImages.h"
#include "lumora/timeline/KeyframeValues.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

using engine::SpriteFrame;

void ORVAnimationManager::setAreaId(const std::string& areaId) {
    if (areaId == areaId_)
        return;
    areaId_ = areaId;
    engine::EventDispatcher* const events = engine::Director::getInstance()->getEventDispatcher();
    // The listener for the previous area has to go first, or each merge would be handled twice. An
    // empty id only unregisters.
    events->removeEventListenersForTarget(this);
    if (!areaId.empty()) {
        events->addCustomEventListener(mtp::mergeFinishEvent, this, [this](engine::EventCustom* event) {
            const auto* const mergedArea = event->getUserData<std::string>();
            // The event carries the id of the merged area, and merges of other areas are ignored.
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
    SceneImages images;
    images.rootPath = rootPath_;
    images.areaId = areaId_;
    images.plists = sheetFiles_;
    return images.find(frameName, sheetFile, useDefault);
}

void ORVAnimationManager::resetSpriteFrameOfAllChildrenAnimtion() {
    for (ORVKeyframe* const keyframe : displayFrameKeyframes_) {
        const engine::Value& value = keyframe->getValue();
        // The value holds the sheet file first and the frame name second, the reverse of the
        // parameter order.
        keyframe->setObject(
            getSpriteFrameByName(entryOf(value, 1).asString(), entryOf(value, 0).asString(), true));
    }
    for (const auto& [node, properties] : spriteFrameSources_) {
        for (const auto& [property, source] : properties) {
            // Renews only objects that setObject() has already recorded.
            if (!getObject(node, property))
                continue;
            // If nothing is found, the old frame stays in place.
            if (SpriteFrame* const frame = getSpriteFrameByName(source.frameName, source.sheetFile, true))
                setObject(frame, node, property);
        }
    }
}

}  // namespace lumora
