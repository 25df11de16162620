/*
 * Sends merge requests to TexBatchService and checks which images end up on the pages of an area.
 * A request makes its area Merging at once, the packing runs in the background, and the area
 * becomes Merged while the stage is stepped. A test therefore sends a request, waits for the
 * status or for the version of the request, and then looks for frames in the sheets that the
 * result names. The service is a single object that outlives the tests, so areas, versions and the
 * global switch carry over unless a test takes care.
 */
#include "engine_ext/texmerge/TexBatchService.h"

#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/MergeFolder.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/Picture.h"
#include "tests/tools/TestAssets.h"

namespace mtp {
namespace {

using Code = ResponseMergeFntResult::Code;

class TexBatchServiceTest : public engine::EngineTest {
protected:
    TexBatchServiceTest() {
        // Another test may have created the service, with another device.
        openMergeFolder();
        // Two of the three pictures differ only in their folder, which the test about shared names
        // needs.
        for (const char* const name : {"a.png", "b.png", "folder/a.png"})
            assets.paint(name, 4, 4, [](int, int) { return engine::red; });
    }

    static RequestMergeImage images(const std::string& areaId, const std::set<std::string>& files) {
        RequestMergeImage request;
        request.areaId = areaId;
        request.singleImages = files;
        return request;
    }

    /// Writes a sprite sheet whose frames are all the same part of a.png.
    void writeSheet(const std::string& name, const std::vector<std::string>& frames) const {
        std::string text = "<plist><dict><key>frames</key><dict>";
        for (const std::string& frame : frames)
            text +=
                "<key>" + frame + "</key><dict><key>textureRect</key><string>{{0,0},{2,2}}</string></dict>";
        assets.write(name, text +
                               "</dict><key>metadata</key><dict><key>textureFileName</key>"
                               "<string>a.png</string></dict></dict></plist>");
    }

    AreaStatus statusOf(const std::string& areaId) { return service.getMergeResult(areaId).status; }
    // Returns at once if the area is already merged, so after a further request it is a real wait
    // only if that request had something new.
    bool waitUntilMerged(const std::string& areaId) {
        return stage.stepUntil([&] { return statusOf(areaId) == AreaStatus::Merged; });
    }
    /// Returns the names of those images that the area's pages have.
    std::set<std::string> findMerged(const std::string& areaId, const std::set<std::string>& names) {
        // Only the area's own sheets are searched. A frame of the same name may also be loaded
        // from a source sheet, and would otherwise count as merged.
        const std::set<std::string> sheets = service.getMergeResult(areaId).plists;
        std::set<std::string> merged;
        for (const std::string& name : names) {
            if (engine::SpriteFrameCache::getInstance()->getSpriteFrameByName(name, sheets))
                merged.insert(name);
        }
        return merged;
    }

