/*
 * Follows a placement of house ads from the request for a list to the files on the device: what is
 * sent, which replies count, how archives are checked, unpacked and cleared away, and how the
 * controllers take turns through the result. The server answers over a real connection, so a test
 * offers apps, calls update() for the list and then steps the engine until a file, a request or a
 * refusal appears. restart() builds the placement again from what was stored, as a later launch
 * would. An accepted app takes two neighbouring places in the list, so the second app begins at
 * index 2.
 */
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <memory>
#include <thread>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HouseAdServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TrueTypeFont.h"
#include "tests/tools/ZipFile.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

using Files = std::vector<std::pair<std::string, std::string>>;

/// Returns an archive with all that a house ad needs, and more files. The scene comes last, because an ad
/// with a scene counts as complete.
std::string adArchive(const std::string& name, const Files& more = {},
                      const std::string& iconSheet = "icon") {
    // For the name "a" the order is a/, a/a_adIcon.ccbi, a/a_adIcon.plist, the additional files,
    // and a/OrvInterstitialAd.ccbi. The contents are mere words, since these tests do not open the
    // ad.
    Files files{{name + "/", ""},
                {name + "/" + name + "_adIcon.ccbi", "icon"},
                {name + "/" + name + "_adIcon.plist", iconSheet}};
    files.insert(files.end(), more.begin(), more.end());
    files.emplace_back(name + "/OrvInterstitialAd.ccbi", "scene");
    return makeZip(files);
}

/// Returns the start of a WebP file, which states the picture's size.
std::string pictureHeader(uint32_t width, uint32_t height) {
    // The length is given because the text contains zero bytes, at which a string made from the
    // bare literal would end.
    std::string header("RIFF\x18\0\0\0WEBPVP8L\x0C\0\0\0\x2F", 21);
    // The width less one fills the low 14 bits and the height less one the next 14, and the lowest
    // byte is written first. For 2048 x 2048 that is 2047 and 2047, which makes the bytes FF C7 FF
    // 01.
    for (uint32_t bits = (width - 1) | (height - 1) << 14, i = 0; i < 4; i++, bits >>= 8)
        header += static_cast<char>(bits);
    return header + std::string(7, 0);
}

/// A phone with one placement of house ads, and the server that it asks for them.
class TorvexAdTest : public testing::Test {
protected:
    TorvexAdTest() {
        device.write("package/app.txt", server.settings());
        restart();
    }
    // An archive that is still being unpacked would write to the device's folder after it was deleted.
    ~TorvexAdTest() override {
        // The placement goes first, so that it starts nothing new while the disk tasks are
        // finished. The device is a member and outlives this body, so the wait comes in time.
        ad.reset();
        EXPECT_TRUE(stage.finishTasks(engine::TaskPool::Queue::Disk));
    }

    /// Creates the placement again, from what was stored.
    void restart() { ad = std::make_unique<TorvexAd>("46"); }

    /// Requests a list, and waits until the reply or the failure was handled.
    void update() {
        // The key begins with the id of the placement, "46", so another placement's list does not
        // count here.
        const std::string list = "46TorvexAdDataArrayString";
        // The list is stored after a refused reply as well, so one more store under this key marks
        // the end in both cases.
        const auto before = countStored(list);
        ad->requestAdArray("phone 7");
        ASSERT_TRUE(stage.stepUntil([&] { return countStored(list) > before; }));
    }

    /// Returns how often a value was stored under this key.
    ptrdiff_t countStored(const std::string& key) const {
        const auto calls = java.callsOf("setStringForKey");
        return std::count_if(calls.begin(), calls.end(), [&key](const FakeJavaSide::Call& call) {
            return std::get<std::string>(call.arguments[0]) == key;
        });
    }

    // True as soon as one ad of the list has its files. The others may still be missing or
    // refused.
    [[nodiscard]] bool waitForFiles() {
        return stage.stepUntil([this] { return ad->hasAdResData(); });
    }

    /// Puts the files of ads in place, as if they had been downloaded, and lists them.
    void install(const std::vector<std::string>& names) {
        std::vector<HouseAdServer::App> apps;
        for (const std::string& name : names) {
            for (const std::string& file :
                 {name + "_adIcon.ccbi", name + "_adIcon.plist", std::string(scene)})
                device.write("device/houseAds/" + name + "/" + file, "");
            // The files are in place already, so nothing has to be fetched from this address.
            apps.push_back({"com." + name, name, "http://127.0.0.1/" + name + ".zip"});
        }
        server.offer(apps);
        update();
    }

    /// Returns where a file of an ad lies.
    std::string pathOf(const std::string& name) const { return device.writablePath() + "houseAds/" + name; }
    bool exists(const std::string& name) const { return std::filesystem::exists(pathOf(name)); }

    static constexpr const char* scene = "OrvInterstitialAd.ccbi";

    FakeDevice device;
    FakeJavaSide java;
    MemorySettings settings;
    HouseAdServer server;
    SteppedEngine stage;
    // restart() replaces the object. The new one is built, and reads the store, before the old one
    // is destroyed.
    std::unique_ptr<TorvexAd> ad;
};

