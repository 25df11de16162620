/*
 * Maps stored properties to the setters of sprites, nine-slice sprites and progress timers.
 * Loaders for Sprite subclasses add a small table of their own, and names it lacks are looked up
 * in SpriteLoader's table. Helper functions serve properties that take more than one call, such as
 * a material with its parameters or an image chosen by language. Null sprite frames are skipped
 * for sprites and progress timers, but go to Scale9Sprite's setter as they are.
 */
#include "lumora/loaders/SpriteLoaders.h"

#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "engine_ext/sprite/CustomMaterial.h"
#include "lumora/loaders/PropertyTable.h"
#include "lumora/reader/ORVReader.h"

namespace lumora {
namespace {

using namespace kind;
using engine::ProgressTimer;
using engine::Scale9Sprite;
using engine::Sprite;

void setMaterialBall(Sprite& sprite, const lumora::MaterialBall& ball) {
    // The material has to be set first, because the parameters go to the object that the sprite
    // returns afterwards. If that is not a CustomMaterial, they are dropped.
    sprite.setCustomMaterial(ball.path);
    if (CustomMaterial* const material = dynamic_cast<CustomMaterial*>(sprite.getCustomMaterial())) {
        for (const auto& [name, value] : ball.params)
            material->setParamFloat(name, value);
    }
}

// Stores the map in the sprite, then shows the image that the localization manager picks from it.
// The picked value must be a list of two strings, sheet and frame name. For example, a list of
// "menu" and "title" loads the sheet "menu" and shows its frame "title". A list of another length,
// or an empty frame name, ends the function with only the map stored.
void setFramesByLanguage(SpriteI18n& sprite, const std::unordered_map<std::string, engine::Value>& frames,
                         ORVReader* reader) {
    sprite.setSpriteFrameI18n({frames.begin(), frames.end()});
    const engine::Value value = LocalizationMgrV2::getLocalizationContent(sprite.getSpriteFrameI18n());
    const engine::ValueVector& sheetAndFrame = value.asValueVector();
    if (sheetAndFrame.size() != 2 || sheetAndFrame[1].asString().empty())
        return;
    const std::string sheet = sheetAndFrame[0].asString();
    // In these two cases there is no sheet to load here, so the choice of image is left to the
    // sprite, which already has the map.
    if (sheet.empty() || sheet == SpriteI18n::regularFile) {
        sprite.showImageOfLanguage();
        return;
    }
    // The languages' sheets use the same names, so the right one must be there.
    reader->loadSpriteSheet(sheet);
    // If the frame is not found, the sprite keeps the image it has.
    if (engine::SpriteFrame* const frame =
            reader->getSpriteFrameByName(sheetAndFrame[1].asString(), sheet, true)) {
        sprite.setSpriteFrame(frame);
    }
}

// Casts only 0 and 1 to the enum. Another number, such as 2, leaves the timer's type unchanged but
// still counts as applied.
void setProgressType(ProgressTimer& timer, int type) {
    if (type == 0 || type == 1)
        timer.setType(static_cast<ProgressTimer::Type>(type));
}

}  // namespace

SpriteLoader::SpriteLoader() {
    // The table is static because the loader stores only a pointer to it, and because its contents
    // are the same for each instance.
    static const PropertiesOf<Sprite> properties{
        {spriteFrame, "displayFrame", unlessNull(&Sprite::setSpriteFrame)},
        {flip, "flip",
         [](Sprite& sprite, Flip flipped) {
             sprite.setFlippedX(flipped.x);
             sprite.setFlippedY(flipped.y);
         }},
        {blendFunc, "blendFunc", &Sprite::setBlendFunc},
        {check, "useMaterial", &Sprite::setMaterialEnable},
        {materialBall, "materialBall", setMaterialBall},
        {toggleGroup, "copyFlipXDir", &Sprite::setCopyFlipXDir},
        {toggleGroup, "copyFlipYDir", &Sprite::setCopyFlipYDir},
    };
    use(properties);
}

KelmFrameActionSpriteLoader::KelmFrameActionSpriteLoader() {
    static const PropertiesOf<KelmFrameActionSprite> properties{
        {string, "frameNamePrefix", &KelmFrameActionSprite::setFrameNamePrefix},
        {byte, "frameIndex", &KelmFrameActionSprite::setFrameIndex},
    };
    use(properties);
}

TiledPolygonSpriteLoader::TiledPolygonSpriteLoader() {
    static const PropertiesOf<TiledPolygonSprite> properties{
        {pbVertsFile, "pbVertsFile", &TiledPolygonSprite::setPbvertsFile},
    };
    use(properties);
}

SpriteI18nLoader::SpriteI18nLoader() {
    // The setter has a third parameter, so the table entry passes the reader on to it. The reader
    // must not be null when a sheet has to be loaded.
    static const PropertiesOf<SpriteI18n> properties{
        {spriteFrameI18n, "spriteFrameI18n", setFramesByLanguage},
    };
    use(properties);
}

Scale9SpriteLoader::Scale9SpriteLoader() {
    // Names are compared exactly, so "preferedSize" must keep the spelling of the incoming
    // property. The contentSize entry does nothing but stop that property from being passed on to
    // other handlers.
    static const PropertiesOf<Scale9Sprite> properties{
        {spriteFrame, "spriteFrame", &Scale9Sprite::setSpriteFrame},
        {size, "preferedSize", &Scale9Sprite::setPreferredSize},
        {size, "contentSize", ignored},
        {floatValue, "insetLeft", &Scale9Sprite::setInsetLeft},
        {floatValue, "insetTop", &Scale9Sprite::setInsetTop},
        {floatValue, "insetRight", &Scale9Sprite::setInsetRight},
        {floatValue, "insetBottom", &Scale9Sprite::setInsetBottom},
        {blendFunc, "blendFunc", &Scale9Sprite::setBlendFunc},
        {toggleGroup, "copyFlipXDir", &Scale9Sprite::setCopyFlipXDir},
        {toggleGroup, "copyFlipYDir", &Scale9Sprite::setCopyFlipYDir},
    };
    use(properties);
}

engine::Node* Scale9SpriteLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    Scale9Sprite* const sprite = Scale9Sprite::create();
    // Properties are applied to the node after its creation, so a stored anchor point can still
    // replace this one.
    sprite->setAnchorPoint({0, 0});
    return sprite;
}

ProgressTimerLoader::ProgressTimerLoader() {
    // Both points use the point kind, so a position property with the same name would not match
    // these entries.
    static const PropertiesOf<ProgressTimer> properties{
        {integerLabeled, "type", setProgressType},
        {point, "midpoint", &ProgressTimer::setMidpoint},
        {point, "barChangeRate", &ProgressTimer::setBarChangeRate},
        {floatValue, "percentage", &ProgressTimer::setPercentage},
        {spriteFrame, "displayFrame",
         [](ProgressTimer& timer, engine::SpriteFrame* frame) {
             // The new sprite replaces the empty one from createNode(). With a null frame the
             // empty one stays.
             if (frame)
                 timer.setSprite(Sprite::createWithSpriteFrame(frame));
         }},
    };
    use(properties);
}

engine::Node* ProgressTimerLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    // The timer gets a sprite at once, so it has one even if no displayFrame property follows.
    return ProgressTimer::create(Sprite::create());
}

}  // namespace lumora
