/*
 * Checks how sprites, numbered and translated sprites, nine-slice sprites, progress timers and
 * colour layers take their properties from a scene. The fixture paints two small pictures and
 * registers them as sprite frames, and the tests load nodes that name them. Pictures are told
 * apart by frame name or, where names coincide, by their width. The frame cache, the language and
 * the engine settings are shared by the whole process, so the test that changes language and
 * settings sets them again at its end.
 */
#include "lumora/loaders/SpriteLoaders.h"

#include "content/SheetPacker.h"
#include "engine/base/EngineConfig.h"
#include "engine/sprite/LayerGradient.h"
#include "engine/sprite/MenuItemImage.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "engine_ext/ui/OrvSafeAreaLayer.h"
#include "tests/lumora/LoaderTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Size;
using engine::Vec2;

/// Provides the images "coin_1.png" and "coin_2.png", which are 1 and 2 pixels wide.
class SpriteLoaderTest : public LoaderTest {
protected:
    // The frames are registered under their file names, so scene values can name them without a
    // sheet.
    SpriteLoaderTest() {
        for (const int width : {1, 2}) {
            const std::string name = "coin_" + std::to_string(width) + ".png";
            folder.paint(name, width, 1, [](int, int) { return engine::red; });
            engine::SpriteFrameCache::getInstance()->addSpriteFrame(engine::SpriteFrame::create(name), name);
        }
    }

    // A sprite without a frame gives "none", so that a missing picture fails as a readable
    // comparison instead of dereferencing null.
    static std::string pictureOf(const engine::Sprite* sprite) {
        return sprite->getSpriteFrame() ? sprite->getSpriteFrame()->getName() : "none";
    }
};

TEST_F(SpriteLoaderTest, SpritesTakeTheirLooks) {
    // The displayFrame is given three times: a known frame, a frame that does not exist and a
    // plain string. Neither of the later two may replace the first, hence "coin_2.png" below,
    // although "coin_1.png" is a registered frame as well.
    const engine::Sprite* const sprite =
        load<engine::Sprite>("CCSprite", {{"displayFrame", spriteFrame("coin_2.png")},
                                          {"flip", flip(true, false)},
                                          {"blendFunc", blendFunc(770, 1)},
                                          {"useMaterial", check(true)},
                                          {"opacity", byte(9)},
                                          {"displayFrame", spriteFrame("missing.png")},
                                          {"flipX", check(true)},
                                          {"displayFrame", string("coin_1.png")}});
    EXPECT_EQ("coin_2.png", pictureOf(sprite));
    EXPECT_TRUE(sprite->isFlippedX());
    EXPECT_FALSE(sprite->isFlippedY());
    EXPECT_EQ((engine::BlendFunc{770, 1}), sprite->getBlendFunc());
    EXPECT_TRUE(sprite->getMaterialEnable());
    EXPECT_EQ(9, sprite->getOpacity());
}

// The name is put together from the prefix and the number: "coin_" and 2 give "coin_2.png", so the
// ending is not part of the scene.
TEST_F(SpriteLoaderTest, NumberedSpritesShowTheirFrame) {
    const auto* const sprite = load<KelmFrameActionSprite>(
        "KelmFrameActionSprite",
        {{"frameNamePrefix", string("coin_")}, {"frameIndex", byte(2)}, {"flip", flip(false, true)}});
    EXPECT_EQ("coin_2.png", pictureOf(sprite));
    EXPECT_TRUE(sprite->isFlippedY());
}

