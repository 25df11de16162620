/*
 * Checks that merging a scene's sprite sheets and font into one texture page leaves its pixels as
 * they were while it needs fewer draw calls, and that saved pages are reused, refused or made
 * again as files change. GameFiles makes the pictures, font and scenes, and GameRun shows a scene
 * and drives the merge service. Runs happen in child processes through EXPECT_EXIT, so each begins
 * without the memory of another, and results pass between them only as files on the fake device.
 * The last test needs no child process and sets up the merged area by hand.
 */
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "content/SheetPacker.h"
#include "engine/app/Director.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/label/Label.h"
#include "engine/render/Renderer.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/Hooks.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "tests/lumora/SceneTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/Picture.h"
#include "tests/tools/SceneFiles.h"

namespace lumora {
namespace {

using engine::Color4B;
using engine::Node;
using mtp::AreaStatus;

// The size of the captured screen. The sprites reach up to (140, 100) with their centres and the
// label sits at (100, 140), so everything fits in.
constexpr int width = 200, height = 160;
constexpr int sheets = 3, framesPerSheet = 4;

std::string frameName(int sheet, int frame) {
    return engine::format("candy_%d_%d.png", sheet, frame);
}

/// A disc on a transparent ground, so that the packers trim it. Frames differ in colour and proportions.
Color4B paintCandy(int sheet, int frame, int x, int y) {
    const int dx = x - 16, dy = (y - 14) * (frame + 2) / 2;
    // Runs from 80 for frame 0 to 200 for frame 3, so it stays within a byte.
    const auto shade = static_cast<uint8_t>(80 + 40 * frame);
    const Color4B colors[sheets] = {{255, shade, 0, 255}, {0, 255, shade, 255}, {shade, 0, 255, 255}};
    return dx * dx + dy * dy < 180 ? colors[sheet] : Color4B{0, 0, 0, 0};
}

/// The game's files: sprite sheets, a bitmap font with the letters A to H, and a scene that draws from all of
/// them in turns.
class GameFiles {
public:
    // The single pictures go to "source/" and are packed four to a sheet. Scenes and font refer to
    // the sheets and to "letters.png", not to the single pictures.
    GameFiles() {
        for (int sheet = 0; sheet < sheets; ++sheet) {
            std::vector<std::string> pictures;
            for (int frame = 0; frame < framesPerSheet; ++frame) {
                folder.paint("source/" + frameName(sheet, frame), 32, 28,
                             [=](int x, int y) { return paintCandy(sheet, frame, x, y); });
                pictures.push_back(folder.path("source/" + frameName(sheet, frame)));
            }
            content::packSheet(pictures, folder.path(engine::format("sheet%d.png", sheet)));
        }
        writeFont();
        // "FACADE" uses exactly the letters requested for the merged font. "HAG" has G and H,
        // which that font lacks.
        writeScene("map.lumora", "FACADE");
        writeScene("other.lumora", "HAG");
    }

    TestAssets folder;

private:
    // Writes a picture with eight cells of 8 pixels and a text description that gives the letter
    // at index i the cell starting at x = 8 * i.
    void writeFont() const {
        folder.paint("letters.png", 64, 10, [](int x, int y) {
            // Each letter is its number from 1 to 8 in binary, the lowest bit in the top band of
            // three rows. C is 3 and fills the upper two bands; H is 8 and fills just the last
            // row. The eighth column of a cell stays empty, since letters are 7 wide.
            const bool isInk = (x / 8 + 1) >> (y / 3) & 1;
            return isInk && x % 8 < 7 ? engine::white : engine::nothing;
        });
        std::string text =
            "info face=\"Blocks\" size=10 spacing=1,1\ncommon lineHeight=12 base=10\npage id=0 "
            "file=\"letters.png\"\n";
        for (int i = 0; i < 8; ++i)
            text += engine::format(
                "char id=%d x=%d y=0 width=7 height=10 xoffset=0 yoffset=0 xadvance=8 page=0\n", 'A' + i,
                8 * i);
        folder.write("letters.fnt", text);
    }

