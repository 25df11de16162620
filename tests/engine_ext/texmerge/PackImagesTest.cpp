/*
 * Packs small painted pictures into texture pages with packImages and checks the outcome in three
 * ways: as sprites drawn on the screen, as the frame data of the sheet, and as raw pixels of the
 * page. The fixture keeps its files in one folder, starts one packing at a time and steps the
 * stage until the callback has reported, so a test reads the last result together with the list of
 * statuses. Before frames can be looked up by the name of their sheet, the result has to go
 * through cacheParamsImages or the written sheet has to be loaded.
 */
#include "engine_ext/texmerge/pkr/PackImages.h"

#include <climits>
#include <cmath>
#include <set>

#include "content/SheetPacker.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/files/PropertyList.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/pkr/Packer.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

namespace pkr {
namespace {

using engine::Color4B;
using engine::Sprite;
using engine::SpriteFrame;
using engine::SpriteFrameCache;
using engine::ValueMap;
using Status = CallBackParam::Status;

// Width and height of the screen in the tests that compare drawings. It has to hold the largest
// picture that they draw, which is 38 pixels long.
constexpr int side = 40;

class PackImagesTest : public engine::PictureTest {
protected:
    /// Packs into the folder of the assets, and returns what the last call of the callback received.
    /// `statuses` are those of all calls.
    CallBackParam pack(PackCfg cfg) {
        // Pages are written where the pictures lie, so a later packing can name an earlier sheet
        // without a folder, as in "singles.plist".
        cfg.outputDir = folder.path();
        CallBackParam last;
        statuses.clear();
        packImages(cfg, [&](const CallBackParam& result) {
            statuses.push_back(result.status);
            last = result;
        });
        EXPECT_TRUE(statuses.empty()) << "the call itself must not report";
        // The wait ends as soon as one status has arrived. Tests that expect Ready and Saved
        // therefore rely on both being reported before the condition is looked at again.
        EXPECT_TRUE(stage.stepUntil([&] { return !statuses.empty(); }));
        return last;
    }

    // Returns the name, so that the call can stand directly in a list of images.
    std::string paint(const std::string& name, int width, int height, Color4B color) {
        folder.paint(name, width, height, [=](int, int) { return color; });
        return name;
    }

    /// Writes images of many shapes, with transparent borders and a different colour in each pixel.
    std::vector<std::string> paintPictures() {
        std::vector<std::string> names;
        // The shapes run from 6 x 38 over the square 22 x 22 to 38 x 6. Tall and wide ones
        // together give the packer a reason to turn some of them.
        for (int i = 0; i < 9; ++i) {
            const int width = 6 + 4 * i, height = 38 - 4 * i;
            names.push_back("picture" + std::to_string(i) + ".png");
            folder.paint(names.back(), width, height, [=](int x, int y) {
                // The clear border differs from side to side, so a wrong offset cannot cancel
                // itself out. Picture 5, of 26 x 18 pixels, is visible in columns 2 to 24 and rows
                // 2 to 16. The last picture, number 8, is completely transparent and must still
                // get a frame.
                const bool visible = i < 8 && x >= i % 3 && x < width - 1 && y >= 2 && y < height - i % 4;
                // Red tells the picture, green the column and blue the row. The largest values are
                // 170 and 6 * 37 = 222, so nothing wraps around in a byte.
                return visible ? Color4B{uint8_t(100 + 10 * i), uint8_t(6 * x), uint8_t(6 * y), 255}
                               : engine::nothing;
            });
        }
        return names;
    }

    /// Draws the sprite in the centre of the screen and returns the pixels.
    std::vector<Color4B> look(Sprite* sprite) {
        sprite->setPosition(side / 2, side / 2);
        draw(sprite);
        std::vector<Color4B> pixels;
        // Goes row by row over the whole screen, not just over the sprite, so that a sprite in the
        // wrong place makes a difference too.
        for (int i = 0; i < side * side; ++i)
            pixels.push_back(pixel(i % side, i / side));
        return pixels;
    }

