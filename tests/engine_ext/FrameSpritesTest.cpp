/*
 * Tests two sprites that choose their own frame: SpriteI18n by the current language, and
 * KelmFrameActionSprite by a name prefix and a number. The frames come from sheets written to a
 * test folder or are put straight into the shared SpriteFrameCache. The localization hooks and the
 * language are shared as well, so the fixture sets both for each test.
 */
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "engine_ext/sprite/KelmFrameActionSprite.h"
#include "engine_ext/sprite/SpriteI18n.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

/// The tests identify sprites by the width of their frames.
class FrameSpritesTest : public PictureTest {
protected:
    FrameSpritesTest() {
        openPicture(40, 40);
        installLocalizationHooks();
        LocalizationMgrV2::getInstance()->setCurrentLanguageCode("en");
    }
    ~FrameSpritesTest() override { LabelLocalizer::install(nullptr); }

    /// Writes a sprite sheet with the single frame "title.png".
    void writeSheet(const std::string& name, int width) {
        folder.paint(name + ".png", 32, 32, [](int, int) { return engine::red; });
        // A width of 5 gives the size "{5,4}" and the rectangle "{{0,0},{5,4}}". The width must
        // not exceed the 32 pixels of the painted picture.
        const std::string size = "{" + std::to_string(width) + ",4}";
        const Value frame(
            ValueMap{{"textureRect", Value("{{0,0}," + size + "}")}, {"spriteSourceSize", Value(size)}});
        const ValueMap sheet{
            {"frames", Value(ValueMap{{"title.png", frame}})},
            {"metadata", Value(ValueMap{{"format", Value(3)}, {"textureFileName", Value(name + ".png")}})}};
        FileUtils::getInstance()->writeValueMapToFile(sheet, folder.path() + name + ".plist");
    }

    static Value entry(std::initializer_list<const char*> parts) {
        ValueVector list;
        for (const char* part : parts)
            list.emplace_back(part);
        return Value(std::move(list));
    }

    TestAssets folder;
};

TEST_F(FrameSpritesTest, PictureFollowsTheLanguage) {
    writeSheet("english", 5);
    writeSheet("german", 7);
    folder.paint("french.png", 9, 4, [](int, int) { return engine::blue; });
    const RefPtr<SpriteI18n> sprite = SpriteI18n::create();
    // An entry names the sheet first and the picture second.
    sprite->setSpriteFrameI18n({{"en", entry({"english.plist", "title.png"})},
                                {"de", entry({"german.plist", "title.png"})},
                                {"fr", entry({"", "french.png"})},
                                {"it", entry({"Use regular file", "french.png"})},
                                {"es", entry({"english.plist", "title.png", "more"})},
                                {"nl", entry({"english.plist", "unknown.png"})}});
    draw(sprite.get());
    EXPECT_EQ(sprite->getContentSize().width, 0) << "the first picture is the maker's matter";

    const struct {
        const char* code;
        float width;
    } cases[] = {{"en", 5}, {"de", 7}, {"fr", 9}, {"de-AT", 7}, {"it", 9}, {"nl", 9}, {"es", 9}, {"ru", 5}};
    for (const auto& item : cases) {
        LocalizationMgrV2::getInstance()->setCurrentLanguageCode(item.code);
        EXPECT_EQ(sprite->getContentSize().width, item.width) << item.code;
    }
}

TEST_F(FrameSpritesTest, FramesByPrefixAndNumber) {
    folder.paint("any.png", 8, 4, [](int, int) { return engine::green; });
    // The name is the prefix, the number and ".png", so index 3 with "coin_" finds this frame.
    SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::create("any.png"), "coin_3.png");
    const RefPtr<KelmFrameActionSprite> sprite = KelmFrameActionSprite::create();
    sprite->setFrameIndex(3);
    sprite->setFrameNamePrefix("coin_");
    EXPECT_EQ(sprite->getSpriteFrame(), nullptr) << "the prefix waits for the next index";
    // The same index must be applied again rather than skipped as unchanged, since this call
    // brings the new prefix into effect.
    sprite->setFrameIndex(3);
    EXPECT_EQ(sprite->getContentSize(), Size(8, 4));
    sprite->setFrameIndex(-1);
    EXPECT_EQ(sprite->getContentSize(), Size(8, 4)) << "no such frame";

    SpriteFrameCache& frames = *SpriteFrameCache::getInstance();
    // Both sheets use the same frame names and differ only in width; the last argument, "5" or
    // "7", tells them apart.
    for (const int width : {5, 7}) {
        const std::string size = "{" + std::to_string(width) + ",4}";
        const Value frame(
            ValueMap{{"textureRect", Value("{{0,0}," + size + "}")}, {"spriteSourceSize", Value(size)}});
        frames.addSpriteFramesWithDictionary(
            {{"frames", Value(ValueMap{{"gem_1.png", frame}, {"gem_2.png", frame}})}},
            SpriteFrame::create("any.png")->getTexture(), std::to_string(width));
    }
    // Starting from a frame of sheet "7" ties the sprite to that sheet. "gem_2.png" exists in
    // both, and width 5 would mean it came from the wrong one.
    sprite->setSpriteFrame(frames.findSpriteFrameByName("gem_1.png", "7"));
    sprite->setFrameNamePrefix("gem_");
    sprite->setFrameIndex(2);
    EXPECT_EQ(sprite->getContentSize().width, 7) << "the other sheet's gems are not its own";
}

}  // namespace
}  // namespace engine