    void writeScene(const std::string& name, const std::string& text) const {
        SceneBuilder scene;
        const SceneNode root = scene.root("CCNode");
        // Counts through the sheets first, so neighbours in drawing order come from different
        // sheets: i = 5 is sheet 2, frame 1. Unmerged, the 12 sprites therefore cannot share draw
        // calls.
        for (int i = 0; i < sheets * framesPerSheet; ++i) {
            const int sheet = i % sheets, frame = i / sheets;
            root.child("CCSprite")
                .set("displayFrame",
                     values::spriteFrame(frameName(sheet, frame), engine::format("sheet%d.plist", sheet)))
                .set("position", values::position(float(20 + 40 * frame), float(20 + 40 * sheet)));
        }
        // Has to be the last child of the root, because GameRun::show() takes the label from
        // there.
        root.child("CCLabelBMFont")
            .set("fntFile", values::fntFile("letters.fnt"))
            .set("string", values::text(text))
            .set("position", values::position(100, 140));
        folder.write(name, scene.bytes());
    }
};

/// One run of the game, in a process of its own.
class GameRun {
public:
    // Showing the scene once without an area gives the picture that later ones are compared with.
    // It happens in the body because it needs stage and picture, which are members declared after
    // scenes.
    explicit GameRun(const GameFiles& files) : scenes(files.folder) {
        installEngineHooks();
        unmerged = show("");
    }

    /// Shows the scene anew and returns its pixels. With an area, its images may come from merged pages.
    std::vector<Color4B> show(const std::string& areaId, const char* scene = "map.lumora") {
        // Every call gets a new reader, so that no area or manager is left from the scene before.
        scenes.reader = engine::adopt(new ORVReader(scenes.library.get(), nullptr, nullptr, nullptr));
        scenes.reader->setBatchAreaId(areaId);
        const engine::RefPtr<Node> root = scenes.reader->readNodeGraphFromFile(scene);
        // The cast relies on the label being the root's last child. The reference is weak, so it
        // does not keep a label alive whose scene has been cleared.
        label = dynamic_cast<engine::Label*>(root->getChildren().back());
        stage.clear();
        stage.scene()->addChild(root.get());
        return takePixels();
    }

    std::vector<Color4B> takePixels() {
        picture.take();
        std::vector<Color4B> pixels;
        // Goes row by row: with a width of 200, i = 201 is the pixel at x = 1, y = 1.
        for (int i = 0; i < width * height; ++i)
            pixels.push_back(picture.pixel(i % width, i / width));
        return pixels;
    }

    // Reads the renderer's counter, so callers first have the scene drawn by show() or
    // takePixels().
    static size_t countDrawCalls() {
        return engine::Director::getInstance()->getRenderer()->getDrawnBatches();
    }

    /// Registers everything that the scene shows. Reading the scene then starts the merge.
    static void registerMerge() { service().preSetMerge(images(1), texts()); }
    // Asks for the merge directly. If pages saved for the same request still fit, the area is
    // merged at once; tests use another version number to have it packed anew.
    static void requestMerge(int version = 1) { service().requestMerge(images(version), texts()); }

    // Steps the stage until the area is merged. The result must be checked, since it tells whether
    // that state was reached.
    bool waitForMerge() {
        return stage.stepUntil([this] { return getStatus() == AreaStatus::Merged; });
    }
    /// Waits for the merge, after which the screen must have these pixels and be drawn from one page.
    void expectPageWith(const std::vector<Color4B>& pixels) {
        // The pixels are taken between waiting and counting, so that the count belongs to a
        // picture drawn from the merged page.
        EXPECT_TRUE(waitForMerge());
        EXPECT_EQ(pixels, takePixels());
        EXPECT_EQ(1, countDrawCalls());
    }
    AreaStatus getStatus() const { return service().getMergeResult("map").status; }

    /// Ends the process, successfully if all expectations were met.
    [[noreturn]] static void end() { std::exit(testing::Test::HasFailure() ? 1 : 0); }

    LogCapture log;
    SceneFiles scenes;
    SteppedEngine stage;
    // Refers to stage and must therefore be declared after it.
    Picture picture{stage, width, height};
    engine::WeakPtr<engine::Label> label;
    /// What the scene looks like without merging.
    std::vector<Color4B> unmerged;

private:
    static mtp::TexBatchService& service() { return *mtp::TexBatchService::getInstance(); }

