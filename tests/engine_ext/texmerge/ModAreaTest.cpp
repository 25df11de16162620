/*
 * Checks how a merge area stores its state as JSON in the settings and what it accepts when it is
 * created again. Constructing an area reads the entry for its id, and saving writes it back, at
 * once or after a delay. Most tests therefore put a text into the settings, create an area and
 * look at its status. Stored pages count as merged only if they can be loaded, carry the area's
 * own name and scale, and are not older than their sources.
 */
#include "engine_ext/texmerge/ModArea.h"

#include "engine/files/FileUtils.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/TestAssets.h"

namespace mtp {
namespace {

class ModAreaTest : public engine::EngineTest, protected ModAreaDelegate {
protected:
    // The fixture is the delegate itself so that tests can pass this to an area; none of them
    // waits for a merge to end.
    void areaMergeEnded(const std::string&) override {}

    std::string stored() { return std::get<std::string>(settings.values["mergetexture_map"]); }

    FakeDevice device;
    MemorySettings settings;
    LogCapture log;
};

// The keys are in alphabetical order and the spacing is that of the writer, because the saved text
// is compared with this one character by character.
constexpr char storedState[] =
    R"({"dat": {"newFntInfo": {"small.fnt": {"charSet": "Aé", "isMerged": false}}, )"
    R"("oldFntInfo": {"big.fnt": {"needPickFnt": true, "newFntName": "small.fnt"}}, )"
    R"("plist": ["mergetexture_map%x0.5.plist"], )"
    R"("rawPlistInfo": {"": ["one.png"], "a.plist": ["x.png", "y.png"]}, )"
    R"("scale": 0.5, "sigleFrameNames": ["one.png"], "sources": {"one.png": -1}, "status": 0, "version": 7}})";

TEST_F(ModAreaTest, KeepsItsStateInTheSettings) {
    settings.values["mergetexture_map"] = storedState;
    ModArea area("map", this);
    const ModAreaDat& dat = area.getData();
    EXPECT_EQ(7, dat.version);
    EXPECT_EQ(0.5f, area.getMergeScale());
    EXPECT_EQ((CharSet{U'A', U'é'}), dat.newFntInfo.at("small.fnt").charSet);
    EXPECT_EQ("small.fnt", dat.oldFntInfo.at("big.fnt").newFntName);
    EXPECT_EQ((SheetFrames{{"", {"one.png"}}, {"a.plist", {"x.png", "y.png"}}}), dat.rawPlistInfo);

    // Without clearing, the comparison would also pass if nothing had been saved.
    settings.values.clear();
    area.saveDataNoDelay();
    EXPECT_EQ(storedState, stored());
}

TEST_F(ModAreaTest, ReadsAnythingThatMayBeStored) {
    // Each text must lead to the same defaults as no text at all. Status 1 means merged, but
    // without a plist, or with one that cannot be found, the area has to start over.
    const char* const cases[] = {
        "",
        "{",
        "[]",
        R"({"dat": 1})",
        R"({"dat": {"status": 9, "version": "1", "scale": null, "plist": {}, "oldFntInfo": [], "newFntInfo": {"a": 1},
            "rawPlistInfo": {"b": 2}, "sigleFrameNames": 3, "sources": {"c": 1e99}}})",
        R"({"dat": {"status": 1}})",
        R"({"dat": {"status": 1, "plist": ["../missing.plist"]}})",
        R"({"dat": {"status": 2}})",
    };
    for (const char* const text : cases) {
        settings.values["mergetexture_map"] = text;
        ModArea area("map", this);
        EXPECT_EQ(AreaStatus::NotMerged, area.getData().status) << text;
        EXPECT_EQ(0, area.getData().version) << text;
        EXPECT_EQ(1, area.getMergeScale()) << text;
    }
}

TEST_F(ModAreaTest, SavesOnceForSeveralChanges) {
    ModArea area("map", this);
    area.saveData(0.1f);
    step(3);
    EXPECT_TRUE(settings.values.empty());
    area.getData().version = 3;
    // This call joins the save that is already pending and does not restart its delay: three steps
    // are too short for 0.1 s, six are enough. The save writes the state at the time it runs, so
    // version 3 is included.
    area.saveData(0.1f);
    step(3);
    EXPECT_NE(std::string::npos, stored().find("\"version\": 3")) << "not 0.1 s after the second call";
}

