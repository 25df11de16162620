/*
 * Runs the game as a separate program without a window, feeds it taps, drags and key presses, and
 * judges it by its log, its screenshots and its stored settings. A script is a list of options
 * with times in seconds; shot() adds a screenshot to it and picture() loads the file afterwards.
 * Runs through play() share a data folder, so a second run continues the first. Runs through
 * playTrial() name no such folder and must leave nothing behind.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/base/RefPtr.h"
#include "engine/texture/Image.h"
#include "kvstore/Store.h"
#include "tests/start/RunProgram.h"
#include "tests/tools/FullDisk.h"
#include "tests/tools/TemporaryFolder.h"

namespace fs = std::filesystem;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

namespace {

// The first screen at half the size of its design, with y downwards.
constexpr char size[] = "320x568";

// Counts from the upper left corner of a screenshot.
struct Pixel {
    int x;
    int y;
};
constexpr Pixel barBegin{66, 460};
constexpr Pixel barEnd{248, 460};
constexpr Pixel playButton{160, 440};
constexpr Pixel checkBox{104, 516};
constexpr Pixel sky{160, 20};
constexpr Pixel meadow{60, 300};

/// Taps the play button.
const std::string toTheMap = " --tap 160,460@0.5";

// A screenshot whose colours are compared at single points, with tolerance for small differences.
class Picture {
public:
    explicit Picture(const fs::path& file) { EXPECT_TRUE(image_->initWithImageFile(file)) << file; }

    bool isLike(const Picture& other, Pixel at) const { return isLike(other, at, at); }
    /// Returns whether this picture's pixel at `here` resembles the other picture's pixel at `there`.
    bool isLike(const Picture& other, Pixel here, Pixel there) const {
        // Adds up the distances of red, green and blue. With 19 in each the sum is 57 and the
        // pixels are alike; with 20 in each it is 60 and they are not.
        int difference = 0;
        for (int channel = 0; channel < 3; channel++)
            difference += std::abs(valueAt(here, channel) - other.valueAt(there, channel));
        return difference < 60;
    }

    // Tells the picture from a black margin: even a dark grey of 30 in each channel adds up to 90
    // and counts as unpainted.
    bool isPainted(Pixel at) const { return valueAt(at, 0) + valueAt(at, 1) + valueAt(at, 2) > 100; }

private:
    // The point must lie within the picture. Rows follow each other without gaps: in a picture 320
    // wide with 4 bytes per pixel, (60, 300) begins at byte (300 * 320 + 60) * 4 = 384240.
    int valueAt(Pixel at, int channel) const {
        const int bytes = image_->getFormat() == engine::Image::Format::RGB888 ? 3 : 4;
        return image_->getData()[(at.y * image_->getWidth() + at.x) * bytes + channel];
    }

    engine::RefPtr<engine::Image> image_ = engine::adopt(new engine::Image());
};

/// Starts the game as a player does, repeatedly and with the same data folder.
class StartTest : public testing::Test {
protected:
    /// Runs the game to the end of `script`, a list of command-line options. Returns the log.
    std::string play(const std::string& script) const {
        // The script comes last, so that an option in it can override one given here, as the test
        // of the wide window does with the size.
        return runProgram(BRISVALE_HOST " --offscreen --size " + std::string(size) + " --data " +
                          folder.path("data") + " " + script);
    }

    /// Works like play() without a data folder. The default one and any temporary one would lie in "home".
    std::string playTrial(const std::string& script) const {
        // Several runs in one test use the same folder, so leftovers of any of them can be found
        // at the end.
        const std::string home = folder.makeFolder("home");
        return runProgram("env XDG_DATA_HOME=" + home + " TMPDIR=" + home +
                          " " BRISVALE_HOST " --offscreen --size " + size + " " + script);
    }

    std::string shot(const std::string& seconds, const std::string& name) const {
        return " --shot " + seconds + ":" + folder.path(name);
    }
    Picture picture(const std::string& name) const { return Picture(folder.path(name)); }

    /// Calls `work` with the store that the game keeps between runs, and returns its result.
    template <typename Work>
    auto withSettings(Work work) const {
        // The game must have ended by now, which holds after play() because it waits for the
        // process. The result is taken before the store closes, so `work` should return a plain
        // value and nothing that points into the store.
        kv::Store* const store = kv::Store::open("_sync_rodad_data_default",
                                                 folder.path("data/_game_data/sync/mmkv/rodad_data_default"));
        const auto answer = work(*store);
        store->close();
        return answer;
    }
    int levelSet() const {
        return withSettings([](const kv::Store& store) { return store.getInt32("NewTestLevelType"); });
    }

    const TemporaryFolder folder;
};

TEST_F(StartTest, TheBarFillsAndANewPlayerIsSentToLevelOne) {
    // The program waits for the loading threads, so one of the first frames shows the full bar.
    constexpr int frames = 20;
    std::string script;
    // Asks for the first twenty frames at 60 per second, each a millisecond early so that rounding
    // cannot push a shot to the following frame. Frame 1, for example, is due at 0.015667.
    for (int i = 0; i < frames; i++)
        script += shot(std::to_string(i / 60.0 - 0.001), std::to_string(i) + ".png");
    EXPECT_THAT(play(script + " --seconds 2"), HasSubstr("start of level 1 "));

    const Picture first = picture("0.png");
    // Compares two points of one picture: at first the bar is filled at its left end but not at
    // its right.
    EXPECT_FALSE(first.isLike(first, barBegin, barEnd));
    bool filled = false;
    for (int i = 1; i < frames && !filled; i++) {
        const Picture later = picture(std::to_string(i) + ".png");
        // The bar is full once its right end has the colour that its left end had at the start.
        // The search stops there, as later frames may no longer show the bar.
        filled = later.isLike(first, barEnd, barBegin);
    }
    EXPECT_TRUE(filled);
}

TEST_F(StartTest, ThePlayButtonLeadsAReturningPlayerToTheMap) {
    prepareReturningPlayer(folder.makeFolder("data"));
    const std::string log =
        play(toTheMap + shot("0", "loading.png") + shot("0.4", "ready.png") + shot("2", "map.png"));
    // The shots at 0 and 0.4 lie before the tap at 0.5, so this change comes from loading alone.
    EXPECT_FALSE(picture("ready.png").isLike(picture("loading.png"), playButton));
    EXPECT_FALSE(picture("map.png").isLike(picture("ready.png"), sky));
    // The digit class matches the first digit of any level from 1 on, so 10 and 30 are covered
    // too.
    EXPECT_THAT(log, Not(ContainsRegex("start of level [1-9]")));
}

TEST_F(StartTest, TheGameStaysUprightInAWideWindow) {
    prepareReturningPlayer(folder.makeFolder("data"));
    play("--size 800x480 --tap 400,405@0.5" + shot("0.4", "ready.png") + shot("2", "map.png"));
    // The sky's height scales with the window: 20 of 568 becomes 17 of 480. The margin is a point
    // to the left of the upright screen.
    constexpr Pixel skyInTheMiddle{400, 17}, margin{50, 240};
    EXPECT_FALSE(picture("map.png").isLike(picture("ready.png"), skyInTheMiddle));
    EXPECT_FALSE(picture("map.png").isPainted(margin));
}

TEST_F(StartTest, TheCheckBoxKeepsItsState) {
    prepareReturningPlayer(folder.makeFolder("data"));
    // Each run takes one shot before its tap at 0.6 and one after it. The second run has to begin
    // with the state that the first one left, and its own tap leads back to the original.
    play(shot("0.5", "checked.png") + " --tap 104,516@0.6" + shot("1.2", "tapped.png"));
    play(shot("0.5", "restarted.png") + " --tap 104,516@0.6" + shot("1.2", "again.png"));
    const Picture checked = picture("checked.png");
    EXPECT_FALSE(picture("tapped.png").isLike(checked, checkBox));
    EXPECT_FALSE(picture("restarted.png").isLike(checked, checkBox));
    EXPECT_TRUE(picture("again.png").isLike(checked, checkBox));
}

TEST_F(StartTest, TheDataKeepsItsLevelSet) {
    // The first run chooses a set for the new data, and the second must find it there instead of
    // choosing again.
    play("");
    const int drawnSet = levelSet();
    EXPECT_GT(drawnSet, 0);
    play("");
    EXPECT_EQ(drawnSet, levelSet());
}

TEST_F(StartTest, APlayerWhoseDiskIsFullPlaysOnAndLosesNothing) {
    {
        // Lives only to the end of the block, so that there is room again when the next player's
        // data is prepared.
        const FullDisk disk;
        EXPECT_THAT(play("--seconds 2"), HasSubstr("start of level 1 ")) << "a new player";
    }
    // The preparation below expects an empty folder.
    fs::remove_all(folder.path("data"));
    prepareReturningPlayer(folder.makeFolder("data"));
    {
        const FullDisk disk;
        EXPECT_THAT(play(toTheMap + " --seconds 2"), Not(ContainsRegex("start of level [1-9]")));
    }
    // The stored progress is still that of the prepared player, who has won level 1 and reached
    // level 2.
    EXPECT_EQ(2, withSettings([](const kv::Store& store) { return store.getInt32("STORAGE_KEY_MAXLEVEL"); }));
}

TEST_F(StartTest, ADragScrollsTheMapAndTheBackKeyClosesAPopUp) {
    // The steps follow each other closely: the pop-up opens after the tap at 2, the back key
    // closes it at 2.8, and the drag runs from 3.5 to 4.0, just before the last shot.
    playTrial("--level 30" + toTheMap + shot("2", "map.png") + " --tap 188,245@2" + shot("2.7", "popup.png") +
              " --back 2.8" + shot("3.5", "closed.png") + " --drag 160,100:160,400@3.5+0.5" +
              shot("4.1", "dragged.png"));
    const Picture map = picture("map.png");
    EXPECT_FALSE(picture("popup.png").isLike(map, meadow));
    // The same point must look as before the pop-up. Otherwise the next check could pass without
    // any scrolling.
    EXPECT_TRUE(picture("closed.png").isLike(map, meadow));
    EXPECT_FALSE(picture("dragged.png").isLike(map, meadow));
}

TEST_F(StartTest, ASeedRepeatsTheChosenLevelAndNoProgressIsTouchedOrLeft) {
    // Opens level 30 from the map, starts it from its pop-up and returns the bytes of the
    // screenshot. The next call overwrites the file, so its content is read here and not later.
    const auto boardWith = [&](const std::string& seed) {
        const std::string log = playTrial("--level 30 --set 2" + toTheMap + " --seed " + seed +
                                          " --tap 188,245@2 --tap 160,440@2.7" + shot("7", "board.png"));
        EXPECT_THAT(log, HasSubstr("start of level 30 in set 2"));
        return folder.read("board.png");
    };
    const std::string first = boardWith("5");
    // The comparison in parentheses keeps the bytes of a picture out of a failure's message.
    EXPECT_TRUE(boardWith("5") == first);
    EXPECT_FALSE(boardWith("6") == first);
    EXPECT_TRUE(fs::is_empty(folder.path("home")));
}

TEST_F(StartTest, OptionsThatMakeNoSenseAreRefused) {
    const std::pair<std::string, std::string> cases[] = {
        {"--level 2 --data " + folder.path("data"), "cannot be combined"},
        {"--level 0", "Cannot use"},
        {"--level 99999", "The levels go from 1"},
        {"--set 4", "in the sets"},
        {"--drag 1,2@3", "Cannot use"},
        {"--drag 1,2:3,4@5+", "Cannot use"},
        {"--back soon", "Cannot use"},
    };
    // runProgram() demands success, so the appended test turns the expected failure into one. The
    // inner redirection is needed because the one that runProgram() adds applies only to that last
    // command.
    for (const auto& [options, message] : cases)
        EXPECT_THAT(playTrial(options + " 2>&1; test $? != 0"), HasSubstr(message)) << options;
    EXPECT_TRUE(fs::is_empty(folder.path("home")));
}

TEST_F(StartTest, TheScreenShowsWhatItCanWithoutAnAsset) {
    const fs::path assets = folder.path("assets");
    for (const char* name : {"img_game_login.plist", "img_game_login.webp", "jelly.skel", "jelly.atlas",
                             "jelly.png", "fnt_text.png"}) {
        // Tries each asset twice: first it is absent, then it has its old length but useless
        // content.
        for (const bool damaged : {false, true}) {
            fs::remove_all(assets);
            // Hard links spare the copying of the content, but every file here is then the
            // original under a second name.
            fs::copy(BRISVALE_CONTENT_FOLDER, assets,
                     fs::copy_options::recursive | fs::copy_options::create_hard_links);
            const auto size = fs::file_size(assets / name);
            // Has to precede the writing below, which would otherwise go through the link and
            // overwrite the original asset.
            fs::remove(assets / name);
            if (damaged)
                std::ofstream(assets / name) << std::string(size, 'x');
            // The log has to name the asset in question, and the sky must be painted all the same.
            EXPECT_THAT(play("--assets " + assets.string() + shot("0.1", "screen.png")), HasSubstr(name));
            EXPECT_TRUE(picture("screen.png").isPainted(sky)) << name << ", damaged: " << damaged;
        }
    }
}

}  // namespace