TEST_F(TorvexAdTest, AsksForAppsThatAreNotInstalledAndKeepsTheList) {
    // The phone has com.a, which must therefore drop out of the list, while the other two take two
    // places each.
    java.answerBy("isInstalledApp", [](const FakeJavaSide::Arguments& arguments) {
        return std::get<std::string>(arguments[0]) == "com.a";
    });
    server.offer({{"com.a", "1", "http://127.0.0.1/a.zip"},
                  {"com.b", "2", "http://127.0.0.1/b.zip"},
                  {"com.c", "3", "http://127.0.0.1/c.zip"}});
    update();
    EXPECT_EQ(ad->getAdPlacementIdSavedAll(), ",2,2,3,3");
    EXPECT_EQ(ad->getAdPlacementIdByMapIndex(2), "3");
    // Four places have the indices 0 to 3, so 4 is just past the end and gives "0".
    EXPECT_EQ(ad->getAdPlacementIdByMapIndex(4), "0");

    // No request is made before the next check, so the list can come from nowhere but the store.
    restart();
    EXPECT_EQ(ad->getAdPlacementIdSavedAll(), ",2,2,3,3");

    update();
    // The second request is examined, because by then the placement has learnt from the first list
    // that com.a is installed and can report it in "adPList".
    Json request = server.payloads("106").back();
    EXPECT_TRUE(request.at("lan").is_string());
    // The language depends on where the test runs, so its type is checked and its value is left
    // out of the comparison.
    request.erase("lan");
    EXPECT_EQ(request, Json::parse(R"({"DeviceID": "phone 7", "adPList": ["com.a"], "country": "DE",
        "launchDay": 1, "maxLevel": 0, "placementId": "46", "screen": "portrait", "sdkVersion": 2})"));
}

TEST_F(TorvexAdTest, KeepsTheListUnlessTheServerSendsOne) {
    server.offer({{"com.a", "1", "http://127.0.0.1/a.zip"}});
    update();
    LogCapture log;
    // The replies have an empty list text, no status, and no object at all. After each the one app
    // must still have its two places.
    for (const char* reply : {R"({"status": "1", "data": ""})", R"({"data": ""})", R"([1])"}) {
        server.setReply(Json::parse(reply));
        update();
        EXPECT_EQ(ad->getAdMaxNum(), 2) << reply;
    }
    EXPECT_THAT(log.text(), testing::HasSubstr("has failed: the server has not accepted it\n"));
    // Unlike those above, this reply is accepted. Its data is no list, so the old list gives way
    // to an empty one.
    server.setReply({{"status", 1}, {"data", "no list"}});
    update();
    EXPECT_EQ(ad->getAdMaxNum(), 0);
    EXPECT_EQ(ad->getAdPlacementIdSavedAll(), "0");
}

TEST_F(TorvexAdTest, TakesNoMoreThanAHundredAppsAndNoneWithoutPackageOrFiles) {
    const std::string url = "http://127.0.0.1/a.zip";
    // Three apps that must be dropped: without a package, without an address, and with a package
    // name of 1001 characters.
    std::vector<HouseAdServer::App> apps{
        {"", "1", url}, {"com.a", "2", ""}, {std::string(1001, 'a'), "3", url}};
    for (int i = 0; i < 101; i++)
        apps.push_back({"com.a" + std::to_string(i), std::to_string(i), url});
    server.offer(apps);
    update();
    // Of the 101 proper apps 100 are taken, with two places each.
    EXPECT_EQ(ad->getAdMaxNum(), 200);
    // The first place belongs to the first proper app, whose id is "0". The three before it have
    // left no gap.
    EXPECT_EQ(ad->getAdPlacementIdByMapIndex(0), "0");
    // The set of packages is stored once for the whole list and not once for an app.
    EXPECT_EQ(countStored("TorvexAdPackageSet"), 1);
}

TEST_F(TorvexAdTest, AsksForNothingOnAPhoneWithLittleMemory) {
    server.offer({});
    java.answer("getTotalMemory", 2700);
    // update() cannot be used here: it waits for a reply, and none will come.
    ad->requestAdArray("phone 7");
    // One unit more than 2700 is enough. The single request on the server is this one.
    java.answer("getTotalMemory", 2701);
    update();
    EXPECT_EQ(server.payloads("106").size(), 1);
}

