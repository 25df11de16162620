/*
 * Writes sprite sheets into a test folder, loads them into the shared SpriteFrameCache and checks
 * which frame a name leads to. Several sheets may hold the same name, so much of this is about
 * which of them wins, and what happens to the name when a sheet is removed or replaced.
 * writeSheet() makes the files, and sheetOf() turns a lookup into the name of the winning sheet. A
 * sheet is known by the file name it was loaded with, and loading that name again has no effect
 * until the sheet is removed or noticed as replaced.
 */
#include "engine/texture/SpriteFrameCache.h"

#include <gtest/gtest.h>

#include "engine/app/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/Texture.h"
#include "engine/texture/TextureCache.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "tests/tools/ThreadTime.h"

namespace engine {
namespace {

class SpriteFrameCacheTest : public testing::Test {
protected:
    // The cache is a singleton, so frames from other tests must not leak in, nor these leak out.
    SpriteFrameCacheTest() { cache.removeSpriteFrames(); }
    ~SpriteFrameCacheTest() override { cache.removeSpriteFrames(); }

    /// Writes the sprite sheet NAME.plist and its image. Each frame is `size` pixels wide and high.
    void writeSheet(const std::string& name, const std::vector<std::string>& frames, int size = 2) {
        folder.paint(name + ".png", 16, 16, [](int, int) { return red; });
        ValueMap frameMap;
        const std::string number = std::to_string(size);
        for (const std::string& frame : frames) {
            ValueMap description;
            // The size doubles as a mark: tests write the same frame with different sizes to tell
            // which file it was read from.
            description["textureRect"] = Value("{{1,2},{" + number + "," + number + "}}");
            description["spriteSourceSize"] = Value("{" + number + "," + number + "}");
            description["aliases"] = Value(ValueVector{Value(frame + "-alias")});
            frameMap[frame] = Value(description);
        }
        ValueMap metadata;
        metadata["format"] = Value(3);
        // The image lies beside its plist, so the folder is cut off: "update/a" refers to "a.png".
        // Without a slash, rfind() gives npos, and npos + 1 wraps to 0, which keeps the whole
        // name.
        metadata["textureFileName"] = Value(name.substr(name.rfind('/') + 1) + ".png");
        ValueMap sheet;
        sheet["frames"] = Value(frameMap);
        sheet["metadata"] = Value(metadata);
        FileUtils::getInstance()->writeValueMapToFile(sheet, folder.path() + name + ".plist");
    }

    /// Returns the sprite sheet in which the cache finds the frame, or "none".
    std::string sheetOf(const std::string& name, const std::set<std::string>& plists = {}) {
        const SpriteFrame* frame = cache.getSpriteFrameByName(name, plists);
        return frame ? frame->getPlist() : "none";
    }

