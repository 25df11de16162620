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
            if (areaId && *areaId == root->mergeID)
                recursiveProcessNode(root, TexBatchService::getInstance()->getMergeResult(*areaId).plists);
        });
}

void recursiveProcessNode(engine::Node* node, const std::set<std::string>& pageSheets) {
    processNode(node, pageSheets);
    for (engine::Node* const child : node->getChildren()) {
        if (!child->isMergeRoot)
            recursiveProcessNode(child, pageSheets);
    }
}

bool processNode(engine::Node* node, const std::set<std::string>& pageSheets) {
    if (auto* const label = dynamic_cast<engine::Label*>(node)) {
        label->updateLabelWithBatchEnd();
        return false;
    }
    if (auto* const panel = dynamic_cast<engine::Scale9Sprite*>(node))
        return refreshNamedFrame(panel, pageSheets);
    return refreshNode(node, pageSheets, processSprite);
}

bool processSprite(engine::Sprite* sprite, const std::set<std::string>& pageSheets) {
    if (refreshNamedFrame(sprite, pageSheets))
        return true;
    // A part of an image is not what the page has under the image's name.
    if (!showsWholeFile(*sprite))
        return false;
    const std::string name(engine::lastPathComponent(sprite->getTexture()->getPath()));
    engine::SpriteFrame* const frame =
        engine::SpriteFrameCache::getInstance()->getSpriteFrameByName(name, pageSheets);
    if (!frame)
        return false;
    const engine::Size size = sprite->getContentSize();
    const engine::BlendFunc blend = sprite->getBlendFunc();
    sprite->setSpriteFrame(frame);
    sprite->setContentSize(size);
    sprite->setBlendFunc(blend);
    return true;
}

}  // namespace mtp