    /// Compares each frame of the sheet with the image that it was made from.
    void expectSameLooks(const std::vector<std::string>& pictures, const std::string& sheet) {
        for (const std::string& picture : pictures) {
            // The search is limited to this sheet, because several loaded sheets can have a frame
            // of the same name.
            SpriteFrame* const frame =
                SpriteFrameCache::getInstance()->getSpriteFrameByName(picture, {sheet});
            // A failed ASSERT leaves this helper but not the test that called it.
            ASSERT_TRUE(frame) << picture << " on " << sheet;
            EXPECT_EQ(look(Sprite::create(picture)), look(Sprite::createWithSpriteFrame(frame)))
                << picture << " on " << sheet;
        }
    }

    TestAssets folder;
    std::vector<Status> statuses;
};

// Expects four bytes per pixel and rows without gaps. The row is widened to size_t before the
// multiplication. The position is not checked, so it must lie inside the image.
Color4B pixelOf(const engine::Image& image, int x, int y) {
    const uint8_t* const pixel = image.getData() + (size_t(y) * image.getWidth() + x) * 4;
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

// Looks at the first page alone, so it suits results whose frames are all there, and at least one
// page must exist. The reference is valid no longer than the result.
const ValueMap& frameOf(const CallBackParam& result, const std::string& name) {
    return engine::entryOf(engine::entryOf(result.plistData.at(0), "frames").asValueMap(), name).asValueMap();
}

// Returns a copy, which is why the text can also be taken from a result that is a temporary.
std::string textOf(const ValueMap& frame, const char* key) {
    return engine::entryOf(frame, key).asString();
}

// Two generations of sheets are compared with the original files: one packed from single images,
// then one for each mode packed from the frames of the first.
TEST_F(PackImagesTest, PackedFramesLookLikeTheirPictures) {
    openPicture(side, side);
    const std::vector<std::string> pictures = paintPictures();
    PackCfg cfg;
    cfg.images = pictures;
    cfg.fileName = "singles";
    cfg.useWebp = false;
    const CallBackParam singles = pack(cfg);
    EXPECT_EQ(statuses, (std::vector{Status::Ready, Status::Saved}));
    // Registers the pages and their frames. Without it the lookup by sheet name in the comparison
    // would find nothing.
    ASSERT_TRUE(cacheParamsImages(singles));
    expectSameLooks(pictures, "singles.plist");

    // Some frames of that sheet are turned. Packed again, with sprites that push them into other places, each
    // kind is turned once more or stays as it is.
    std::set<std::pair<bool, bool>> turns;
    for (const char* mode : {"auto", "short-side", "long-side", "best-area", "contact-point"}) {
        PackCfg again;
        // The empty set of names stands for the entire sheet, which the comparison of all pictures
        // below confirms.
        again.plists = {{"singles.plist", {}}};
        again.mode = mode;
        // Each mode gets a sheet of its own name, so no round replaces the frames of the round
        // before, and a failure tells its mode.
        again.fileName = mode;
        again.useWebp = false;
        const CallBackParam sheet = pack(again);
        ASSERT_TRUE(cacheParamsImages(sheet));
        expectSameLooks(pictures, again.fileName + ".plist");
        for (const std::string& picture : pictures) {
            // Notes whether the frame was turned in the first sheet and whether it is in the new
            // one. Two yes-or-no values make four pairs, and the test wants to have met all of
            // them.
            turns.emplace(engine::entryOf(frameOf(singles, picture), "textureRotated").asBool(),
                          engine::entryOf(frameOf(sheet, picture), "textureRotated").asBool());
        }
    }
    EXPECT_EQ(turns.size(), 4u) << "not all ways of turning a frame were seen";
}

// Half pixels arise when a picture is cut to its visible part and the clear borders left and right
// differ by an odd number. Picture 5 has two clear columns on the left and one on the right: the
// centre of its visible part lies at 13.5, that of the picture at 13.
TEST_F(PackImagesTest, SheetOfAnotherToolKeepsItsHalfPixels) {
    openPicture(side, side);
    const std::vector<std::string> pictures = paintPictures();
    std::vector<std::string> paths;
    for (const std::string& picture : pictures)
        paths.push_back(folder.path() + picture);
    // This packer takes full paths, while the frames are asked for by their plain names
    // afterwards.
    ASSERT_TRUE(content::packSheet(paths, folder.path() + "source.webp"));
    PackCfg cfg;
    cfg.plists = {{"source.plist", pictures}};
    cfg.fileName = "merged";
    cfg.useWebp = false;
    pack(cfg);
    // As after a restart: from the files.
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile("merged.plist");
    expectSameLooks(pictures, "merged.plist");
}

// The visible part grows by one pixel where the picture has room, and once more if its size would
// otherwise be odd where the picture's is even, or the reverse. In dot.png the single pixel grows
// to 3, then to 4 because 8 is even. In left.png columns 0 and 1 grow to 3, which fits the odd 9,
// and the centre moves from 4.5 to 1.5, hence the offset -3.
TEST_F(PackImagesTest, SingleImagesAreTrimmedToWholePixels) {
    openPicture(1, 1);
    const struct {
        const char* name;
        int width, height;
        // The visible part, with right and bottom exclusive. Equal values, as for clear.png, mean
        // that nothing is visible, and the frame shrinks to a single pixel.
        int left, top, right, bottom;
        // Expected texts of the frame data. The offset leads from the picture's centre to that of
        // the trimmed part, with y pointing up: bottom.png keeps its lowest 5 of 9 rows and gets
        // -2.
        const char *size, *offset;
    } cases[] = {
        // A transparent pixel stays on each side, and the centre does not move by half a pixel.
        {"dot.png", 8, 8, 3, 3, 4, 4, "{4,4}", "{-1,1}"},
        {"full.png", 5, 6, 0, 0, 5, 6, "{5,6}", "{0,0}"},
        {"left.png", 9, 4, 0, 0, 2, 4, "{3,4}", "{-3,0}"},
        {"bottom.png", 4, 9, 0, 6, 4, 9, "{4,5}", "{0,-2}"},
        {"clear.png", 7, 7, 0, 0, 0, 0, "{1,1}", "{0,0}"},
    };
    PackCfg cfg;
    cfg.useWebp = false;
    for (const auto& c : cases) {
        folder.paint(c.name, c.width, c.height, [&](int x, int y) {
            return x >= c.left && x < c.right && y >= c.top && y < c.bottom ? engine::red : engine::nothing;
        });
        cfg.images.emplace_back(c.name);
    }
    const CallBackParam result = pack(cfg);
    for (const auto& c : cases) {
        const ValueMap& frame = frameOf(result, c.name);
        EXPECT_EQ(textOf(frame, "spriteSize"), c.size) << c.name;
        EXPECT_EQ(textOf(frame, "spriteOffset"), c.offset) << c.name;
        // Trimming must not change the source size, from which the full picture is laid out again.
        EXPECT_EQ(textOf(frame, "spriteSourceSize"), engine::format("{%d,%d}", c.width, c.height)) << c.name;
    }
    cfg.trim = false;
    EXPECT_EQ(textOf(frameOf(pack(cfg), "dot.png"), "spriteSize"), "{8,8}");
}

// Filtering at the edge of a sprite reads the pixels around it.
TEST_F(PackImagesTest, EachSpriteHasARingOfFittingColours) {
    openPicture(1, 1);
    folder.paint("image.png", 3, 2, [](int x, int) { return x == 0 ? engine::red : engine::white; });
    // The colour of each pixel is its own position, so a pixel found on the page tells which place
    // of the sheet it was copied from.
    folder.paint("sheet.png", 8, 8, [](int x, int y) { return Color4B{uint8_t(x), uint8_t(y), 0, 255}; });
    folder.write(
        "sheet.plist",
        "<plist><dict><key>frames</key><dict><key>ui/frame.png</key><dict>"
        "<key>frame</key><string>{{2,2},{3,2}}</string><key>offset</key><string>{0,0}</string>"
        "<key>sourceSize</key><string>{3,2}</string><key>rotated</key><false/></dict>"
        "<key>edge.png</key><dict><key>frame</key><string>{{0,0},{3,2}}</string></dict>"
        "</dict><key>metadata</key><dict><key>format</key><integer>2</integer></dict></dict></plist>");
    PackCfg cfg;
    // Without turning, a step to the right in the picture is also one to the right on the page,
    // which the helper below depends on.
    cfg.allowRotation = false;
    cfg.images = {"image.png"};
    // A frame asked for as ui/frame.png is called frame.png in the result, without its folder. The
    // name missing.png is not in the sheet and must not keep the others from being packed.
    cfg.plists = {{"sheet.plist", {"ui/frame.png", "edge.png", "missing.png"}}};
    const CallBackParam result = pack(cfg);
    // Counts from the top left pixel of the sprite on the page. Thus -1 is the ring to the left or
    // above, and the width or height is the ring to the right or below.
    const auto pixelBeside = [&](const char* name, int x, int y) {
        const auto place = engine::numbersOf<2>(engine::entryOf(frameOf(result, name), "textureRect"));
        return pixelOf(*result.pageBuffers.at(0), int(place[0]) + x, int(place[1]) + y);
    };
    EXPECT_EQ(pixelBeside("image.png", 0, 0), engine::red);
    // The ring around a single image repeats the nearest pixel at half strength in all four
    // channels, 255 / 2 = 127. Here the nearest pixel is the red corner.
    EXPECT_EQ(pixelBeside("image.png", -1, -1), (Color4B{127, 0, 0, 127}));
    EXPECT_EQ(pixelBeside("image.png", 3, 1), (Color4B{127, 127, 127, 127}));
    // The ring is one pixel wide, so two pixels away the page is empty.
    EXPECT_EQ(pixelBeside("image.png", -2, 0), engine::nothing);
    // A frame of a sheet keeps its neighbours there, as far as there are any.
    EXPECT_EQ(pixelBeside("frame.png", 0, 0), (Color4B{2, 2, 0, 255}));
    EXPECT_EQ(pixelBeside("frame.png", -1, -1), (Color4B{1, 1, 0, 255}));
    // The frame starts at 2,2 in the sheet, so the place 3,2 from there is the sheet's pixel 5,4.
    EXPECT_EQ(pixelBeside("frame.png", 3, 2), (Color4B{5, 4, 0, 255}));
    // This frame touches the left border of its sheet. There is no neighbour to copy, and the ring
    // stays clear instead of repeating the edge.
    EXPECT_EQ(pixelBeside("edge.png", -1, 0), engine::nothing);
    EXPECT_EQ(pixelBeside("edge.png", 3, 2), (Color4B{3, 2, 0, 255}));
}

// Two images share the name that the sheet gives without a folder. Their colours tell which one
// was read, and red is the one in the folder of the sheet.
TEST_F(PackImagesTest, ASheetsImageLiesBesideIt) {
    openPicture(1, 1);
    paint("sheet.png", 4, 4, engine::blue);
    paint("ui/sheet.png", 4, 4, engine::red);
    folder.write("ui/sheet.plist",
                 "<plist><dict><key>frames</key><dict><key>a.png</key><dict><key>textureRect</key>"
                 "<string>{{0,0},{4,4}}</string></dict></dict><key>metadata</key><dict>"
                 "<key>realTextureFileName</key><string>sheet.png</string></dict></dict></plist>");
    PackCfg cfg;
    cfg.plists = {{"ui/sheet.plist", {}}};
    const CallBackParam result = pack(cfg);
    const auto place = engine::numbersOf<2>(engine::entryOf(frameOf(result, "a.png"), "textureRect"));
    EXPECT_EQ(pixelOf(*result.pageBuffers.at(0), int(place[0]), int(place[1])), engine::red);
}

TEST_F(PackImagesTest, PagesHaveTheSizesThatAreAskedFor) {
    openPicture(1, 1);
    PackCfg cfg;
    // With the space around it each takes up 14 x 14 pixels, and nine of them fit in 64 x 64.
    for (int i = 0; i < 10; ++i)
        cfg.images.push_back(paint("square" + std::to_string(i) + ".png", 10, 10, engine::red));
    // Asks for the layout alone: the sizes of the pages are reported with LaidOut, and no sheet is
    // named in the result.
    cfg.sizesOnly = true;
    using Sizes = std::vector<engine::Size>;

    const CallBackParam free = pack(cfg);
    EXPECT_EQ(statuses, (std::vector{Status::LaidOut, Status::Saved}));
    EXPECT_EQ(free.pageSizes.size(), 1u);
    EXPECT_TRUE(free.plistFiles.empty());

    // Three squares need 3 * 14 + 4 = 46 pixels in a row, and four would need 60. So a page of 50
    // x 50 takes nine, and the tenth goes to a second page.
    cfg.maxWidth = cfg.maxHeight = 50;
    EXPECT_EQ(pack(cfg).pageSizes, (Sizes{{50, 50}, {50, 50}})) << "exactly that size";
    // As a mere limit, the size is reduced to what is used: 46 for three squares in a row, and 14
    // + 4 = 18 for the one that is left.
    cfg.maxIsLimit = true;
    EXPECT_EQ(pack(cfg).pageSizes, (Sizes{{46, 46}, {18, 18}})) << "cropped to the sprites";
    // 18 is rounded up to 32. For 46 the next power of two would be 64, which is above the limit,
    // so 50 is used.
    cfg.keepPageSize = true;
    EXPECT_EQ(pack(cfg).pageSizes, (Sizes{{50, 50}, {32, 32}})) << "a power of two within the limit";

    cfg.keepPageSize = cfg.sizesOnly = false;
    // With more than one page, the number of the page is appended to the name. The test does not
    // create the folder "merged" itself.
    cfg.fileName = "merged/area";
    const CallBackParam pages = pack(cfg);
    EXPECT_EQ(pages.plistFiles,
              (std::vector{folder.path("merged/area-0.plist"), folder.path("merged/area-1.plist")}));
    EXPECT_EQ(pages.imageFiles,
              (std::vector{folder.path("merged/area-0.webp"), folder.path("merged/area-1.webp")}));
    for (const std::string& file : {pages.plistFiles[1], pages.imageFiles[1]})
        EXPECT_TRUE(engine::FileUtils::getInstance()->isRegularFile(file)) << file;
}

// Larger pages could not be written.
TEST(PackerTest, EveryPageIsSmallEnoughForAnImage) {
    pkr::Sprite sprite;
    sprite.width = 3000;
    sprite.height = 2000;
    size_t count = 0;
    // Works on the layout alone, without any image. The list holds five copies of the sprite, 30
    // million pixels in all.
    for (const Result& page : Packer({}).compute_results({5, sprite})) {
        // The product is computed in 64 bits, since that of two large sides could overflow an int.
        EXPECT_LE(int64_t{page.width} * page.height, engine::Image::maxPixels);
        count += page.sprites.size();
    }
    // Splitting into pages must neither lose a sprite nor place one twice.
    EXPECT_EQ(count, 5u);
}

TEST_F(PackImagesTest, APictureThatFitsOnlyWhenTurnedIsTurned) {
    openPicture(side, side);
    const LogCapture log;
    PackCfg cfg;
    // Different colours in every pixel make a picture that was turned the wrong way or mirrored
    // look different. The largest values, 180 and 232, fit in a byte.
    folder.paint("tall.png", 10, 30, [](int x, int y) {
        return Color4B{uint8_t(20 * x), uint8_t(8 * y), 0, 255};
    });
    cfg.images = {"tall.png"};
    cfg.fileName = "flat";
    cfg.useWebp = false;
    cfg.maxWidth = 50;
    // The picture is 30 high and the page only 20. Lying on its side it needs 30 x 10 plus the
    // space around it, which fits.
    cfg.maxHeight = 20;
    const CallBackParam result = pack(cfg);
    EXPECT_EQ(result.pageSizes, (std::vector<engine::Size>{{50, 20}}));
    ASSERT_TRUE(cacheParamsImages(result));
    expectSameLooks(cfg.images, "flat.plist");

    cfg.allowRotation = false;
    pack(cfg);
    EXPECT_EQ(statuses, std::vector{Status::NothingPacked});
}

TEST_F(PackImagesTest, AScaledPageHasAScaledSheet) {
    openPicture(1, 1);
    PackCfg cfg;
    cfg.images = {paint("a.png", 20, 10, engine::red)};
    cfg.scale = 0.5f;
    cfg.padding = 5;
    const CallBackParam result = pack(cfg);
    // At full size the picture lies at 7,7 on a page of 34 x 24, that is with 7 pixels on each
    // side. Halved, this gives 17 x 12 and the position 3.5.
    EXPECT_EQ(result.pageSizes, (std::vector<engine::Size>{{17, 12}}));
    EXPECT_EQ(textOf(frameOf(result, "a.png"), "textureRect"), "{{3.5,3.5},{10,5}}");
    EXPECT_EQ(pixelOf(*result.pageBuffers[0], 8, 6), engine::red);
    EXPECT_EQ(pixelOf(*result.pageBuffers[0], 0, 0), engine::nothing);
}

TEST_F(PackImagesTest, PicturesOfAScaledPageHaveTheirSize) {
    openPicture(side, side);
    PackCfg cfg;
    cfg.images = {paint("even.png", 20, 10, engine::red), paint("odd.png", 31, 3, engine::blue)};
    cfg.scale = 0.5f;
    cfg.useWebp = false;
    // The second round packs the page of the first, which is already halved, and halves it again.
    // The odd sides 31 and 3 would become 15.5 and 1.5, so the original size cannot be recovered
    // from the scaled pixels and has to be carried along.
    for (const char* const name : {"page", "page of the page"}) {
        cfg.fileName = name;
        ASSERT_TRUE(cacheParamsImages(pack(cfg)));
        const auto sizeOf = [&](const char* image) {
            return SpriteFrameCache::getInstance()
                ->getSpriteFrameByName(image, {cfg.fileName + ".plist"})
                ->getOriginalSize();
        };
        EXPECT_EQ(sizeOf("even.png"), engine::Size(20, 10)) << name;
        EXPECT_EQ(sizeOf("odd.png"), engine::Size(31, 3)) << name;
        // From here on the only source is the sheet of the first round, not the picture files.
        cfg.images.clear();
        cfg.plists = {{"page.plist", {}}};
    }
}

TEST_F(PackImagesTest, WhatCannotBePackedIsLeftOut) {
    openPicture(1, 1);
    const LogCapture log;
    folder.write("damaged.png", "no image");
    folder.write("damaged.plist", "no sheet");
    // Three kinds of bad frames on a good image of 4 x 4 pixels: one beyond its border, one too
    // large for an int, and one without any rectangle.
    folder.write("wrong.plist",
                 "<plist><dict><key>frames</key><dict>"
                 "<key>outside</key><dict><key>textureRect</key><string>{{90,0},{5,5}}</string></dict>"
                 "<key>huge</key><dict><key>textureRect</key><string>{{0,0},{1e30,1e30}}</string></dict>"
                 "<key>empty</key><dict/></dict><key>metadata</key><dict><key>textureFileName</key>"
                 "<string>good.png</string></dict></dict></plist>");
    paint("good.png", 4, 4, engine::red);
    // With 70 pixels it exceeds the limit of 64 in either direction, so turning it does not help.
    paint("wide.png", 70, 4, engine::red);

    const std::vector<std::string> badImages{"missing.png", "damaged.png", "wide.png"};
    PackCfg cfg;
    cfg.maxWidth = cfg.maxHeight = 64;
    cfg.maxIsLimit = true;
    cfg.images = badImages;
    cfg.plists = {{"missing.plist", {}}, {"damaged.plist", {}}, {"wrong.plist", {}}};
    EXPECT_TRUE(pack(cfg).pageSizes.empty());
    EXPECT_EQ(statuses, std::vector{Status::NothingPacked});
    // Nothing is dropped silently: each picture, sheet or frame that was left out must be named in
    // the log.
    const std::string lines = log.text();
    for (const char* name : {"missing.png", "damaged.png", "wide.png", "missing.plist", "damaged.plist",
                             "outside", "huge", "empty"})
        EXPECT_NE(lines.find(name), std::string::npos) << name;

    // The same bad input with one good picture added must give a page with exactly that one frame.
    cfg.images.emplace_back("good.png");
    const CallBackParam rest = pack(cfg);
    EXPECT_EQ(statuses, (std::vector{Status::Ready, Status::Saved}));
    EXPECT_EQ(engine::entryOf(rest.plistData.at(0), "frames").asValueMap().size(), 1u);

    // An empty or unknown mode packs nothing, although good.png could be packed.
    for (const char* mode : {"", "best"}) {
        cfg.mode = mode;
        pack(cfg);
        EXPECT_EQ(statuses, std::vector{Status::NothingPacked}) << mode;
    }
}

TEST_F(PackImagesTest, ExtremeSettingsDoNoHarm) {
    openPicture(1, 1);
    const LogCapture log;
    PackCfg cfg;
    cfg.images = {paint("a.png", 4, 4, engine::red)};
    const std::function<void(PackCfg*)> changes[] = {
        [](PackCfg* c) { c->scale = 0; },
        [](PackCfg* c) { c->scale = NAN; },
        [](PackCfg* c) { c->scale = 1e-30f; },
        [](PackCfg* c) { c->scale = 1e30f; },
        [](PackCfg* c) { c->padding = INT32_MAX; },
        [](PackCfg* c) { c->padding = INT32_MIN; },
        [](PackCfg* c) { c->maxWidth = 1, c->maxHeight = 1; },
        [](PackCfg* c) { c->maxWidth = INT32_MAX, c->maxIsLimit = true; },
    };
    // Each change is made to a fresh copy, so the extremes do not add up. The test asks just for
    // an answer, because which status is right differs from setting to setting.
    for (const auto& change : changes) {
        PackCfg changed = cfg;
        change(&changed);
        pack(changed);
        EXPECT_FALSE(statuses.empty());
    }
}

TEST_F(PackImagesTest, AFailedWriteIsReported) {
    openPicture(1, 1);
    const LogCapture log;
    PackCfg cfg;
    cfg.images = {paint("a.png", 4, 4, engine::red)};
    // a.png is a file, so it cannot be the folder of the page. The failure is the sole status,
    // without a Ready before it.
    cfg.fileName = "a.png/page";
    pack(cfg);
    EXPECT_EQ(statuses, std::vector{Status::WriteFailed});
}

// An area is merged again under the same names.
TEST_F(PackImagesTest, ANewPageReplacesTheLoadedOne) {
    openPicture(side, side);
    PackCfg cfg;
    cfg.fileName = "area";
    cfg.images = {paint("a.png", 4, 4, engine::red)};
    ASSERT_TRUE(cacheParamsImages(pack(cfg)));
    // The second packing has one more picture under the same sheet name. If the loaded sheet
    // stayed in use, b.png would not be found.
    cfg.images.push_back(paint("b.png", 6, 6, engine::blue));
    ASSERT_TRUE(cacheParamsImages(pack(cfg)));
    expectSameLooks(cfg.images, "area.plist");
}

}  // namespace
}  // namespace pkr