// Runs in two parts: first which language's entry is chosen, then where the picture of the chosen
// entry comes from.
TEST_F(SpriteLoaderTest, TranslatedSpritesShowTheFrameOfTheLanguage) {
    LocalizationMgrV2& languages = *LocalizationMgrV2::getInstance();
    // Kept to be restored in the last line, because the language manager is a single instance that
    // outlives this test.
    const std::string previous = languages.getCurrentLanguageCode();
    languages.setCurrentLanguageCode("de");

    // With "de" as the language, its own entry wins over "en". Without a "de" entry the one for
    // "en" is used. A "de" entry with an empty name, or no entries at all, leave the sprite
    // without a frame.
    const std::pair<SceneValue, std::string> cases[] = {
        {spriteFrameI18n({{"de", {"coin_2.png", ""}}, {"en", {"coin_1.png", ""}}}), "coin_2.png"},
        {spriteFrameI18n({{"en", {"coin_1.png", ""}}}), "coin_1.png"},
        {spriteFrameI18n({{"de", {"", ""}}}), "none"},
        {spriteFrameI18n({}), "none"},
    };
    for (const auto& [frames, shown] : cases)
        EXPECT_EQ(shown, pictureOf(load<SpriteI18n>("CCSpriteI18n", {{"spriteFrameI18n", frames}})));

    // The sheets and files of the languages use the same names.
    for (const auto& [sheet, width] : {std::pair("english", 3), std::pair("german", 5), std::pair("", 7)}) {
        // Each round paints over the same file, with a width of 3, 5 and then 7. The first two are
        // packed into a sheet before the next round replaces them, and the last stays as the loose
        // file. A width thus tells which source a "title.png" came from.
        folder.paint("title.png", width, 1, [](int, int) { return engine::red; });
        // The last round has an empty sheet name, so nothing is packed and the picture stays
        // loose.
        if (*sheet)
            content::packSheet({folder.path("title.png")}, folder.path(sheet + std::string(".png")));
    }
    engine::SpriteFrameCache& cache = *engine::SpriteFrameCache::getInstance();
    // Makes "title.png" known to the cache from the English sheet, so that a lookup by name alone
    // would give the width 3, which no case below accepts.
    cache.addSpriteFramesWithFile("english.plist");
    // This name exists only as a cached frame, with the picture that is 2 wide; the test paints no
    // file called "packed.png".
    cache.addSpriteFrame(engine::SpriteFrame::create("coin_2.png"), "packed.png");
    // Both settings are static and would reach into later tests, so they are set again after the
    // loop.
    EngineConfig::setIgnoreCCBPath(true);
    EngineConfig::setDefaultEmptyPic("coin_1.png");
    // The German sheet must give 5 even though the cache knows the English frame of that name.
    // "Use regular file" must give the loose file with 7, or, for "packed.png", the cached frame
    // with 2. The picture set as the default one is 1 wide, so it would show up as a wrong width.
    const struct {
        const char *picture, *sheet;
        float width;
    } titles[] = {{"title.png", "german.plist", 5},
                  {"title.png", "Use regular file", 7},
                  {"packed.png", "Use regular file", 2}};
    for (const auto& [picture, sheet, width] : titles) {
        const SceneValue frames =
            spriteFrameI18n({{"en", {"title.png", "english.plist"}}, {"de", {picture, sheet}}});
        EXPECT_EQ(width,
                  load<SpriteI18n>("CCSpriteI18n", {{"spriteFrameI18n", frames}})->getContentSize().width);
    }
    EngineConfig::setDefaultEmptyPic("");
    EngineConfig::setIgnoreCCBPath(false);
    languages.setCurrentLanguageCode(previous);
}

// The preferred size must hold against both the contentSize of 7 by 7 and the frame of 2 by 1
// pixels, which come after it in the list. The insets are four different numbers, so that sides
// mixed up would be noticed.
TEST_F(SpriteLoaderTest, NineSliceSpritesAreAsLargeAsPreferred) {
    const auto* const sprite =
        load<engine::Scale9Sprite>("CCScale9Sprite", {{"preferedSize", size(30, 20)},
                                                      {"contentSize", size(7, 7)},
                                                      {"spriteFrame", spriteFrame("coin_2.png")},
                                                      {"insetLeft", floatValue(1)},
                                                      {"insetTop", floatValue(2)},
                                                      {"insetRight", floatValue(3)},
                                                      {"insetBottom", floatValue(4)}});
    EXPECT_EQ(Size(30, 20), sprite->getContentSize());
    // The scene sets no anchor point, so this is the value that a loaded node has by itself.
    EXPECT_EQ(Vec2(0, 0), sprite->getAnchorPoint());
    EXPECT_EQ("coin_2.png", sprite->getSpriteFrame()->getName());
    EXPECT_EQ(1, sprite->getInsetLeft());
    EXPECT_EQ(2, sprite->getInsetTop());
    EXPECT_EQ(3, sprite->getInsetRight());
    EXPECT_EQ(4, sprite->getInsetBottom());
}