    // Lists all 12 frames under their sheets, which is what both scenes show besides their texts.
    static mtp::RequestMergeImage images(int version) {
        mtp::RequestMergeImage request;
        request.areaId = "map";
        request.version = version;
        for (int sheet = 0; sheet < sheets; ++sheet) {
            request.plists.push_back({engine::format("sheet%d.plist", sheet), {}});
            for (int frame = 0; frame < framesPerSheet; ++frame)
                request.plists.back().frames.insert(frameName(sheet, frame));
        }
        return request;
    }
    // Asks for a copy of "letters.fnt" reduced to the letters of "FACADE", under the name
    // "map_letters.fnt". "FACE" can be shown with it, "HAG" cannot.
    static mtp::RequestMergeFont1 texts() { return {{{"letters.fnt", "map_letters.fnt", "", "", "FACADE"}}}; }
};

/// Returns the mean difference of the pixels' channels.
double compare(const std::vector<Color4B>& a, const std::vector<Color4B>& b) {
    double sum = 0;
    for (size_t i = 0; i < a.size(); ++i)
        sum += std::abs(a[i].r - b[i].r) + std::abs(a[i].g - b[i].g) + std::abs(a[i].b - b[i].b);
    return sum / double(3 * a.size());
}

/// These tests fork, which is safe only before other tests have started threads. The name makes GoogleTest
/// run them first.
class TextureMergeDeathTest : public testing::Test {
protected:
    // Leaves saved pages on the device for a later run. The child's failed expectations are not
    // known to the parent, so run.end() turns them into the exit code that is checked here.
    void mergeInARunOfItsOwn() {
        EXPECT_EXIT(
            {
                GameRun run(files);
                run.requestMerge();
                EXPECT_TRUE(run.waitForMerge());
                run.end();
            },
            testing::ExitedWithCode(0), "");
    }

    /// Makes the game find what is in `folder` first, as a hot update does.
    static void update(const std::string& folder) {
        // The search path comes first, because the calls after it have to find the files that are
        // now in front. The sprite sheets are then reloaded before the merge service is told.
        engine::FileUtils::getInstance()->addSearchPath(folder, true);
        engine::SpriteFrameCache::getInstance()->noticeReplacedSheets();
        engine::SpriteFrameCache::getInstance()->loadReplacedSheets();
        mtp::noticeReplacedFiles();
    }

