#include "engine_ext/sprite/SpriteI18n.h"

#include "engine/files/FileUtils.h"
#include "engine/label/LabelI18nComponent.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/localization/LocalizationMgrV2.h"

using engine::SpriteFrame;
using engine::SpriteFrameCache;

namespace {

SpriteFrame* findFrame(const std::string& sheet, const std::string& name) {
    SpriteFrameCache& frames = *SpriteFrameCache::getInstance();
    if (sheet.empty() || sheet == SpriteI18n::regularFile) {
        // Files may have been packed into a sheet after the scene was made.
        const bool isPacked = !engine::FileUtils::getInstance()->isRegularFile(name);
        SpriteFrame* const packed = isPacked ? frames.findSpriteFrameByName(name) : nullptr;
        return packed ? packed : SpriteFrame::create(name);
    }
    frames.addSpriteFramesWithFile(sheet);
    // Sprite sheets for different languages may use the same frame name, so search only this sheet.
    return frames.getSpriteFrameByName(name, {sheet});
}

}  // namespace

SpriteI18n* SpriteI18n::create() {
    return engine::create<SpriteI18n>();
}

bool SpriteI18n::init() {
    return Sprite::init() && engine::LabelI18nComponent::addTo(this, [this] { showImageOfLanguage(); });
}

void SpriteI18n::showImageOfLanguage() {
    const engine::Value content = LocalizationMgrV2::getLocalizationContent(table_);
    const engine::ValueVector& parts = content.asValueVector();
    if (parts.size() != 2)
        return;
    if (SpriteFrame* const frame = findFrame(parts[0].asString(), parts[1].asString()))
        setSpriteFrame(frame);
}