// The type is given twice, as 1 and then as 2, and the timer must be a Bar after both. The two
// coordinates of midpoint and of barChangeRate differ, so swapped axes would fail.
TEST_F(SpriteLoaderTest, ProgressTimersTakeTheirShape) {
    const auto* const timer =
        load<engine::ProgressTimer>("CCProgressTimer", {{"displayFrame", spriteFrame("coin_2.png")},
                                                        {"type", integerLabeled(1)},
                                                        {"type", integerLabeled(2)},
                                                        {"midpoint", point(0, 0.25f)},
                                                        {"barChangeRate", point(1, 0)},
                                                        {"percentage", floatValue(40)},
                                                        {"opacity", byte(9)}});
    // The timer keeps its picture in a sprite of its own, so the frame is looked up there.
    EXPECT_EQ("coin_2.png", pictureOf(timer->getSprite()));
    EXPECT_EQ(engine::ProgressTimer::Type::Bar, timer->getType());
    EXPECT_EQ(Vec2(0, 0.25f), timer->getMidpoint());
    EXPECT_EQ(Vec2(1, 0), timer->getBarChangeRate());
    EXPECT_EQ(40, timer->getPercentage());
    EXPECT_EQ(9, timer->getOpacity());
}

// Covers plain, gradient and safe area layers, with one log check at the end for all of them.
TEST_F(SpriteLoaderTest, LayersTakeTheirColours) {
    const auto* const plain = load<engine::LayerColor>(
        "CCLayerColor",
        {{"color", color3(1, 2, 3)}, {"blendFunc", blendFunc(1, 1)}, {"isTouchEnabled", check(true)}});
    EXPECT_EQ((engine::Color3B{1, 2, 3}), plain->getColor());
    EXPECT_EQ((engine::BlendFunc{1, 1}), plain->getBlendFunc());
    EXPECT_TRUE(plain->isTouchEnabled());

    // Start and end get different colours and opacities, so that a mix-up of the two ends cannot
    // pass.
    const auto* const gradient =
        load<engine::LayerGradient>("CCLayerGradient", {{"startColor", color3(1, 2, 3)},
                                                        {"endColor", color3(4, 5, 6)},
                                                        {"startOpacity", byte(7)},
                                                        {"endOpacity", byte(8)},
                                                        {"vector", point(1, 0)}});
    EXPECT_EQ((engine::Color3B{1, 2, 3}), gradient->getStartColor());
    EXPECT_EQ((engine::Color3B{4, 5, 6}), gradient->getEndColor());
    EXPECT_EQ(7, gradient->getStartOpacity());
    EXPECT_EQ(8, gradient->getEndOpacity());
    EXPECT_EQ(Vec2(1, 0), gradient->getVector());

    // Loaded without properties first, to learn the size that the layer takes by itself. The
    // second layer must have that same size and stay at the origin, whatever position and
    // contentSize the scene asks for.
    const Size whole = load<OrvSafeAreaLayer>("OrvSafeAreaLayer")->getContentSize();
    const auto* const safe = load<OrvSafeAreaLayer>(
        "OrvSafeAreaLayer", {{"position", position(5, 5)}, {"contentSize", size(7, 7)}});
    EXPECT_EQ(Vec2(), safe->getPosition());
    EXPECT_EQ(whole, safe->getContentSize());
    // The position and size that had no effect must not have been logged either.
    EXPECT_EQ("", log.text());
}

}  // namespace
}  // namespace lumora