    // Device and files belong to the fixture, not to a run, so consecutive runs of a test find the
    // same folders, and each test starts with new ones.
    const FakeDevice device;
    const GameFiles files;
};

TEST_F(TextureMergeDeathTest, WhatIsOnScreenMovesToThePagesAndLooksTheSame) {
    // Before the merge there are 13 draw calls, 12 for the sprites and one for the label. A
    // registered merge starts with the next show, and the nodes already on screen have to move to
    // the page without being read again. The system font is watched through a weak pointer, which
    // would turn null if the merge cleared the font cache. At the end the label changes between
    // full and reduced font as its text requires.
    EXPECT_EXIT(
        {
            GameRun run(files);
            EXPECT_EQ(run.unmerged, run.show("map"));
            EXPECT_EQ(13, run.countDrawCalls());

            const engine::WeakPtr<engine::FontAtlas> phoneFont =
                engine::FontAtlasCache::getInstance()->getSystemFont("", 20, 0);
            run.registerMerge();
            run.show("map");
            EXPECT_EQ(AreaStatus::Merging, run.getStatus());
            run.expectPageWith(run.unmerged);
            EXPECT_TRUE(phoneFont) << "its letters would have to be drawn again";

            EXPECT_EQ("map_letters.fnt", run.label->getBMFontFilePath());
            run.label->setString("HAG");
            EXPECT_EQ("letters.fnt", run.label->getBMFontFilePath()) << "the reduced font has no G and no H";
            run.label->setString("FACE");
            EXPECT_EQ("map_letters.fnt", run.label->getBMFontFilePath());
            run.end();
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(TextureMergeDeathTest, TextsWithOtherLettersKeepTheirFont) {
    // The other scene is read after the merge, and its "HAG" must keep the full font. The label is
    // held by a counted pointer because removing it from its parent would otherwise destroy it.
    // Once removed it may still go back to the full font, but it must not take the reduced one
    // again, even for "FACE".
    EXPECT_EXIT(
        {
            GameRun run(files);
            run.requestMerge();
            EXPECT_TRUE(run.waitForMerge());
            run.show("map", "other.lumora");
            EXPECT_EQ("letters.fnt", run.label->getBMFontFilePath());

            run.label->setString("FACE");
            EXPECT_EQ("map_letters.fnt", run.label->getBMFontFilePath());
            const engine::RefPtr<engine::Label> label = run.label.get();
            label->removeFromParent();
            label->setString("HAG");
            EXPECT_EQ("letters.fnt", label->getBMFontFilePath()) << "also while it is on no screen";
            label->setString("FACE");
            EXPECT_EQ("letters.fnt", label->getBMFontFilePath()) << "it has left the area";
            run.end();
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(TextureMergeDeathTest, AScaledPageShowsEverythingInItsSize) {
    // The scale is set before the merge is registered, so the page is packed at half size. Sprites
    // already on screen and sprites read later take different ways to the page, so both are
    // compared. The limit is a mean over the channels, in steps of 0 to 255.
    EXPECT_EXIT(
        {
            GameRun run(files);
            mtp::TexBatchService::getInstance()->getArea("map")->getData().scale = 0.5f;
            run.registerMerge();
            run.show("map");
            EXPECT_TRUE(run.waitForMerge());
            // Everything is as blurred as that, but nothing has moved or lost an edge.
            constexpr double blur = 3.5;
            EXPECT_LT(compare(run.unmerged, run.takePixels()), blur) << "what was on screen";
            EXPECT_LT(compare(run.unmerged, run.show("map")), blur) << "what is new";
            EXPECT_EQ(1, run.countDrawCalls());
            run.end();
        },
        testing::ExitedWithCode(0), "");
}

// The first run packs and saves, and the second must show the page from its first read on. Its own
// request must be answered as merged at once, without stepping the stage.
TEST_F(TextureMergeDeathTest, SavedPagesServeAfterARestart) {
    mergeInARunOfItsOwn();
    EXPECT_EXIT(
        {
            GameRun run(files);
            EXPECT_LT(compare(run.unmerged, run.show("map")), 1) << "the saved page is lossy";
            EXPECT_EQ(1, run.countDrawCalls());
            run.requestMerge();
            EXPECT_EQ(AreaStatus::Merged, run.getStatus()) << "nothing has to be packed";
            run.end();
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(TextureMergeDeathTest, AHotUpdateReachesTheMergedScreen) {
    // Both paths end with a slash, so file names can be appended directly. The folder "moved/"
    // does not exist until the rename below.
    const std::string patch = files.folder.makeFolder("patch/"), moved = files.folder.path("moved/");
    // The replacement is another sheet's picture under the old name, so the description stays the
    // same and only the pixels change. One round changes a sprite sheet, the other the font's
    // letters.
    const struct {
        const char* file;
        const char* replacement;
    } updates[] = {{"sheet0.png", "sheet1.png"}, {"letters.png", "sheet2.png"}};
    for (const auto& [file, replacement] : updates) {
        SCOPED_TRACE(file);
        // Each round begins with pages saved from the original files, which the patched run then
        // has to refuse.
        mergeInARunOfItsOwn();
        std::filesystem::copy(files.folder.path(replacement), patch + file);
        // The update comes before the GameRun, so its unmerged picture already shows the patched
        // file. The saved page is outdated and must not be used until a new request has packed it
        // again.
        EXPECT_EXIT(
            {
                update(patch);
                GameRun run(files);
                EXPECT_EQ(run.unmerged, run.show("map")) << "not the saved page";
                EXPECT_EQ(AreaStatus::NotMerged, run.getStatus());
                run.requestMerge();
                run.expectPageWith(run.unmerged);
                run.end();
            },
            testing::ExitedWithCode(0), "");
        // The same patched file now lies under another path, which must not make the pages saved
        // by the previous run outdated.
        std::filesystem::rename(patch, moved);
        EXPECT_EXIT(
            {
                update(moved);
                GameRun run(files);
                run.requestMerge();
                EXPECT_EQ(AreaStatus::Merged, run.getStatus()) << "the files are the same";
                run.end();
            },
            testing::ExitedWithCode(0), "");
        // Puts the folder back and empties it, so that the next round patches one file alone.
        std::filesystem::rename(moved, patch);
        std::filesystem::remove(patch + file);
    }
}

// Here the files change while the game is running, unlike in the test above, where they change
// before it starts.
TEST_F(TextureMergeDeathTest, AHotUpdateDuringTheGameReachesTheNextScreen) {
    const std::string patch = files.folder.makeFolder("patch/");
    // The description is copied unchanged and the picture is that of another sheet, so the frames
    // keep their places and get new colours.
    std::filesystem::copy(files.folder.path("sheet0.plist"), patch + "sheet0.plist");
    std::filesystem::copy(files.folder.path("sheet1.png"), patch + "sheet0.png");
    // The first round updates after a finished merge, the second while one is under way.
    for (const bool isMerging : {false, true}) {
        SCOPED_TRACE(isMerging ? "while a merge runs" : "after the merge");
        // For a running merge the wait is skipped by the short circuit of ||. In both rounds the
        // area must fall back to not merged, and the scene on screen keeps its old picture. A
        // scene shown afterwards has the new picture, with or without an area, and a new request
        // must merge that one.
        EXPECT_EXIT(
            {
                GameRun run(files);
                run.requestMerge(isMerging ? 3 : 1);
                EXPECT_TRUE(isMerging || run.waitForMerge());
                run.show("map");
                update(patch);
                EXPECT_TRUE(run.stage.stepUntil([&] { return run.getStatus() == AreaStatus::NotMerged; }));
                EXPECT_EQ(run.unmerged, run.takePixels()) << "what is on screen stays";

                const std::vector<Color4B> updated = run.show("");
                EXPECT_NE(run.unmerged, updated);
                EXPECT_EQ(updated, run.show("map"));
                run.requestMerge(isMerging ? 3 : 1);
                run.expectPageWith(updated);
                run.end();
            },
            testing::ExitedWithCode(0), "");
    }
}

TEST_F(TextureMergeDeathTest, DamagedPagesAndFontsAreMadeAgain) {
    // Serves the first round only; later rounds damage the files that the run before them has made
    // again.
    mergeInARunOfItsOwn();
    const std::string folder = device.writablePath() + "mergeTexture/";
    // Covers the page's picture, its description and both files of the reduced font, either
    // removed or cut short.
    const struct {
        const char* file;
        bool isMissing;
    } damages[] = {{"mergetexture_map.webp", true},
                   {"mergetexture_map.webp", false},
                   {"mergetexture_map.plist", false},
                   {"map_letters.fnt", false},
                   {"map_letters.png", true}};
    for (const auto& [file, isMissing] : damages) {
        SCOPED_TRACE(std::string(file) + (isMissing ? " is missing" : " is damaged"));
        if (isMissing)
            std::filesystem::remove(folder + file);
        else
            std::filesystem::resize_file(folder + file, 20);
        // The scene must look right although its saved files are of no use, and the log must name
        // the area. The request at the end restores the files for the next round.
        EXPECT_EXIT(
            {
                GameRun run(files);
                EXPECT_EQ(run.unmerged, run.show("map"));
                EXPECT_THAT(run.log.text(), testing::HasSubstr("area map are missing or damaged"));
                run.requestMerge();
                run.expectPageWith(run.unmerged);
                run.end();
            },
            testing::ExitedWithCode(0), "");
    }
}

// The reduced font has its letters in two places: in its own picture and on the merged page. This
// test ruins the picture and leaves the page as it is.
TEST_F(TextureMergeDeathTest, AFontWhoseLettersAreOnNoPageIsNotUsed) {
    mergeInARunOfItsOwn();
    std::filesystem::resize_file(device.writablePath() + "mergeTexture/map_letters.png", 20);
    // At first the reduced font works, since the page has its letters. The merge as version 2
    // cannot take them from the ruined picture, so the label must return to "letters.fnt". The
    // merge as version 3 has the reduced font again. The pixels must be the same after both.
    EXPECT_EXIT(
        {
            GameRun run(files);
            run.show("map");
            EXPECT_EQ("map_letters.fnt", run.label->getBMFontFilePath())
                << "its letters are on the saved page";
            for (const std::string expected : {"letters.fnt", "map_letters.fnt"}) {
                run.requestMerge(expected == "letters.fnt" ? 2 : 3);
                EXPECT_TRUE(run.waitForMerge());
                EXPECT_EQ(run.unmerged, run.takePixels());
                EXPECT_EQ(expected, run.label->getBMFontFilePath());
            }
            run.end();
        },
        testing::ExitedWithCode(0), "");
}

class MergedTimelineTest : public SceneTest {
protected:
    const FakeDevice device;
    MemorySettings settings;
};

// Fills in the area's data by hand instead of merging, so that the lookup of the animation manager
// is tested alone.
TEST_F(MergedTimelineTest, UsesThePagesOfTheLatestMerge) {
    // A reference to the service's own data, so the changes in the loop are seen by the manager's
    // lookup.
    mtp::ModAreaDat& area = mtp::TexBatchService::getInstance()->getArea("map")->getData();
    const auto timelines = engine::adopt(new ORVAnimationManager());
    timelines->setAreaId("map");
    // Both pages hold a frame called "candy.png", so only the frame's plist tells them apart. In
    // the second round "page.plist" is still loaded, and the lookup must follow the area to
    // "page-0.plist".
    for (const std::string page : {"page", "page-0"}) {
        folder.paint("candy.png", 4, 4, [](int, int) { return engine::red; });
        content::packSheet({folder.path("candy.png")}, folder.path(page + ".png"));
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(page + ".plist");
        area.status = AreaStatus::Merged;
        area.plist = {page + ".plist"};
        engine::SpriteFrame* const frame = timelines->getSpriteFrameByName("candy.png", "", false);
        ASSERT_TRUE(frame);
        EXPECT_EQ(page + ".plist", frame->getPlist());
    }
}

}  // namespace
}  // namespace lumora
