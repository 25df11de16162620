#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <future>
#include <map>
#include <regex>
#include <string>

#include "Classes/board/level/LevelEncoder.h"
#include "Classes/board/level/LevelFormat.h"
#include "content/Script.h"
#include "content/levels/LevelText.h"
#include "services/Services.h"
#include "tests/start/RunProgram.h"
#include "tests/tools/TemporaryFolder.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace std::chrono_literals;

namespace {

using Files = std::map<std::string, std::string>;

/// Returns the files of all level sets with these levels, from level 1 on. All have the same board: 45 red
/// candies that are renewed, so that nearly every move collects most of them.
Files packLevels(const std::vector<std::string>& levels) {
    constexpr const char* redBoard = R"(; refill: ?; rule: r
        r r r r r r r r r / r r r r r r r r r / r r r r r r r r r / r r r r r r r r r / r r r r r r r r r)";
    LevelBlobs blobs;
    for (size_t i = 0; i < levels.size(); i++)
        blobs.append(content::parseLevel("level: " + std::to_string(i + 1) + "; " + levels[i] + redBoard));
    Files files;
    for (const level_format::LevelSet& set : level_format::levelSets) {
        files[set.dataFile()] = {blobs.data.begin(), blobs.data.end()};
        files[set.indexFile()] = {blobs.index.begin(), blobs.index.end()};
    }
    return files;
}

/// Returns the sample settings for ads, but without the first levels that are free of ads. House ads greet
/// those who return.
std::string adSettings() {
    Json settings = Json::parse(content::readFile(BRISVALE_CONTENT_FOLDER "/ad.json"));
    Json& ads = settings["ad"];
    ads["global"]["showGap"] = 0;
    for (Json& page : ads["interstitials"]["pages"])
        page = {{"ctrl", Json::object()}, {"pools", {"admob"}}};
    ads["interstitials"]["pages"]["OnResume"]["pools"] = {"torvex"};
    return settings.dump();
}

/// A phone, and the servers that the game on it talks to.
class JourneyTest : public testing::Test {
protected:
    /// Lets the app play a part of the journey, in a process of its own, until it is done and the servers
    /// have what they need. Returns the app's log.
    std::string play(const std::string& part, const std::function<bool()>& isServed) {
        std::filesystem::remove(folder.path("served"));
        std::future<std::string> app = std::async(std::launch::async, [&] {
            return runProgram(BRISVALE_PHONE " " + part + " " BRISVALE_LIBRARY " " + package + " " +
                              folder.path());
        });
        while (app.wait_for(50ms) != std::future_status::ready) {
            if (isServed())
                folder.write("served", "");
        }
        return app.get();
    }

    /// Returns whether the servers have got a request with this subject whose content has `text`.
    bool received(const std::string& subject, const std::string& text) const {
        return std::ranges::any_of(services.contentsOf(subject), [&](const std::string& content) {
            return content.find(text) != std::string::npos;
        });
    }

    /// Returns whether the servers have heard that a level was won. They also hear when it starts.
    bool heardOfWin(int level) const {
        const std::regex win(R"(\{"f":\[)" + std::to_string(level) + R"(,1,\d+,2,)");
        return std::ranges::any_of(services.contentsOf("levels: report"), [&](const std::string& content) {
            return std::regex_search(content, win);
        });
    }

    Services services;
    const TemporaryFolder folder;
    const std::string package = folder.makeFolder("package");
};

/// Returns the moves, points and stars of a won level as the game has logged them, with commas around each.
std::string figuresOfWin(const std::string& log, int level) {
    const std::regex line("won level " + std::to_string(level) +
                          " in set .*, drop rate 100, (\\d+) moves, (\\d+) points, (\\d) stars");
    std::smatch found;
    EXPECT_TRUE(std::regex_search(log, found, line)) << log;
    return found.format(",$1,$2,$3,");
}

/// Returns the number of ads that were shown and what they were worth, with commas around each.
std::string figuresOfAds(const std::string& log) {
    const std::regex event(R"(ANA_kAdShow .*"ecpm":(\d+))");
    int count = 0;
    int worth = 0;
    for (std::sregex_iterator show(log.begin(), log.end(), event), end; show != end; ++show) {
        count++;
        worth += std::stoi((*show)[1]);
    }
    return "," + std::to_string(count) + "," + std::to_string(worth) + ",";
}

TEST_F(JourneyTest, ANewPlayerIsServedByEverything) {
    const std::string easy = "goals: 9 red; moves: 5";
    const std::string needsMoreMoves = "goals: 190 red; moves: 4";
    Files assets = packLevels({easy, needsMoreMoves, "goals: 9 blue; moves: 1"});
    assets["ad.json"] = adSettings();
    assets["ad_rule.json"] = R"({"version": "1", "groups": [], "ruleSet": {}})";
    services.makePackage(BRISVALE_CONTENT_FOLDER, package, assets);

    // The player comes from an ad, wins two levels, sees all kinds of ads, and goes away for a moment.
    const std::string log = play("beginGame", [this] {
        return received("house ads: show or click", "Impressions") &&
               received("event log: events", "AppOnPause") &&
               received("conversions: Unity Ads", "event=ad_revenue") && heardOfWin(2) &&
               received("returns: report", ",1,50,");  // one house ad and its worth
    });
    EXPECT_TRUE(received("conversions: Google Ads", "app_event_type=first_open"));
    EXPECT_TRUE(received("conversions: Unity Ads", "event=session"));
    EXPECT_TRUE(received("returns: report", R"("unityads")")) << "where the player comes from";
    EXPECT_TRUE(received("returns: report", figuresOfAds(log))) << log;
    EXPECT_TRUE(received("player: record", "LevelFail*1*1*1*")) << "a video was wanted, possible and shown";
    EXPECT_TRUE(received("event log: events", "ANA_kLevelEnd"));
    EXPECT_TRUE(received("levels: report", figuresOfWin(log, 1))) << log;
    EXPECT_TRUE(received("levels: report", figuresOfWin(log, 2))) << log;

    // An update makes the third level possible.
    PatchServer::Files patch;
    for (const auto& [name, bytes] : packLevels({easy, needsMoreMoves, easy}))
        patch["/" + name] = bytes;
    services.patches().offerPatch(1, patch);
    const std::string state = folder.path("files/tx_hot_update/tx_hot_update_local_state.bin");
    play("lookIn", [&] {
        return std::filesystem::exists(state) && content::readFile(state).find("look") != std::string::npos;
    });
    play("playUpdatedLevel", [this] { return heardOfWin(3); });
}

}  // namespace