    TestAssets folder;
    SpriteFrameCache& cache = *SpriteFrameCache::getInstance();
};

TEST_F(SpriteFrameCacheTest, SeveralSheetsAreLoadedTogether) {
    writeSheet("a", {"star"});
    writeSheet("b", {"moon"});
    folder.write("damaged.plist", "<plist>");
    // The missing and the damaged file stand before good ones, so stopping at the first failure
    // would lose "moon".
    cache.addSpriteFramesWithFiles({"missing.plist", "a.plist", "damaged.plist", "b.plist"});
    EXPECT_EQ(sheetOf("star"), "a.plist");
    EXPECT_EQ(sheetOf("moon"), "b.plist");
    EXPECT_FALSE(cache.isSpriteFramesWithFileLoaded("damaged.plist"));
}

TEST_F(SpriteFrameCacheTest, ReadsTrimmedAndTurnedFrames) {
    folder.paint("page.png", 64, 64, [](int, int) { return red; });
    // The image name is relative to the plist's own folder, so "../page.png" leads from ui/ back
    // to the page painted above.
    folder.write("ui/icons.plist", R"(<?xml version="1.0" encoding="UTF-8"?>
<plist version="1.0"><dict>
  <key>frames</key><dict>
    <key>star.png</key><dict>
      <key>aliases</key><array><string>sun.png</string></array>
      <key>spriteOffset</key><string>{-3,5}</string>
      <key>spriteSize</key><string>{20,10}</string>
      <key>spriteSourceSize</key><string>{40,30}</string>
      <key>textureRect</key><string>{{7,9},{20,10}}</string>
      <key>textureRotated</key><true/>
    </dict>
  </dict>
  <key>metadata</key><dict>
    <key>format</key><integer>3</integer>
    <key>textureFileName</key><string>../page.png</string>
  </dict>
</dict></plist>)");
    cache.addSpriteFramesWithFile("ui/icons.plist");

    SpriteFrame* frame = cache.getSpriteFrameByName("star.png");
    ASSERT_TRUE(frame);
    // The rectangle keeps the width and height of the upright picture, although the frame is
    // stored turned.
    EXPECT_EQ(frame->getRect(), Rect(7, 9, 20, 10));
    EXPECT_EQ(frame->getOffset(), Vec2(-3, 5));
    EXPECT_EQ(frame->getOriginalSize(), Size(40, 30));
    EXPECT_TRUE(frame->isRotated());
    EXPECT_EQ(frame->getName(), "star.png");
    EXPECT_EQ(frame->getPlist(), "ui/icons.plist");
    EXPECT_EQ(frame->getTexture()->getPixelsWide(), 64);
    // An alias leads to the same frame object, not to a copy.
    EXPECT_EQ(cache.getSpriteFrameByName("sun.png"), frame);
}

TEST_F(SpriteFrameCacheTest, PicturesStoredAtAnotherScaleHaveTheirSize) {
    folder.paint("page.png", 64, 64, [](int, int) { return red; });
    const std::string half = "<key>scaleRatio</key><real>0.5</real>",
                      twice = "<key>scaleRatio</key><real>2</real>",
                      wrong = "<key>scaleRatio</key><real>0</real>";
    const struct {
        std::string frame, metadata;
        Size size;
    } cases[] = {{half, "", {40, 20}}, {"", half, {40, 20}}, {twice, half, {10, 5}}, {wrong, half, {20, 10}}};
    for (const auto& [frame, metadata, size] : cases) {
        folder.write("page.plist",
                     "<plist><dict><key>frames</key><dict><key>x</key><dict><key>textureRect</key>"
                     "<string>{{8,8},{16,8}}</string><key>spriteSourceSize</key><string>{20,10}</string>" +
                         frame + "</dict></dict><key>metadata</key><dict>" + metadata +
                         "</dict></dict></plist>");
        // The cases reuse one file name, which would not be read again while it counts as loaded.
        cache.removeSpriteFrames();
        cache.addSpriteFramesWithFile("page.plist");
        const SpriteFrame* const x = cache.getSpriteFrameByName("x");
        ASSERT_TRUE(x);
        EXPECT_EQ(x->getOriginalSize(), size) << frame << metadata;
        // The ratio changes the size on screen, not the place of the pixels in the page.
        EXPECT_EQ(x->getRectInPixels(), Rect(8, 8, 16, 8)) << frame << metadata;
    }
}

TEST_F(SpriteFrameCacheTest, MissingAndDamagedSheetsAreTolerated) {
    folder.write("damaged.plist", "<plist><dict><key>frames</key>");
    // This one is well formed but names no image.
    folder.write("pictureless.plist", "<plist><dict><key>frames</key><dict/></dict></plist>");
    for (const char* name : {"missing.plist", "damaged.plist", "pictureless.plist", ""}) {
        cache.addSpriteFramesWithFile(name);
        EXPECT_FALSE(cache.isSpriteFramesWithFileLoaded(name)) << name;
        // Removing a sheet that was never loaded has to be harmless as well.
        cache.removeSpriteFramesFromFile(name);
    }
}

TEST_F(SpriteFrameCacheTest, LookupInASetOfSheets) {
    writeSheet("a", {"both", "only a"});
    writeSheet("b", {"both", "only b"});
    cache.addSpriteFramesWithFile("a.plist");
    cache.addSpriteFramesWithFile("b.plist");

    // An empty set does not restrict the search. Where several of the sheets hold the name, the
    // one loaded first wins. Aliases follow the same rules as names.
    const struct {
        const char* name;
        std::set<std::string> plists;
        const char* sheet;
    } cases[] = {
        {"both", {}, "a.plist"},
        {"both", {"a.plist", "b.plist"}, "a.plist"},
        {"both", {"b.plist"}, "b.plist"},
        {"both-alias", {"b.plist"}, "b.plist"},
        {"only b", {"a.plist", "b.plist"}, "b.plist"},
        // Naming a loaded sheet that lacks the frame makes the lookup fail; naming an unknown sheet does not.
        {"only b", {"a.plist"}, "none"},
        {"only b", {"unknown.plist"}, "b.plist"},
        {"neither", {"a.plist"}, "none"},
    };
    for (const auto& item : cases)
        EXPECT_EQ(sheetOf(item.name, item.plists), item.sheet) << item.name;
}

TEST_F(SpriteFrameCacheTest, ARemovedSheetLeavesItsNamesToOthers) {
    writeSheet("a", {"both", "only a"});
    for (const std::string name : {"b", "c", "d"})
        writeSheet(name, {"both"});
    for (const char* file : {"a.plist", "b.plist", "c.plist", "d.plist"})
        cache.addSpriteFramesWithFile(file);
    // "both" has three holders left and must pass to b, the earliest of them, while a name that
    // only this sheet had disappears.
    cache.removeSpriteFramesFromFile("a.plist", true);
    EXPECT_FALSE(cache.isSpriteFramesWithFileLoaded("a.plist"));
    EXPECT_EQ(sheetOf("both"), "b.plist");
    EXPECT_EQ(sheetOf("only a"), "none");
}

TEST_F(SpriteFrameCacheTest, OnlyFromSheetSparesFramesAddedUnderTheSameName) {
    for (const bool onlyFromSheet : {true, false}) {
        writeSheet("a", {"x"});
        cache.addSpriteFramesWithFile("a.plist");
        // The lookup needs no texture, so the frame goes without one.
        SpriteFrame* own = SpriteFrame::createWithTexture(nullptr, {0, 0, 1, 1});
        // Takes the name over from the sheet. Removing the sheet with the flag set then spares
        // this frame; without the flag the name goes, whoever holds it now.
        cache.addSpriteFrame(own, "x");
        cache.removeSpriteFramesFromFile("a.plist", onlyFromSheet);
        EXPECT_EQ(cache.findSpriteFrameByName("x"), onlyFromSheet ? own : nullptr);
    }
}

TEST_F(SpriteFrameCacheTest, AnotherSheetOfTheSameNameCanFollow) {
    writeSheet("ad", {"x"}, 2);
    cache.addSpriteFramesWithFile("ad.plist");
    writeSheet("ad", {"x"}, 5);
    cache.addSpriteFramesWithFile("ad.plist");
    // The file already has size 5, but its name was loaded, so the second call did not read it.
    EXPECT_EQ(cache.getSpriteFrameByName("x")->getOriginalSize(), Size(2, 2));

    cache.removeSpriteFramesFromFile("ad.plist");
    cache.addSpriteFramesWithFile("ad.plist");
    EXPECT_EQ(cache.getSpriteFrameByName("x")->getOriginalSize(), Size(5, 5));
}

TEST_F(SpriteFrameCacheTest, ASheetThatAnUpdateReplacesIsLoadedAnew) {
    writeSheet("a", {"both", "old"}, 2);
    writeSheet("b", {"both"}, 3);
    cache.addSpriteFramesWithFile("a.plist");
    cache.addSpriteFramesWithFile("b.plist");
    writeSheet("update/a", {"both", "new"}, 5);
    // Puts the folder first, so "a.plist" now leads to update/a.plist.
    FileUtils::getInstance()->addSearchPath(folder.path("update"), true);
    cache.addSpriteFramesWithFile("a.plist");
    EXPECT_EQ(sheetOf("new"), "none") << "nobody has noticed it yet";

    // Noticing only marks the sheet. Its old frames stay available until the sheet is next asked
    // for, as the lookup of "old" shows.
    cache.noticeReplacedSheets();
    EXPECT_EQ(sheetOf("old"), "a.plist");
    cache.addSpriteFramesWithFile("a.plist");
    EXPECT_FALSE(Director::getInstance()->getTextureCache()->getTextureForKey(folder.path("a.png")))
        << "it is needed only by those who show it";
    cache.addSpriteFramesWithFile("b.plist");
    EXPECT_EQ(sheetOf("new"), "a.plist");
    EXPECT_EQ(sheetOf("old"), "none");
    // Sheet a keeps its place before b when it is read anew. Had it moved to the end, "both" would
    // come from b with size 3.
    EXPECT_EQ(cache.getSpriteFrameByName("both")->getOriginalSize(), Size(5, 5)) << "still the earliest";

    // A replacement that cannot be read must not cost the frames that are already there.
    folder.write("broken/a.plist", "<plist><dict>");
    FileUtils::getInstance()->addSearchPath(folder.path("broken"), true);
    cache.noticeReplacedSheets();
    cache.loadReplacedSheets();
    EXPECT_EQ(sheetOf("new"), "a.plist");

    // The failure above does not stop a later, readable replacement from being taken.
    writeSheet("last/a", {"newest"});
    FileUtils::getInstance()->addSearchPath(folder.path("last"), true);
    cache.noticeReplacedSheets();
    cache.loadReplacedSheets();
    EXPECT_EQ(sheetOf("newest"), "a.plist");

    // Takes away the folders added above. Noticing must then neither complain in the log nor
    // forget the loaded sheet.
    FileUtils::getInstance()->setSearchPaths({});
    const LogCapture log;
    cache.noticeReplacedSheets();
    EXPECT_EQ(log.text(), "");
    EXPECT_TRUE(cache.isSpriteFramesWithFileLoaded("a.plist"));
}

TEST_F(SpriteFrameCacheTest, RemovingASheetTakesNoLongerBesideManyOthers) {
    std::vector<std::string> names;
    for (int i = 0; i < 100; i++)
        names.push_back(std::to_string(i));
    writeSheet("ad", names);
    // The description and the texture are read once and shared, so a thousand sheets need no files
    // of their own.
    const ValueMap sheet = FileUtils::getInstance()->getValueMapFromFile("ad.plist");
    Texture* const texture = Director::getInstance()->getTextureCache()->addImage("ad.png");
    constexpr int sheets = 1000;
    for (int i = 0; i < sheets; i++)
        cache.addSpriteFramesWithDictionary(sheet, texture, std::to_string(i));
    const double start = getThreadMilliseconds();
    // With the aliases there are 200 names, each held by all the sheets. Removing in loading order
    // makes every name pass on each time until the last sheet goes. Looking through all remaining
    // sheets for that would take about 200 * 500,000 = 100 million steps.
    for (int i = 0; i < sheets; i++)
        cache.removeSpriteFramesFromFile(std::to_string(i), true);
    EXPECT_LT(getThreadMilliseconds() - start, 1000);
    EXPECT_EQ(sheetOf("0"), "none");
}

}  // namespace
}  // namespace engine