TEST_F(TorvexAdTest, DownloadsAndSortsTheFilesOfAnAd) {
    // The files differ in ending, case, prefix and depth, because these decide what is unpacked
    // and in which list a file appears.
    const Files files{{"promo_1/bg.png", "1"},   {"promo_1/promo_1_adIcon.png", "2"},
                      {"promo_1/a.jpg", "3"},    {"promo_1/orvAdPng_bg.png", "4"},
                      {"promo_1/ad.plist", "5"}, {"promo_1/music.mp3", "6"},
                      {"promo_1/font.TTF", "7"}, {"promo_1/sub/c.JPG", "8"},
                      {"promo_1/ad.json", "9"},  {"promo_1/sub/start.lumora", "10"}};
    server.offer({{"com.a", "1", server.addArchive("promo_1.zip", {.body = adArchive("promo_1", files)})}});
    update();
    ASSERT_TRUE(waitForFiles());

    // Index 1 is the second copy of the only app, so this also shows that both copies share one
    // folder.
    const std::optional<AdResData> found = ad->getAdResData(1);
    ASSERT_TRUE(found);
    EXPECT_EQ(found->folder, pathOf("promo_1"));
    // The icon's picture and the one that starts with "orvAdPng" are not listed here, although
    // both are PNG files.
    EXPECT_THAT(found->pngs, ElementsAre("bg.png"));
    EXPECT_THAT(found->jpgs, ElementsAre("a.jpg"));
    EXPECT_THAT(found->plists, ElementsAre("ad.plist"));
    EXPECT_THAT(found->mp3s, ElementsAre("music.mp3"));
    // The font and the picture in the subfolder are unpacked but stand in no list.
    EXPECT_TRUE(exists("promo_1/font.TTF"));
    EXPECT_TRUE(exists("promo_1/sub/c.JPG"));
    EXPECT_FALSE(exists("promo_1/ad.json")) << "it would replace the game's";
    EXPECT_FALSE(exists("promo_1/sub/start.lumora"));

    ad->updateIconCcbiPathArray();
    // Two places in the list give one icon, and it carries the index of the first of them.
    ASSERT_EQ(ad->getIconCcbiPathArray().size(), 1);
    const IconCcbiPathData icon = ad->getIconCcbiPathArray()[0];
    EXPECT_EQ(icon.index, 0);
    EXPECT_EQ(icon.ccbiPath, found->folder + "/promo_1_adIcon.ccbi");
    EXPECT_EQ(icon.plistPath, found->folder + "/promo_1_adIcon.plist");

    // The two copies of the ad have one download, and it is not repeated in later runs.
    restart();
    update();
    EXPECT_TRUE(ad->getAdResData(0));
    EXPECT_EQ(server.queriesOf("/archives/promo_1.zip").size(), 1);
}

TEST_F(TorvexAdTest, ADownloadServesItsAdAlthoughTheListHasChanged) {
    // The delay keeps this download running while the second list arrives.
    const std::string a =
        server.addArchive("a.zip", {.body = adArchive("a"), .delay = std::chrono::milliseconds(100)});
    const std::string b = server.addArchive("b.zip", {.status = 404});
    server.offer({{"com.a", "1", a + "?signature=1"}, {"com.b", "2", b}});
    update();
    // The apps change places and the signature changes too. The download that began for index 0
    // now has to serve a at index 2.
    server.offer({{"com.b", "2", b}, {"com.a", "1", a + "?signature=2"}});
    update();
    ASSERT_TRUE(waitForFiles());
    // Index 0 is now b, whose archive does not exist.
    EXPECT_FALSE(ad->getAdResData(0));
    EXPECT_TRUE(ad->getAdResData(2));
    // The address without its signature tells that this is the same download, so a second one is
    // not started.
    EXPECT_EQ(server.queriesOf("/archives/a.zip").size(), 1);
}

TEST_F(TorvexAdTest, AUselessArchiveLeavesNothingAndWaitsForADay) {
    std::string damaged = adArchive("a", {{"a/bg.png", "picture"}});
    // One bit of the content changes. Names and sizes stay right, so only the archive's check sum
    // gives the damage away.
    damaged[damaged.find("picture") + 1] ^= 1;
    const std::string withoutScene = makeZip({{"a/", ""}, {"a/a_adIcon.ccbi", "icon"}});
    const std::string picture = pictureHeader(2048, 2048);
    // The sum is one row of 2048 pixels above four times 2048 x 2048. The third picture calls
    // itself a plist and has to be counted all the same, since without it the rest would take up
    // less than the ads that the next test accepts.
    const std::string tooLarge = adArchive("a", {{"a/1.png", picture},
                                                 {"a/2.jpg", picture},
                                                 {"a/3.plist", picture},
                                                 {"a/4.png", pictureHeader(2048, 2049)}});
    const std::string tooLong = adArchive("a", {{"a/1.mp3", std::string(17 << 20, 0)}});
    std::string sheet = "<plist>";
    sheet.resize(600 << 10, ' ');
    // Two sheets of 600 KiB, of which the second has the name of a picture.
    const std::string manySheets = adArchive("a", {{"a/1.plist", sheet}, {"a/2.png", sheet}});
    // The font too has a picture's name, so it has to be recognised by its content.
    const std::string slowFont =
        adArchive("a", {{"a/a.png", trueType::makeFont({trueType::square(500), trueType::scribble(8000)})}});
    // A body of 21 MiB that is no archive at all.
    const std::string endless(21 << 20, 0);
    int folder = 0;
    for (const std::string& useless :
         {damaged, withoutScene, tooLarge, tooLong, manySheets, slowFont, endless}) {
        // The folder in the address changes with each case, so an earlier refusal does not apply,
        // while the ad's name remains "a".
        const std::string name = std::to_string(folder++) + "/a.zip";
        const std::string url = server.addArchive(name, {.body = useless});
        server.offer({{"com.a", "1", url}});
        update();
        ASSERT_TRUE(stage.stepUntil([&] { return RefusedDownloads::getInstance()->contains(url); })) << name;
        EXPECT_FALSE(exists("a")) << name;

        // A good archive now lies at the refused address. It must not be fetched yet, even by a
        // newly created placement.
        server.addArchive(name, {.body = adArchive("a")});
        restart();
        update();
        EXPECT_EQ(server.queriesOf("/archives/" + name).size(), 1) << name;
    }
    // After more than a day the refusal has run out, and the good archive at the last address is
    // downloaded.
    stage.clock().advance(std::chrono::hours(25));
    update();
    EXPECT_TRUE(waitForFiles());
}

