#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/texture/Image.h"
#include "kvstore/Store.h"
#include "tests/start/RunProgram.h"
#include "tests/tools/TemporaryFolder.h"

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

namespace {

// The first screen at half the size of its design, with y downwards.
constexpr char size[] = "320x568";

struct Pixel {
    int x;
    int y;
};
constexpr Pixel barBegin{66, 460};
constexpr Pixel barEnd{248, 460};
constexpr Pixel playButton{160, 440};
constexpr Pixel checkBox{104, 516};
constexpr Pixel sky{160, 20};

class Picture {
public:
    explicit Picture(const fs::path& file) { EXPECT_TRUE(image_->initWithImageFile(file)) << file; }

    bool isLike(const Picture& other, Pixel at) const { return isLike(other, at, at); }
    /// Returns whether this picture's pixel at `here` resembles the other picture's pixel at `there`.
    bool isLike(const Picture& other, Pixel here, Pixel there) const {
        int difference = 0;
        for (int channel = 0; channel < 3; channel++)
            difference += std::abs(valueAt(here, channel) - other.valueAt(there, channel));
        return difference < 60;
    }

    bool isPainted(Pixel at) const { return valueAt(at, 0) + valueAt(at, 1) + valueAt(at, 2) > 100; }

private:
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
        return runProgram(BRISVALE_HOST " --offscreen --size " + std::string(size) + " --data " +
                          folder.path("data") + " " + script);
    }

    std::string shot(const std::string& seconds, const std::string& name) const {
        return " --shot " + seconds + ":" + folder.path(name);
    }
    Picture picture(const std::string& name) const { return Picture(folder.path(name)); }

    /// Calls `work` with the store that the game keeps between runs, and returns its result.
    template <typename Work>
    auto withSettings(Work work) const {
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
    // The loading time depends on the machine, so take a screenshot of every frame. One of them must show the
    // full bar.
    constexpr int frames = 60;
    std::string script;
    for (int i = 0; i < frames; i++)
        script += shot(std::to_string(i / 60.0 - 0.001), std::to_string(i) + ".png");
    EXPECT_THAT(play(script), HasSubstr("the way to the level"));

    const Picture first = picture("0.png");
    EXPECT_FALSE(first.isLike(first, barBegin, barEnd));
    bool filled = false;
    for (int i = 1; i < frames && !filled; i++) {
        const Picture later = picture(std::to_string(i) + ".png");
        filled = later.isLike(first, barEnd, barBegin);
    }
    EXPECT_TRUE(filled);
}

TEST_F(StartTest, ThePlayButtonComesForNewAndOldPlayers) {
    const std::string tapOnPlay = "--seconds 1.6 --tap 160,460@1.3";
    EXPECT_THAT(play(tapOnPlay + shot("0", "loading.png") + shot("1.2", "new.png")),
                HasSubstr("the way to the map"));
    EXPECT_FALSE(picture("new.png").isLike(picture("loading.png"), playButton));

    ASSERT_TRUE(withSettings([](kv::Store& store) { return store.setInt32("STORAGE_KEY_MAXLEVEL", 2); }));
    const std::string log = play(tapOnPlay + shot("1.2", "old.png"));
    EXPECT_THAT(log, HasSubstr("the way to the map"));
    EXPECT_THAT(log, Not(HasSubstr("the way to the level")));
    EXPECT_TRUE(picture("old.png").isLike(picture("new.png"), playButton));
}

TEST_F(StartTest, TheCheckBoxKeepsItsStateAndTheDataItsLevelSet) {
    play(shot("0.5", "checked.png") + " --tap 104,516@0.6" + shot("1.2", "tapped.png"));
    const int drawnSet = levelSet();
    EXPECT_GT(drawnSet, 0);

    play(shot("0.5", "restarted.png") + " --tap 104,516@0.6" + shot("1.2", "again.png"));
    const Picture checked = picture("checked.png");
    EXPECT_FALSE(picture("tapped.png").isLike(checked, checkBox));
    EXPECT_FALSE(picture("restarted.png").isLike(checked, checkBox));
    EXPECT_TRUE(picture("again.png").isLike(checked, checkBox));
    EXPECT_EQ(drawnSet, levelSet());
}

TEST_F(StartTest, TheScreenShowsWhatItCanWithoutAnAsset) {
    const fs::path assets = folder.path("assets");
    for (const char* name : {"img_game_login.plist", "img_game_login.webp", "jelly.skel", "jelly.atlas",
                             "jelly.png", "fnt_text.png"}) {
        for (const bool damaged : {false, true}) {
            fs::remove_all(assets);
            fs::copy(BRISVALE_CONTENT_FOLDER, assets,
                     fs::copy_options::recursive | fs::copy_options::create_hard_links);
            const auto size = fs::file_size(assets / name);
            fs::remove(assets / name);
            if (damaged)
                std::ofstream(assets / name) << std::string(size, 'x');
            EXPECT_THAT(play("--assets " + assets.string() + shot("0.1", "screen.png")), HasSubstr(name));
            EXPECT_TRUE(picture("screen.png").isPainted(sky)) << name << ", damaged: " << damaged;
        }
    }
}

}  // namespace
