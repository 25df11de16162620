/*
 * Checks from which sheet an image is taken once an area has merged some images into a page of its
 * own. The constructor packs three sheets with overlapping names and tells the batch service what
 * the area "shop" has merged. The test then asks `SceneImages` and the animation manager for the
 * same images, and both have to return the same frame from the expected sheet, whatever the
 * setting for ignoring paths.
 */
#include "content/SheetPacker.h"
#include "engine/base/EngineConfig.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "lumora/reader/SceneImages.h"
#include "tests/lumora/SceneTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/MemorySettings.h"

namespace lumora {
namespace {

/// The area "shop" has merged "title.png" of the sheet "english.plist". All other images have stayed in their
/// sheets, and those of "german.plist" have the same names.
class MergedImagesTest : public SceneTest {
protected:
    MergedImagesTest() {
        pack("page", {"title.png"});
        pack("english", {"title.png", "coin.png"});
        pack("german", {"title.png", "coin.png"});
        // This is a reference to the service's own data, so the assignments below take effect
        // there at once.
        mtp::ModAreaDat& area = mtp::TexBatchService::getInstance()->getArea("shop")->getData();
        area.status = mtp::AreaStatus::Merged;
        area.plist = {"page.plist"};
        area.rawPlistInfo = {{"english.plist", {"title.png"}}};
    }
    // The setting is global and the test leaves it switched on, which would affect later tests.
    ~MergedImagesTest() override { EngineConfig::setIgnoreCCBPath(false); }

    // Paints the pictures, packs them into a sheet and adds its frames to the shared cache. All
    // pictures are the same red square, so a frame's origin shows only in `getPlist()`. The source
    // pictures are overwritten by the next sheet that uses their names.
    void pack(const std::string& sheet, const std::vector<std::string>& names) const {
        std::vector<std::string> pictures;
        for (const std::string& name : names) {
            folder.paint("source/" + name, 4, 4, [](int, int) { return engine::red; });
            pictures.push_back(folder.path("source/" + name));
        }
        content::packSheet(pictures, folder.path(sheet + ".png"));
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet + ".plist");
    }

    const FakeDevice device;
    MemorySettings settings;
};

TEST_F(MergedImagesTest, ComeFromThePageOnlyIfTheyAreOnIt) {
    // "title.png" of the English sheet was merged and comes from the page. The German one shares
    // only the name, and "coin.png" was not merged, so these have to come from their own sheets.
    const struct {
        const char *frame, *sheet, *source;
    } cases[] = {{"title.png", "english.plist", "page.plist"},
                 {"title.png", "", "page.plist"},
                 {"title.png", "german.plist", "german.plist"},
                 {"coin.png", "german.plist", "german.plist"},
                 {"coin.png", "", "english.plist"}};
    // Both ways of finding an image need the area's name, or they could not know about its page.
    const auto timelines = engine::adopt(new ORVAnimationManager());
    timelines->setAreaId("shop");
    SceneImages images;
    images.areaId = "shop";
    for (const bool isPlain : {false, true}) {
        EngineConfig::setIgnoreCCBPath(isPlain);
        for (const auto& [name, sheet, source] : cases) {
            SCOPED_TRACE(testing::Message() << name << " of \"" << sheet << "\", " << isPlain);
            const engine::SpriteFrame* const frame = images.find(name, sheet, false);
            ASSERT_TRUE(frame);
            EXPECT_EQ(source, frame->getPlist());
            // Compares pointers, so a second frame with equal contents would not pass.
            EXPECT_EQ(frame, timelines->getSpriteFrameByName(name, sheet, false));
        }
    }
}

}  // namespace
}  // namespace lumora