TEST_F(TorvexAdTest, TheIconTakesNoRoomFromTheAdAndIsLeftOutIfItIsTooLarge) {
    const std::string picture = pictureHeader(2048, 2048);
    // The first icon is small enough, the second has too many pixels, and the third has a sheet
    // that is too long. The ad itself must arrive in all three cases.
    const struct {
        const char* name;
        std::string icon;
        std::string iconSheet;
        bool isShown;
    } ads[] = {{"a", pictureHeader(1024, 1024), "", true},
               {"b", picture, "", false},
               {"c", "", std::string(100'000, ' '), false}};
    for (const auto& [name, icon, iconSheet, isShown] : ads) {
        const std::string path = std::string(name) + "/";
        // Without the icon these come to 2 x 4,194,304 + 5,595,136 = 13,983,744 pixels. The icon
        // of "b" would raise that to 18,178,048, more than what was refused in the test above, so
        // it cannot have been counted.
        const Files files{{path + "orvAdPng_1.png", picture},
                          {path + "orvAdPng_2.png", picture},
                          {path + "background.jpg", pictureHeader(2048, 2732)},
                          {path + name + "_adIcon.png", icon}};
        const std::string url =
            server.addArchive(std::string(name) + ".zip", {.body = adArchive(name, files, iconSheet)});
        server.offer({{"com.a", "1", url}});
        update();
        ASSERT_TRUE(waitForFiles()) << name;
        EXPECT_EQ(ad->getIconCcbiPath(0).index, isShown ? 0 : IconCcbiPathData::noIndex) << name;
    }
}

TEST_F(TorvexAdTest, AnAddressMayEndWithASignature) {
    const std::string url = server.addArchive("a.zip", {.body = adArchive("a")});
    // What follows the question mark has a slash and an archive's name of its own. The ad's name
    // must come from the path before it, which gives "a".
    server.offer({{"com.a", "1", url + "?name=b/c.zip&signature=" + std::string(2000, 'x')}});
    update();
    ASSERT_TRUE(waitForFiles());
    EXPECT_TRUE(exists("a"));

    // A useless archive is not downloaded again because its signature has changed.
    const std::string useless = server.addArchive("b.zip", {.body = "no archive"});
    server.offer({{"com.b", "2", useless + "?signature=1"}});
    update();
    // The refusal is looked up without the signature, which is why the next address counts as
    // refused too.
    ASSERT_TRUE(stage.stepUntil([&] { return RefusedDownloads::getInstance()->contains(useless); }));
    // The third app gives the test something to wait for. Without it there would be no sign that
    // the new list has been worked through.
    server.offer({{"com.b", "2", useless + "?signature=2"},
                  {"com.c", "3", server.addArchive("c.zip", {.body = adArchive("c")})}});
    update();
    ASSERT_TRUE(waitForFiles());
    EXPECT_EQ(server.queriesOf("/archives/b.zip").size(), 1);
}

TEST_F(TorvexAdTest, TheLogTellsWhyAnAdCannotCome) {
    const std::string lost = server.addArchive("lost.zip", {.status = 404});
    // The address promises an ad named "a", but the folder inside is "b", so the expected scene is
    // missing.
    const std::string renamed = server.addArchive("a.zip", {.body = adArchive("b")});
    LogCapture log;
    server.offer({{"com.lost", "1", lost + "?secret"}, {"com.a", "2", renamed}});
    update();
    std::string text;
    EXPECT_TRUE(stage.stepUntil([&] {
        // The two messages may come at different steps, so the log is gathered until both are
        // there. The first must stop before the question mark, so the signature does not get into
        // the log.
        text += log.take();
        return text.find(lost + " cannot be downloaded: HTTP status 404\n") != std::string::npos &&
               text.find("The house ad " + renamed +
                         " cannot be used: it has no file \"a/OrvInterstitialAd.ccbi\"\n") !=
                   std::string::npos;
    })) << text;
}

TEST_F(TorvexAdTest, WhatIsLeftOfAnAdIsReplaced) {
    // A folder without a scene is no complete ad. The new files must replace it as a whole and not
    // be added to it, or the old sound would be loaded with them.
    device.write("device/houseAds/a/sub/old.mp3", "");
    // A folder that an interrupted unpacking of another archive has left behind.
    device.write("device/houseAdArchives/old.zip.unpacked/old.png", "");
    server.offer({{"com.a", "1", server.addArchive("a.zip", {.body = adArchive("a")})}});
    update();
    ASSERT_TRUE(waitForFiles());
    EXPECT_TRUE(ad->getAdResData(0));
    EXPECT_FALSE(exists("a/sub"));
    EXPECT_FALSE(exists("../houseAdArchives/old.zip.unpacked"));
}

TEST_F(TorvexAdTest, AdsThatAreNoLongerOfferedGiveWayWhenAllTakeTooMuchRoom) {
    const auto now = std::filesystem::file_time_type::clock::now();
    int hours = -2;  // The clock has been set back since the first ad was offered.
    for (const char* const name : {"gone", "open", "offered"}) {
        device.write("device/houseAds/" + std::string(name) + "/" + scene, "");
        std::filesystem::resize_file(pathOf(name) + "/" + scene, 200 << 20);
        // Subtracting -1, 0 and 1 hours dates "gone" an hour ahead, "open" now and "offered" an
        // hour back. Going by age would remove "offered" first, although it is still in the list.
        std::filesystem::last_write_time(pathOf(name), now - std::chrono::hours(++hours));
    }
    // A search path marks this folder as the one of an ad that is open now, so it must stay
    // although it is not offered any more.
    engine::FileUtils::getInstance()->addSearchPath(pathOf("open/"), true);
    // The archive of "a" is new and starts the clearing up. "offered" has no archive on the
    // server, but being named in the list is enough to keep its files.
    server.offer({{"com.a", "1", server.addArchive("a.zip", {.body = adArchive("a")})},
                  {"com.b", "2", server.url() + "/offered.zip"}});
    update();
    EXPECT_TRUE(stage.stepUntil([this] { return !exists("gone"); }));
    EXPECT_TRUE(exists("a"));
    EXPECT_TRUE(exists("offered"));
    EXPECT_TRUE(exists("open"));
}

TEST_F(TorvexAdTest, AnAdWithoutRoomIsNotDownloadedAgainBeforeTheListChanges) {
    const auto offer = [this](const std::vector<std::string>& names) {
        std::vector<HouseAdServer::App> apps;
        for (const std::string& name : names)
            apps.push_back(
                {"com." + name, name, server.addArchive(name + ".zip", {.body = adArchive(name)})});
        server.offer(apps);
    };
    offer({"a", "b"});
    update();
    ASSERT_TRUE(stage.stepUntil([this] { return exists("a") && exists("b"); }));
    // The scene grows to 301 MiB, so the next ad that arrives finds too much room taken.
    std::filesystem::resize_file(pathOf("b/") + scene, 301 << 20);
    // A second placement has a list of its own, and its download makes b give way.
    TorvexAd other("48");
    offer({"c"});
    other.requestAdArray("phone 7");
    ASSERT_TRUE(stage.stepUntil([this] { return exists("c") && !exists("b"); }));

    // The same list as before comes back, and b is missing from the disk. Fetching it again would
    // begin an endless exchange of downloads and removals.
    offer({"a", "b"});
    restart();
    update();
    // The arrival of d is the signal that b would have had its chance to be fetched by now.
    offer({"d"});
    other.requestAdArray("phone 7");
    ASSERT_TRUE(stage.stepUntil([this] { return exists("d"); }));
    EXPECT_EQ(server.queriesOf("/archives/b.zip").size(), 1);

    // This list differs from the last one of the placement, so b may be tried once more.
    offer({"b"});
    update();
    EXPECT_TRUE(stage.stepUntil([this] { return exists("b"); }));
}

// Otherwise an app that is killed while it unpacks would show half an ad for ever after.
TEST_F(TorvexAdTest, AnAdAppearsWithAllItsFilesAtOnce) {
    Files files;
    // Ninety files of 20,000 bytes make the unpacking long enough for a half-filled folder to be
    // noticed.
    for (int i = 0; i < 90; i++)
        files.emplace_back("a/" + std::to_string(i) + ".png", std::string(20'000, 0));
    server.offer({{"com.a", "1", server.addArchive("a.zip", {.body = adArchive("a", files)})}});
    update();
    // The wait ends with the bare folder. The last files of the archive must be there at that same
    // moment.
    ASSERT_TRUE(stage.stepUntil([&] { return exists("a"); }));
    EXPECT_TRUE(exists("a/" + std::string(scene)));
    EXPECT_TRUE(exists("a/89.png"));
}

TEST_F(TorvexAdTest, TakesOnlyTheAdsFolderOutOfAnArchive) {
    const Files foreign{{"settings/", ""}, {"settings/progress", "hostile"}, {"database.db", "hostile"}};
    // The archive holds a file with the name of this one, which lies outside the ad's folder and
    // must keep its content.
    device.write("device/database.db", "progress");
    server.offer({{"com.a", "1", server.addArchive("a.zip", {.body = adArchive("a", foreign)})}});
    update();
    ASSERT_TRUE(waitForFiles());
    // Neither the folder for ads nor the one above it may receive the foreign files.
    EXPECT_FALSE(exists("settings"));
    EXPECT_FALSE(exists("../settings"));
    EXPECT_EQ(device.read("device/database.db"), "progress");
}

TEST_F(TorvexAdTest, NamesFromTheServerReachNoOtherFolder) {
    device.write("device/progress/level", "7");
    device.write("device/saved", "7");
    // Without the ending ".zip" some of these names are empty, "." or "..", and others are those
    // of the two files of the game above. The length 8 keeps the zero byte in the middle of one of
    // them.
    const std::vector<std::string> urls{
        "",   "http://127.0.0.1/",         "/.zip",      "/..zip",        "/...zip",   "/../..",
        "\\", std::string("/..\0.zip", 8), "/saved.zip", "/progress.zip", "progress/x"};
    std::vector<HouseAdServer::App> apps;
    for (const std::string& url : urls)
        apps.push_back({"com.a", "1", url});
    server.offer(apps);
    update();
    // The first run uses the list as it was received, the second as it was read back from the
    // store.
    for (int run = 0; run < 2; run++) {
        for (int index = 0; index < ad->getAdMaxNum(); index++) {
            EXPECT_FALSE(ad->getAdResData(index));
            EXPECT_EQ(ad->getIconCcbiPath(index).index, IconCcbiPathData::noIndex);
        }
        restart();
    }

    // An older version may have stored such names.
    TorvexFile::getInstance()->setAdDataArrayString(
        "46", R"([["a", "1", ""], ["a", "1", ".."], ["a", "1", "."], ["a", "1", "progress"], 5, ["a"]])");
    restart();
    // The six stored entries keep their places, even the number and the entry with a single part,
    // but none of them leads to files.
    EXPECT_EQ(ad->getAdMaxNum(), 6);
    for (int index = 0; index < ad->getAdMaxNum(); index++)
        EXPECT_FALSE(ad->getAdResData(index));
    EXPECT_EQ(device.read("device/progress/level"), "7");
    EXPECT_EQ(device.read("device/saved"), "7");
}

// A folder of this name once kept the player's database from being opened.
TEST_F(TorvexAdTest, AnAdsNameGetsInTheWayOfNoOtherFile) {
    const std::string name = "database.db-journal";
    server.offer({{"com.a", "1", server.addArchive(name + ".zip", {.body = adArchive(name)})}});
    update();
    ASSERT_TRUE(waitForFiles());
    // The folder of the ad lies one level deeper, among the ads, so this place stays free.
    EXPECT_FALSE(std::filesystem::exists(device.writablePath() + name));
}

// There may be newer ads already: the app was killed while it moved the old ones, or the earlier version came
// back for a while.
TEST_F(TorvexAdTest, AdsOfAnEarlierVersionMoveToTheFolderForAds) {
    // The content of each file is the folder it was written to, which later tells which of the two
    // copies of b has survived.
    for (const char* const folder : {"a/", "b/", "houseAds/b/", "houseAds/c/"})
        device.write("device/" + std::string(folder) + scene, folder);
    // No stored ad has this name, so the folder belongs to the game and must not be moved.
    device.write("device/progress/level", "7");
    TorvexFile::getInstance()->setAdDataArrayString("46",
                                                    R"([["a", "1", "a"], ["b", "2", "b"], ["c", "3", "c"]])");
    // The move happens when the placement is created from its stored list, without a request.
    restart();
    for (int index = 0; index < 3; index++)
        EXPECT_TRUE(ad->getAdResData(index)) << index;
    // Where both places had b, the copy that was already in the new folder is kept and the old one
    // is removed.
    EXPECT_EQ(device.read("device/houseAds/b/" + std::string(scene)), "houseAds/b/");
    for (const char* const old : {"a", "b"})
        EXPECT_FALSE(std::filesystem::exists(device.writablePath() + old)) << old;
    EXPECT_EQ(device.read("device/progress/level"), "7");
}

TEST_F(TorvexAdTest, RemovesAnIncompleteAd) {
    install({"a", "b"});
    std::filesystem::remove(pathOf("a/") + scene);
    std::filesystem::remove(pathOf("b/") + scene);
    // Asking is what removes the folder. For a the question is about its files and for b, at index
    // 2, about its icon, so both ways notice the missing scene.
    EXPECT_FALSE(ad->getAdResData(0));
    EXPECT_EQ(ad->getIconCcbiPath(2).index, IconCcbiPathData::noIndex);
    EXPECT_FALSE(exists("a"));
    EXPECT_FALSE(exists("b"));
}

TEST_F(TorvexAdTest, AnAdWithoutAnIconKeepsItsFiles) {
    install({"a"});
    std::filesystem::remove(pathOf("a/a_adIcon.plist"));
    // An icon without its sheet is not shown, but unlike a missing scene this does not make the ad
    // incomplete.
    EXPECT_EQ(ad->getIconCcbiPath(0).index, IconCcbiPathData::noIndex);
    EXPECT_TRUE(ad->getAdResData(0));
}

TEST_F(TorvexAdTest, ReportsWhatThePlayerDoes) {
    server.offer({{"com.a", "1", "http://127.0.0.1/a.zip"}});
    update();
    ad->showAd(0);
    ad->clickAd(1);
    // One app has the indices 0 and 1, so this click lies past the end. It must cause neither a
    // report nor a visit to the store.
    ad->clickAd(2);
    ASSERT_TRUE(stage.stepUntil([&] {
        return server.payloads("105").size() == 2 &&
               !server.queriesOf("/adtrack/www/wwwroot/push/tracking.php").empty();
    }));

    std::vector<std::string> commands;
    for (const Json& report : server.payloads("105")) {
        EXPECT_EQ(report.at("adsId"), "1");
        EXPECT_EQ(report.at("DeviceID"), "phone 7");
        commands.push_back(report.at("cmd"));
    }
    EXPECT_THAT(commands, UnorderedElementsAre("Impressions", "Click"));

    // The encrypted device id stands between the third character and the first "&". What follows
    // is readable and compared as a pattern.
    const std::string query = server.queriesOf("/adtrack/www/wwwroot/push/tracking.php").at(0);
    const size_t end = query.find('&');
    EXPECT_EQ(TorvexTool::getInstance()->decrypt(query.substr(3, end - 3)), "phone 7");
    EXPECT_THAT(query.substr(end),
                testing::MatchesRegex("&placementId=46&adsId=1&pn=com.a&lan=[^&]*&country=DE"
                                      "&launchDay=1&maxLevel=0"));

    const auto stores = java.callsOf("showMarketForTorvex");
    // The click opens the store once. Showing the ad does not.
    ASSERT_EQ(stores.size(), 1);
    EXPECT_EQ(std::get<std::string>(stores[0].arguments[0]), "com.a");
}

TEST_F(TorvexAdTest, FullScreenAdsTakeTurns) {
    install({"a", "b"});
    TorvexAdController& controller = *TorvexAdController::getInstance();
    controller.addAdInit("start", "46");
    // An unknown position falls back to "0", which does not exist yet.
    EXPECT_FALSE(controller.isHasAd("elsewhere"));
    controller.addAdInit("0", "46");
    // The position "0" is taken already, so this call changes nothing and "46" remains.
    controller.addAdInit("0", "47");
    ASSERT_NE(controller.getTorvexInterstitialAd("elsewhere"), nullptr);
    EXPECT_EQ(controller.getTorvexInterstitialAd("elsewhere")->getAdPlacementId(), "46");
    // The two positions show the same placement through separate objects, so each has its own
    // turn.
    EXPECT_NE(controller.getTorvexInterstitialAd("elsewhere"), controller.getTorvexInterstitialAd("start"));

    std::string shown;
    for (int i = 0; i < 5; i++) {
        ASSERT_TRUE(controller.getValidAdResData("start"));
        shown += controller.getValidAdResData("start")->folder.back();
        controller.closeAdForPosition("start");
    }
    // With a at 0 and 1 and b at 2 and 3, five ads in a row give a, a, b, b and then a again.
    EXPECT_EQ(shown, "aabba");

    std::filesystem::remove(pathOf("a/") + scene);
    ASSERT_TRUE(controller.getValidAdResData("elsewhere"));
    // The turn of the default position was still at 0. Both copies of a have become useless, so
    // the search goes on to 2, the first copy of b.
    EXPECT_EQ(controller.getTorvexInterstitialAd("elsewhere")->getCurShowAdIndex(), 2);
    std::filesystem::remove_all(pathOf("b"));
    EXPECT_FALSE(controller.getValidAdResData("elsewhere"));
    EXPECT_FALSE(controller.isHasAd("elsewhere"));
}

TEST_F(TorvexAdTest, AShorterListLeavesNothingOfTheOldOne) {
    install({"a", "b"});
    ad->updateIconCcbiPathArray();
    TorvexAdController& controller = *TorvexAdController::getInstance();
    controller.addAdInit("0", "46");
    // Three closings bring the turn to index 3, which the next list, with its two places, does not
    // have.
    for (int i = 0; i < 3; i++)
        controller.closeAdForPosition("0");

    install({"b"});
    ad->updateIconCcbiPathArray();
    ASSERT_EQ(ad->getIconCcbiPathArray().size(), 1);
    EXPECT_EQ(ad->getIconCcbiPathArray()[0].index, 0);
    controller.firstRequestAdMap("phone 7");
    // The controller's placement has to fetch the list itself, since install() updated another
    // object.
    ASSERT_TRUE(stage.stepUntil([&] { return controller.getTorvexInterstitialAd("0")->getAdMaxNum() == 2; }));
    EXPECT_TRUE(controller.getValidAdResData("0"));
}

TEST_F(TorvexAdTest, SeveralPositionsMustIncludeTheDefault) {
    TorvexAdController& controller = *TorvexAdController::getInstance();
    controller.init({{"start", "46"}});
    // Without the position "0" the Java side is told to show a dialog, yet "start" is set up.
    EXPECT_EQ(java.callsOf("showDialog").size(), 1);
    EXPECT_NE(controller.getTorvexInterstitialAd("start"), nullptr);
    controller.init({{"0", "47"}, {"end", "48"}});
    // The number has not grown, so the second set with its default position caused no dialog.
    EXPECT_EQ(java.callsOf("showDialog").size(), 1);
    EXPECT_EQ(controller.getTorvexInterstitialAd("elsewhere")->getAdPlacementId(), "47");
}

TEST_F(TorvexAdTest, IconsTakeTurns) {
    install({"a", "b"});
    TorvexIconAdController& controller = *TorvexIconAdController::getInstance();
    EXPECT_EQ(controller.getNextIconPath().index, IconCcbiPathData::noIndex);
    controller.init("46");
    std::vector<int> shown;
    for (int i = 0; i < 5; i++)
        shown.push_back(controller.getNextIconPath().index);
    // Two apps make four places, and after the last one the turn goes back to 0.
    EXPECT_THAT(shown, ElementsAre(0, 1, 2, 3, 0));

    std::filesystem::remove_all(pathOf("a"));
    // The last icon was at 0. The next place is the second copy of a, whose files are gone, so it
    // is skipped.
    EXPECT_EQ(controller.getNextIconPath().index, 2);
}

TEST_F(TorvexAdTest, NoMoreThanThirtyIconsAreLoadedAtOnce) {
    std::vector<std::string> names;
    for (int i = 0; i < 31; i++)
        names.push_back("app" + std::to_string(i));
    install(names);
    ad->updateIconCcbiPathArray();
    EXPECT_EQ(ad->getIconCcbiPathArray().size(), 30);
}

// Each launch shows an icon of the stored list, and then gets a new one.
TEST_F(TorvexAdTest, AnIconStandsForItsAppEvenIfANewListArrives) {
    install({"a", "b"});
    TorvexIconAdController& controller = *TorvexIconAdController::getInstance();
    controller.init("46");
    EXPECT_EQ(controller.getCurShowAdIndex(), IconCcbiPathData::noIndex);
    controller.getNextIconPath();
    controller.getNextIconPath();
    EXPECT_EQ(controller.getCurShowAdIndex(), 1);

    // The list is first put on the server by install(), then fetched by the controller's own
    // placement. The id of an installed ad is its name, so the first id tells when the new list is
    // in use.
    const auto replaceList = [&](const std::vector<std::string>& names) {
        install(names);
        controller.firstRequestAd("phone 7");
        ASSERT_TRUE(stage.stepUntil(
            [&] { return controller.getTorvexAd()->getAdPlacementIdByMapIndex(0) == names[0]; }));
    };
    replaceList({"b", "a"});
    // The icon stood for a. In the new list a has the indices 2 and 3, and the first of them
    // becomes the current one.
    EXPECT_EQ(controller.getCurShowAdIndex(), 2);
    ASSERT_TRUE(controller.getAdResData());
    EXPECT_EQ(controller.getAdResData()->folder.back(), 'a');
    replaceList({"c", "b"});
    // Now a is missing from the list. A tap must open nothing rather than the ad of another app.
    EXPECT_FALSE(controller.getAdResData());
}

TEST_F(TorvexAdTest, TheDeviceIdStartsTheRequests) {
    TorvexAdController& controller = *TorvexAdController::getInstance();
    controller.addAdInit("0", "50");
    // An empty id must not lead to a request, which would name no device.
    controller.firstRequestAdMap("");
    stage.step(5);
    EXPECT_THAT(server.payloads("106"), IsEmpty());

    controller.firstRequestAdMap("phone 8");
    ASSERT_TRUE(stage.stepUntil([&] { return !server.payloads("106").empty(); }));
    EXPECT_EQ(server.payloads("106")[0].at("DeviceID"), "phone 8");
    // The id is known by now, so a position that is added later sends its request without being
    // asked to.
    controller.addAdInit("1", "51");
    ASSERT_TRUE(stage.stepUntil([&] { return server.payloads("106").size() == 2; }));
    EXPECT_EQ(server.payloads("106")[1].at("placementId"), "51");
}

TEST_F(TorvexAdTest, LaterLaunchesKnowTheDeviceIdAndAskAtOnce) {
    server.offer({});
    const auto launchTwice = [this](auto& controller) {
        // Forgetting the stored id makes the next init() that of a first launch.
        TorvexFile::getInstance()->setDeviceId("");
        const size_t before = server.payloads("106").size();
        controller.init("46");
        controller.firstRequestAd("phone 8");
        // With the id in store init() asks by itself. Together with the request that the id
        // started, that makes two.
        controller.init("46");
        return stage.stepUntil([&] { return server.payloads("106").size() == before + 2; });
    };
    EXPECT_TRUE(launchTwice(*TorvexIconAdController::getInstance()));
    EXPECT_TRUE(launchTwice(*TorvexTableViewAdController::getInstance()));
}

// The Java side asks on threads of its own, while the main thread replaces the list.
TEST_F(TorvexAdTest, AnyThreadMayAskForAnAd) {
    install({"a"});
    TorvexAdController& controller = *TorvexAdController::getInstance();
    controller.addAdInit("0", "46");
    controller.firstRequestAdMap("phone 7");
    // Both values are shared by two threads while they run, so they have to be atomic.
    std::atomic<bool> finished = false;
    std::atomic<int> misses = 0;
    std::thread asking([&] {
        while (!finished)
            misses += !controller.isHasAd("0");
    });
    ASSERT_TRUE(stage.stepUntil([&] {
        // The number of requests so far becomes the name of a position, so new ones are added
        // while the other thread looks up "0".
        controller.addAdInit(std::to_string(server.payloads("106").size()), "46");
        controller.requestAdMap();
        return server.payloads("106").size() > 20;
    }));
    // The other thread loops until it sees this, so it has to be set before join().
    finished = true;
    asking.join();
    // The stored ad was there from the start, so a single miss would mean that a list was seen
    // while it was being replaced.
    EXPECT_EQ(misses, 0);
}

}  // namespace