TEST_F(ModAreaTest, PagesHaveNamesOfTheirOwnInTheMergeFolder) {
    const std::string start = "mergeTexture/mergetexture_";
    EXPECT_EQ(start + "map", ModArea("map", this).getSaveFileNamePrefix());
    std::set<std::string> names;
    // "-" is kept out of the name because it separates the number of a further page, and "/"
    // because it would lead to another folder. "%" has to be escaped too, or "map%2D1" could get
    // the same name as an escaped "map-1".
    for (const char* const id : {"map-1", "map/1", "map%1", "map%2D1", "../../map"}) {
        const std::string name = ModArea(id, this).getSaveFileNamePrefix();
        EXPECT_TRUE(names.insert(name).second) << name;
        EXPECT_EQ(std::string::npos, name.find_first_of("/-", start.size())) << name;
    }
}

// Earlier builds stored the pages of "map-1" and "map/1" under the same name, and wrong sizes on scaled
// pages.
TEST_F(ModAreaTest, UsesOnlyStoredPagesThatAreItsOwn) {
    const TestAssets assets;
    // A page belongs to an area if its name is the area's prefix, then "%x" and the scale unless
    // that is 1, then optionally "-" and a number. So "mergetexture_map" is valid for "map" at
    // scale 1 but not at 0.5, and ".2" is no page number.
    const struct {
        const char *areaId, *scale;
        std::string page;
        AreaStatus status;
    } cases[] = {
        {"map", "1", "mergetexture_map", AreaStatus::Merged},
        {"map", "1", "mergetexture_map-1", AreaStatus::Merged},
        {"map-1", "1", "mergetexture_map%1", AreaStatus::NotMerged},
        {"map", "1", "mergetexture_map.2", AreaStatus::NotMerged},
        {"map", "0.5", "mergetexture_map", AreaStatus::NotMerged},
        {"map", "0.5", "mergetexture_map%x0.5-1", AreaStatus::Merged},
    };
    for (const auto& [areaId, scale, page, status] : cases) {
        assets.paint(page + ".png", 4, 4, [](int, int) { return engine::red; });
        assets.write(page + ".plist", "<plist><dict><key>frames</key><dict/></dict></plist>");
        settings.values[std::string("mergetexture_") + areaId] =
            R"({"dat": {"status": 1, "plist": [")" + page + R"(.plist"], "scale": )" + scale + "}}";
        EXPECT_EQ(status, ModArea(areaId, this).getData().status) << areaId << ", " << scale << ", " << page;
    }
}

// Earlier builds stored no checksums, and kept their pages when a hot update replaced a source.
TEST_F(ModAreaTest, KeepsPagesOfEarlierBuildsUnlessTheyMayBeOutdated) {
    const TestAssets update;
    engine::FileUtils& files = *engine::FileUtils::getInstance();
    files.addSearchPath("assets/");
    update.paint("mergetexture_map.png", 4, 4, [](int, int) { return engine::red; });
    update.write("mergetexture_map.plist", "<plist><dict><key>frames</key><dict/></dict></plist>");
    const std::string state = R"({"dat": {"status": 1, "plist": ["mergetexture_map.plist"], )"
                              R"("sigleFrameNames": ["one.png", "missing.png"]}})";
    // Saving at once puts what the area has found out, such as checksums, into the settings, where
    // the next restart reads it.
    const auto restart = [&] {
        ModArea area("map", this);
        area.saveDataNoDelay();
        return area.getData().status;
    };
    device.write("package/one.png", "first");
    settings.values["mergetexture_map"] = state;
    // No checksum is stored yet, and the source is still the one from the package, so the pages
    // are kept; the missing source does not matter.
    EXPECT_EQ(AreaStatus::Merged, restart());
    EXPECT_EQ(AreaStatus::Merged, restart());
    device.write("package/one.png", "second");
    EXPECT_EQ(AreaStatus::NotMerged, restart()) << "now the checksum is known";

    update.write("one.png", "second");
    // File lookups are cached, so the new copy might not be found without this. Resetting the
    // state also removes the checksum, so only the place where the source is found can show that
    // the pages may be outdated.
    files.purgeCachedEntries();
    settings.values["mergetexture_map"] = state;
    EXPECT_EQ(AreaStatus::NotMerged, restart());
}

}  // namespace
}  // namespace mtp