    /// An area that no other test has merged. The service keeps its areas.
    const std::string area = testing::UnitTest::GetInstance()->current_test_info()->name();
    LogCapture log;
    FakeDevice device;
    MemorySettings settings;
    TestAssets assets;
    // Stands last because members are initialised in order: if this call creates the service, the
    // device, the settings and the assets are already there.
    TexBatchService& service = *TexBatchService::getInstance();
};

TEST_F(TexBatchServiceTest, ARegisteredRequestWaitsForItsTrigger) {
    service.preSetMerge(images(area, {"a.png"}), {});
    // A second registration for the area replaces the first one. That is why a.png is missing from
    // the page at the end.
    service.preSetMerge(images(area, {"b.png"}), {});
    service.requestMerge("unknown");
    EXPECT_EQ(AreaStatus::NotMerged, statusOf(area));

    service.requestMerge(area);
    EXPECT_EQ(AreaStatus::Merging, statusOf(area));
    ASSERT_TRUE(waitUntilMerged(area));
    EXPECT_EQ((std::set<std::string>{"b.png"}), findMerged(area, {"a.png", "b.png"}));
    EXPECT_EQ(AreaStatus::Merged, service.getMergeResultOfSigleImg(area, "b.png").status);
    // For an image that a merged area does not have, the answer is Merging, not NotMerged.
    EXPECT_EQ(AreaStatus::Merging, service.getMergeResultOfSigleImg(area, "a.png").status);
}

TEST_F(TexBatchServiceTest, MergesAgainOnlyForSomethingNew) {
    RequestMergeImage request = images(area, {"a.png"});
    service.requestMerge(request, {});
    ASSERT_TRUE(waitUntilMerged(area));
    // The last field is the text whose characters are wanted. It is empty here, so there is
    // nothing to make a font of.
    service.requestMerge(request, {{{"a.fnt", "small.fnt", "", "", ""}}});
    EXPECT_EQ(AreaStatus::Merged, statusOf(area)) << "a font without text is not needed";

    // A new version is reason enough to merge, even though the images are the same.
    request.version = 1;
    service.requestMerge(request, {});
    EXPECT_EQ(AreaStatus::Merging, statusOf(area));
    // This request arrives while version 1 is still being merged. Both versions must appear one
    // after the other, so the later request neither cancels the earlier one nor gets lost.
    request.version = 2;
    service.requestMerge(request, {});
    ASSERT_TRUE(stage.stepUntil([&] { return service.getMergeResult(area).version == 1; }));
    ASSERT_TRUE(stage.stepUntil([&] { return service.getMergeResult(area).version == 2; }));
    // Names b.png alone, yet a.png must stay on the page: the images of successive requests add
    // up.
    service.requestMerge(images(area, {"b.png"}), {});
    ASSERT_TRUE(waitUntilMerged(area));
    EXPECT_EQ((std::set<std::string>{"a.png", "b.png"}), findMerged(area, {"a.png", "b.png"}));
}

TEST_F(TexBatchServiceTest, ASheetWithoutFrameNamesIsMergedWhole) {
    writeSheet("sheet.plist", {"x.png", "y.png"});
    const std::set<std::string> all{"x.png", "y.png"};
    const std::set<std::string> requests[] = {{"x.png"}, {}, {"x.png"}};
    // The version rises with each request, so that each is merged and the wait can tell its result
    // from the one before.
    for (int32_t version = 1; const std::set<std::string>& names : requests) {
        RequestMergeImage request = images(area, {});
        request.version = version;
        request.plists = {{"sheet.plist", names}};
        service.requestMerge(request, {});
        ASSERT_TRUE(stage.stepUntil([&] { return service.getMergeResult(area).version == version; }));
        // The first request gets the one frame it names and the second the entire sheet. The third
        // names one frame again, but an area that has the whole sheet is not narrowed down.
        EXPECT_EQ(version == 1 ? names : all, findMerged(area, all)) << "request " << version;
        ++version;
    }
}

TEST_F(TexBatchServiceTest, UnloadsReplacedFramesIfAskedTo) {
    engine::SpriteFrameCache& frames = *engine::SpriteFrameCache::getInstance();
    RequestMergeImage request = images(area, {});
    request.plists = {{"source.plist", {"x.png"}}};
    for (const bool unload : {false, true}) {
        // Both sheets are written and loaded anew in each round, so that each starts with both in
        // the cache.
        for (const char* const sheet : {"source.plist", "previous.plist"}) {
            writeSheet(sheet, {"x.png"});
            frames.addSpriteFramesWithFile(sheet);
        }
        // Pretends that an earlier merge left this page, which gives the request something to
        // replace.
        service.getArea(area)->getData().plist = {"previous.plist"};
        // The request is otherwise the same in both rounds and would not be merged again without a
        // new version.
        ++request.version;
        request.removeRawFrames = request.removeLastMergeFrames = unload;
        service.requestMerge(request, {});
        ASSERT_TRUE(stage.stepUntil([&] { return service.getMergeResult(area).version == request.version; }));
        // A sheet must be loaded exactly if unloading was not asked for, hence the two values have
        // to differ.
        EXPECT_NE(unload, frames.isSpriteFramesWithFileLoaded("source.plist"));
        EXPECT_NE(unload, frames.isSpriteFramesWithFileLoaded("previous.plist"));
    }
    // Asked for without a sheet, the frame now comes from the merged page and no longer from the
    // source.
    EXPECT_EQ("mergetexture_" + area + ".plist", frames.getSpriteFrameByName("x.png")->getPlist());
}

TEST_F(TexBatchServiceTest, PacksInTheBackground) {
    service.requestMerge(images(area, {"a.png"}), {});
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    const std::string page = device.writablePath() + "mergeTexture/mergetexture_" + area + ".webp";
    // The stage is deliberately not stepped here. If packing or writing needed a frame of this
    // thread, the file would not appear, and the loop would end at the deadline.
    while (!std::filesystem::exists(page) && std::chrono::steady_clock::now() < deadline)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(std::filesystem::exists(page)) << "although this thread has run no frame";
}

// The two areas that cannot give a page are requested first, so they would hold up the third if
// the service got stuck on them.
TEST_F(TexBatchServiceTest, AnAreaWithoutReadableImagesBlocksNoOther) {
    assets.write("damaged.png", "PNG");
    service.requestMerge(images("nothing", {}), {});
    service.requestMerge(images("damaged", {"damaged.png", "missing.png"}), {});
    service.requestMerge(images(area, {"damaged.png", "a.png"}), {});
    ASSERT_TRUE(waitUntilMerged(area));
    EXPECT_EQ((std::set<std::string>{"a.png"}), findMerged(area, {"damaged.png", "a.png"}));
    // An area without any usable image goes back to NotMerged instead of staying at Merging.
    EXPECT_EQ(AreaStatus::NotMerged, statusOf("nothing"));
    EXPECT_EQ(AreaStatus::NotMerged, statusOf("damaged"));
}

TEST_F(TexBatchServiceTest, LeavesOutImagesThatShareTheirName) {
    writeSheet("x.plist", {"x.png", "both.png"});
    writeSheet("y.plist", {"y.png", "ui/both.png"});
    // On the page a.png and folder/a.png would both be called a.png. Neither is taken, rather than
    // one of them by chance. The same holds for both.png and ui/both.png, which come from
    // different sheets.
    RequestMergeImage request = images(area, {"a.png", "folder/a.png", "b.png"});
    request.plists = {{"x.plist", {}}, {"y.plist", {}}};
    service.requestMerge(request, {});
    ASSERT_TRUE(waitUntilMerged(area));
    EXPECT_EQ((std::set<std::string>{"b.png", "x.png", "y.png"}),
              findMerged(area, {"a.png", "b.png", "both.png", "x.png", "y.png"}));
    EXPECT_THAT(log.text(), testing::HasSubstr("several images are called a.png"));
    EXPECT_THAT(log.text(), testing::HasSubstr("several images are called both.png"));
}

TEST_F(TexBatchServiceTest, TriesAgainUntilThePagesCanBeWritten) {
    const std::string page = device.writablePath() + "mergeTexture/mergetexture_" + area + ".plist";
    // A folder with something in it lies at the path of the sheet, so the file cannot be written
    // there.
    std::filesystem::create_directories(page + "/in the way");
    service.requestMerge(images(area, {"a.png"}), {});
    ASSERT_TRUE(stage.stepUntil([&] { return log.text().find("cannot be written") != std::string::npos; }));
    const auto finishPacking = [&] { return stage.finishTasks(engine::TaskPool::Queue::Other); };
    ASSERT_TRUE(finishPacking());  // The pause begins only then.
    // This is enough for the first pause. The second attempt fails as well, since the folder is
    // still in the way.
    step(1, 10);
    ASSERT_TRUE(finishPacking());

    std::filesystem::remove_all(page);
    // The same step as before no longer reaches the end of the pause, although writing would work
    // by now. One more is needed.
    step(1, 10);
    ASSERT_TRUE(finishPacking());
    EXPECT_EQ(AreaStatus::Merging, statusOf(area)) << "the pauses grow";
    step(1, 10);
    EXPECT_TRUE(waitUntilMerged(area));
}

TEST_F(TexBatchServiceTest, TellsWhichReducedFontHasATextsCharacters) {
    // Fills in the area's data by hand, so the answers can be checked without making any font.
    ModAreaDat& dat = service.getArea(area)->getData();
    dat.status = AreaStatus::Merged;
    // Leads from the original font to its reduced one. The next map tells for each reduced font
    // whether it could be made and which characters it has. As forgotten.fnt is absent there,
    // c.fnt has no reduced font.
    dat.oldFntInfo = {
        {"a.fnt", {"small.fnt", true}}, {"b.fnt", {"failed.fnt", true}}, {"c.fnt", {"forgotten.fnt", true}}};
    dat.newFntInfo = {{"small.fnt", {true, {U'A', U'B'}}}, {"failed.fnt", {false, {U'A'}}}};

    struct {
        const char* font;
        const char* text;
        bool isUsable;
        Code code;
        const char* newFont;
    } const cases[] = {
        {"a.fnt", "", true, Code::Covered, "small.fnt"},
        {"a.fnt", "ABBA", true, Code::Covered, "small.fnt"},
        {"a.fnt", "ABC", false, Code::LacksCharacters, "small.fnt"},
        {"b.fnt", "A", false, Code::Covered, "failed.fnt"},
        {"c.fnt", "A", false, Code::NoReducedFont, ""},
        {"d.fnt", "A", false, Code::UnknownFont, ""},
        {"small.fnt", "A", false, Code::IsReducedFont, ""},
    };
    // The code tells about the characters, while usable also needs a font that could be made:
    // failed.fnt has the A and is Covered, but not usable. An empty text is covered by any font
    // that was made.
    for (const auto& [font, text, isUsable, code, newFont] : cases) {
        const ResponseMergeFntResult result = service.getMergeResultOfFnt(area, font, text);
        EXPECT_EQ(isUsable, result.usable) << font << ", " << text;
        EXPECT_EQ(code, result.code) << font << ", " << text;
        EXPECT_EQ(newFont, result.newFntName) << font << ", " << text;
    }
    // The font still has the character, but while its area is merging it must not be used.
    dat.status = AreaStatus::Merging;
    EXPECT_FALSE(service.getMergeResultOfFnt(area, "a.fnt", "A").usable);
}

TEST_F(TexBatchServiceTest, AFontThatCouldNotBeMadeAtFirstIsMergedLater) {
    const Picture picture(stage, 1, 1);
    const engine::BitmapFontFolder fonts;
    // Only the path exists so far, not the file. The area is merged without the font instead of
    // waiting for it.
    const std::string font = fonts.path("late.fnt");
    service.requestMerge(images(area, {"a.png"}), {{{font, "small.fnt", "", "", "A"}}});
    ASSERT_TRUE(waitUntilMerged(area));
    EXPECT_FALSE(service.getMergeResultOfFnt(area, font, "A").usable);

    fonts.write("late.fnt", U"A", 5);
    // This request names no font. The one from the first request is remembered, and as it is still
    // missing, it is tried again. Its image appears on the page as small.png.
    service.requestMerge(images(area, {"a.png"}), {});
    ASSERT_TRUE(stage.stepUntil([&] { return service.getMergeResultOfFnt(area, font, "A").usable; }));
    EXPECT_EQ((std::set<std::string>{"a.png", "small.png"}), findMerged(area, {"a.png", "small.png"}));

    fonts.write("late.fnt", U"AB", 5);
    // Asks for the B alone. That AB becomes usable in the end shows that the earlier A is kept.
    service.requestMerge(images(area, {"a.png"}), {{{font, "small.fnt", "", "", "B"}}});
    EXPECT_FALSE(service.getMergeResultOfFnt(area, font, "AB").usable) << "it has no B yet";
    EXPECT_TRUE(stage.stepUntil([&] { return service.getMergeResultOfFnt(area, font, "AB").usable; }));
}

TEST_F(TexBatchServiceTest, LettersThatAFontLacksAreNoReasonToMergeAgain) {
    const Picture picture(stage, 1, 1);
    const engine::BitmapFontFolder fonts;
    const std::string font = fonts.write("latin.fnt", U"A", 5);
    const auto request = [&](const char* text) {
        service.requestMerge(images(area, {"a.png"}), {{{font, "small.fnt", "", "", text}}});
    };
    request("分");
    ASSERT_TRUE(waitUntilMerged(area));
    // One letter is repeated and one is new, but the font has neither. If they counted as still
    // wanted, each such request would start another merge without ever being satisfied.
    for (const char* const text : {"分", "数", "分"}) {
        request(text);
        EXPECT_EQ(AreaStatus::Merged, statusOf(area)) << text;
    }
    // The font does have this letter, so now a merge is due.
    request("A");
    EXPECT_TRUE(stage.stepUntil([&] { return service.getMergeResultOfFnt(area, font, "A").usable; }));
}

TEST_F(TexBatchServiceTest, DoesNothingWhileSwitchedOff) {
    __TextureBatchService_Enable = false;
    service.requestMerge(images(area, {"a.png"}), {});
    // While switched off, the service drops the request and answers with a result that was not
    // looked up. After switching on, NotMerged shows that nothing was stored.
    EXPECT_EQ(AreaStatus::Merging, statusOf(area)) << "the default result";
    // The switch is global, so it also has to be on again for the tests that follow.
    __TextureBatchService_Enable = true;
    EXPECT_EQ(AreaStatus::NotMerged, statusOf(area));
}

}  // namespace
}  // namespace mtp
