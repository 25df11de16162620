/*
 * Switches the nodes below a merge root to the merged pages when their area's merge ends.
 * followMerges listens for the event, asks the service for the area's current result and walks the
 * tree with its sheets. processNode chooses by node type, and processSprite also handles sprites
 * that were loaded straight from an image file.
 */
#include "engine_ext/texmerge/MergeRoot.h"

#include "engine/app/Director.h"
#include "engine/base/Strings.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/label/Label.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"
#include "engine_ext/texmerge/FrameRefresh.h"
#include "engine_ext/texmerge/MergeFolder.h"
#include "engine_ext/texmerge/TexBatchService.h"

namespace mtp {

namespace {

// True if the texture came from a file and the sprite shows all of it. Only then does the file's
// name identify the picture.
bool showsWholeFile(const engine::Sprite& sprite) {
    const engine::Texture* const texture = sprite.getTexture();
    return texture && !texture->getPath().empty() &&
           sprite.getTextureRect() == engine::Rect({}, texture->getContentSize());
}

}  // namespace

void followMerges(engine::Node* root) {
    if (!__TextureBatchService_Enable)
        return;
    engine::Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        mergeFinishEvent, root, [root](engine::EventCustom* event) {
            const auto* const areaId = event->getUserData<std::string>();
            // The event is sent for all areas, so each root picks out its own by id.
            if (!areaId || *areaId != root->mergeID)
                return;
            TexBatchService& service = *TexBatchService::getInstance();
            // Files may have been replaced during the merge, so that its pages are outdated.
            const ResponseMergeResult merged = service.getMergeResult(*areaId);
            if (merged.status == AreaStatus::Merged)
                recursiveProcessNode(root, {merged.plists, service.getArea(*areaId)});
        });
}

void recursiveProcessNode(engine::Node* node, const NewSheets& pages) {
    processNode(node, pages);
    for (engine::Node* const child : node->getChildren()) {
        // A nested merge root belongs to its own area and follows that one's merges. Its whole
        // subtree is left out here.
        if (!child->isMergeRoot)
            recursiveProcessNode(child, pages);
    }
}

bool processNode(engine::Node* node, const NewSheets& pages) {
    // Labels update themselves, and the result stays false because no frame was looked up.
    if (auto* const label = dynamic_cast<engine::Label*>(node)) {
        label->updateLabelWithBatchEnd();
        return false;
    }
    // Handled here because refreshNode has no case for these panels. They are looked up by frame
    // name only, without the fallback to the file name.
    if (auto* const panel = dynamic_cast<engine::Scale9Sprite*>(node))
        return refreshNamedFrame(panel, pages);
    // refreshNode calls processSprite back for a sprite, and for the sprite inside a progress
    // timer.
    return refreshNode(node, pages, processSprite);
}

// Tries the frame's name first, then the name of the texture's file. A merged frame that the pages
// lack ends the search too, since refreshNamedFrame returns true for it.
bool processSprite(engine::Sprite* sprite, const NewSheets& pages) {
    if (refreshNamedFrame(sprite, pages))
        return true;
    // A part of an image is not what the page has under the image's name.
    if (!showsWholeFile(*sprite))
        return false;
    const std::string& path = sprite->getTexture()->getPath();
    // Pages know images by bare name, so an unmerged file in another folder could match by
    // accident. The full path rules that out.
    if (pages.area && !pages.area->hasMergedFile(path))
        return false;
    // "ui/icons/a.png" is looked up as "a.png".
    const std::string name(engine::lastPathComponent(path));
    engine::SpriteFrame* const frame =
        engine::SpriteFrameCache::getInstance()->getSpriteFrameByName(name, pages.names);
    if (!frame)
        return false;
    const engine::Size size = sprite->getContentSize();
    const engine::BlendFunc blend = sprite->getBlendFunc();
    sprite->setSpriteFrame(frame);
    // Restored in any case, stretched or not, so that the layout does not depend on the size of
    // the page's frame.
    sprite->setContentSize(size);
    sprite->setBlendFunc(blend);
    return true;
}

}  // namespace mtp
