/*
 * Runs hot updates from the question to the server through download and installation to the
 * clean-up at the next start. Most tests offer patches on a local server, let the controller run
 * once, and then look up assets by name to see whether the patch or the package supplies them. A
 * later start is imitated by passing the stored state to organizeLocalPatches. The other tests
 * call the download, retry, settings, commit and state file functions directly, with folders and
 * states they have built themselves. Disks that are full or nearly full last as long as the object
 * that stands for them.
 */
#include <gmock/gmock.h>

#include <array>
#include <atomic>

#include "engine/base/Utf8.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Image.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/FullDisk.h"
#include "tests/tools/Gzip.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/NearlyFullDisk.h"
#include "tests/tools/PatchServer.h"
#include "tests/tools/Picture.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TrueTypeFont.h"
#include "torvex_sdk/TorvexClass/hotupdate/AssetDownload.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateStateFile.h"
#include "torvex_sdk/TorvexClass/hotupdate/HttpRequestConfig.h"
#include "torvex_sdk/TorvexClass/hotupdate/LocalPatches.h"
#include "torvex_sdk/TorvexClass/hotupdate/PatchFolders.h"
#include "torvex_sdk/TorvexClass/hotupdate/SettingChanges.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using namespace std::chrono_literals;

namespace TXHotUpdate {
namespace {

/// Returns the address in another form, which leads to the same server but does not tell that it is on this
/// machine.
std::string disguised(std::string url) {
    // The address has to contain this text, or replace would throw for the position npos.
    constexpr std::string_view loopback = "127.0.0.1";
    return url.replace(url.find(loopback), loopback.size(), "0.0.0.0");
}

/// An installed app with the assets "a", "b" and "c", and a server with updates for it.
class HotUpdateTest : public testing::Test {
protected:
    // The address has to be in app.txt before a test first gets the controller, because that
    // already starts a run. Tests that need another address overwrite the file first.
    HotUpdateTest() {
        device.write("package/app.txt", "version = 3\n[hot_update]\nhost = " + server.url() + "\n");
        for (const char* name : {"a", "b", "c"})
            device.write(std::string("package/") + name, "packaged");
    }

    /// Starts the app's hot update, or asks the server again, and waits until the run has ended and is in
    /// use.
    DownloadSummary update() {
        HotUpdateController* const controller = HotUpdateController::getInstance();
        // Getting the controller for the first time has started a run, so the first call only adds
        // the observer. Later calls have to ask for a run and expect that it is granted. The
        // exchange reads the old value and sets the flag in one step.
        if (!std::exchange(isStarted, true))
            controller->hotUpdateEndObservers.append([this](const DownloadSummary& summary) {
                last = summary;
                ended++;
            });
        else
            EXPECT_TRUE(controller->startHotUpdate());
        // The runs asked for and the runs ended are both counted, so the end of an earlier run
        // cannot pass for the end of this one.
        const int expected = ++asked;
        EXPECT_TRUE(engine.stepUntil([&] { return ended >= expected; }));
        // The server's thread has posted what is to be put into use; the run's lock is free once it is over.
        controller->getCurrentLocalState();
        engine.step(2);
        return last;
    }

    static std::string asset(const std::string& name) {
        return engine::FileUtils::getInstance()->getStringFromFile(name);
    }

    std::string work(const std::string& name) const {
        // With an empty name this is the folder of all patches. A patch "look" is installed into
        // "look___1" for version 1 and moves to "look" at a later start.
        return device.writablePath() + "tx_hot_update/" + name;
    }

    FakeDevice device;
    FakeJavaSide java;
    MemorySettings settings;
    PatchServer server;
    std::atomic<int> ended = 0;
    // The observer writes here. Declared before the engine, it still exists while the engine is
    // being destroyed.
    DownloadSummary last;
    SteppedEngine engine;
    int asked = 0;
    bool isStarted = false;
};

TEST_F(HotUpdateTest, APatchReplacesAssetsAndSettings) {
    server.offerPatch(3, {{"/a", "new"}, {"/zip/deep/d", "added"}}, {"/c"});
    server.offerSetting("speed", 7);
    const DownloadSummary summary = update();
    EXPECT_TRUE(summary.success);
    EXPECT_EQ(summary.downloadedCount, 2);
    // The removal of "c" is listed as well, so there are three paths for two downloads.
    EXPECT_THAT(summary.updatedPaths, ElementsAre("a", "zip/deep/d", "c"));
    EXPECT_EQ(asset("a"), "new");
    EXPECT_EQ(asset("b"), "packaged");
    EXPECT_EQ(asset("c"), "packaged") << "only assets of the patch can be removed";
    EXPECT_EQ(asset("zip/deep/d"), "added");
    EXPECT_EQ(engine::SettingsStore::getInstance()->getIntegerForKey("speed"), 7);

    ASSERT_THAT(server.questions(), SizeIs(1));
    const HttpServer::Request question = server.questions()[0];
    EXPECT_EQ(question.path, "/hot-update/OnStart");
    EXPECT_EQ(question.header("Content-Type"), "application/json");
    EXPECT_EQ(question.header("User-Agent"), "TorvexSDK/1.0");
    // The test does not set this id, so it is read back from the settings. If none were stored,
    // the -1 would make the comparison of the body fail. The body is compared as text, with its
    // keys in alphabetical order.
    const std::string rollout =
        std::to_string(engine::SettingsStore::getInstance()->getIntegerForKey("hot_update_rollout_id", -1));
    EXPECT_EQ(question.body,
              R"({"applied_hotfix_patch_info":[],"applied_kv_update_info":[],"client_group":"0",)"
              R"("crash_times":0,"current_level":0,"package_name":"com.brisvale.test",)"
              R"("rollout_id":)" +
                  rollout + R"(,"version":12})");
    EXPECT_EQ(HotUpdateController::getInstance()->getCurrentHotUpdatePatchInfo(), "look:3");
    EXPECT_EQ(HotUpdateController::getInstance()->getCurrentHotUpdateKVInfo(), "speed7");
}

TEST_F(HotUpdateTest, AFurtherVersionReplacesRemovesAndAdds) {
    server.offerPatch(1, {{"/a", "one"}, {"/b", "one"}});
    update();
    // Without this the server would go on offering version 1 beside version 2. Version 2 then
    // removes "a", which brings the packaged asset back, and replaces "b".
    server.clear();
    server.offerPatch(2, {{"/b", "two"}}, {"/a"});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "packaged");
    EXPECT_EQ(asset("b"), "two");
    EXPECT_EQ(server.questions()[1].path, "/hot-update/Normal");
    Json body;
    parseJsonText(server.questions()[1].body, &body);
    // The question lists what was installed when it was asked, so it names version 1, not the
    // version that its answer brings.
    EXPECT_EQ(compactJsonText(body["applied_hotfix_patch_info"]), R"([{"id":"look","ver":1}])");
}

TEST_F(HotUpdateTest, AVersionMayReturnBeforeTheNextStart) {
    // The last round goes back to a version whose folder was in use before version 2 replaced it.
    // The files have to be right both at once and after the folders have been tidied up.
    for (const char* version : {"1", "2", "1"}) {
        server.clear();
        server.offerPatch(std::stoi(version), {{"/a", version}});
        EXPECT_TRUE(update().success);
        EXPECT_EQ(asset("a"), version);
    }
    LocalState state = HotUpdateController::getInstance()->getCurrentLocalState();
    organizeLocalPatches(&state);  // as the next start does
    EXPECT_EQ(asset("a"), "1");
}

TEST_F(HotUpdateTest, ObserversSeeHowAPatchAdvances) {
    // A first run without patches gets the controller's own start out of the way, so that the
    // observer sees the second run alone.
    update();
    using Stages = std::array<int, 3>;
    std::vector<Stages> seen;
    HotUpdateController::getInstance()->stateChangedObservers.append([&](const DownloadState& state) {
        for (const PatchUpdateInfo& patch : state.patches())
            seen.push_back({state.stage(), patch.downloadstage(), patch.commitstage()});
    });
    server.offerPatch(1, {{"/a", "new"}});
    update();
    // Each triple holds the stage of the run, of the download and of the installation. The run's
    // stage stays at DownloadResourcesComplete while the patch goes from waiting to committed, and
    // moves on afterwards.
    EXPECT_THAT(seen, ElementsAre(Stages{FetchListComplete, PATCH_WAIT_DOWNLOAD, PATCH_WAIT_COMMIT},
                                  Stages{FetchListComplete, PATCH_DOWNLOADING, PATCH_WAIT_COMMIT},
                                  Stages{DownloadResourcesComplete, PATCH_DOWNLOADED, PATCH_WAIT_COMMIT},
                                  Stages{DownloadResourcesComplete, PATCH_DOWNLOADED, PATCH_COMMITED},
                                  Stages{CommitComplete, PATCH_DOWNLOADED, PATCH_COMMITED},
                                  Stages{HotUpdateComplete, PATCH_DOWNLOADED, PATCH_COMMITED}));
}

TEST_F(HotUpdateTest, AWithdrawnPatchLeavesNothingBehindAtTheNextStart) {
    server.offerPatch(1, {{"/a", "one"}});
    update();
    server.clear();
    // Version 0 withdraws a patch. Its assets are out of use at once, while its folders stay until
    // the next start.
    server.offerPatch(0, {});
    update();
    EXPECT_EQ(asset("a"), "packaged");
    EXPECT_EQ(HotUpdateController::getInstance()->getCurrentHotUpdatePatchInfo(), "look:0");
    server.clear();
    server.offerPatch(2, {{"/a", "two"}});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "packaged") << "the folders may still be in use";

    LocalState state = HotUpdateController::getInstance()->getCurrentLocalState();
    organizeLocalPatches(&state);  // as the next start does
    EXPECT_THAT(foldersIn(work("")), IsEmpty());
    // After the clean-up version 2 must not count as settled. Otherwise the run after that start
    // would skip it, and the patch could never return.
    PatchUpdateInfo next;
    next.set_patchname("look");
    next.set_toversion(2);
    EXPECT_FALSE(isSettled(next, state));
}

TEST_F(HotUpdateTest, AWithdrawnPatchLeavesThoseInItsFolder) {
    server.offerPatch(1, {{"/a", "one"}});
    server.offerPatch(2, {{"/b", "two"}})["patch_name"] = "look/2024";
    // The first round installs both patches and moves them to their final folders, where
    // "look/2024" lies inside "look". The second withdraws "look". Deleting its folder as a whole
    // would take the other patch with it.
    for (int start = 0; start < 2; start++) {
        update();
        LocalState state = HotUpdateController::getInstance()->getCurrentLocalState();
        organizeLocalPatches(&state);  // as the next start does
        server.clear();
        server.offerPatch(0, {});
    }
    EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(work("look/a")));
    EXPECT_EQ(asset("b"), "two");
}

TEST_F(HotUpdateTest, APatchThatIsWithdrawnAndOfferedInOneAnswerReturnsAtTheNextStart) {
    server.offerPatch(1, {{"/a", "one"}, {"/b", "one"}});
    update();
    server.clear();
    // Both entries name the same patch. The withdrawal wins for this run: version 2 is not put
    // into use, and the patch is recorded with version 0.
    server.offerPatch(0, {});
    server.offerPatch(2, {{"/a", "two"}});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "packaged");
    EXPECT_EQ(asset("b"), "packaged") << "the first version is gone";
    EXPECT_EQ(HotUpdateController::getInstance()->getCurrentHotUpdatePatchInfo(), "look:0");
}

TEST_F(HotUpdateTest, APatchWhoseFilesAnImportedSaveHasReplacedIsOfferedAgain) {
    server.offerPatch(1, {{"/a", "one"}});
    update();
    LocalState state = HotUpdateController::getInstance()->getCurrentLocalState();
    const std::string folder = device.writablePath() + "tx_hot_update";
    correctStoredPaths(folder, &state);  // as the next start does
    EXPECT_THAT(state.patches(), SizeIs(1));
    // While the folder is there the patch stays in the state. Once it is gone the entry has to go
    // too, because the server is told of the installed patches and would not offer this one again.
    engine::FileUtils::getInstance()->removeDirectory(folder);
    correctStoredPaths(folder, &state);
    EXPECT_THAT(state.patches(), IsEmpty());
}

TEST_F(HotUpdateTest, APictureOnTheScreenOutlivesItsPatch) {
    const std::vector<uint8_t> white(8 * 8 * 4, 255);
    const engine::RefPtr<engine::Image> image = engine::adopt(new engine::Image());
    image->initWithRawData(white.data(), 8, 8, false);
    image->saveToFile(device.writablePath() + "white.png");
    const std::string png = asset(device.writablePath() + "white.png");

    int version = 0;
    // The picture's file can vanish in two ways: the patch is withdrawn, or a further version
    // removes the asset.
    for (const bool isWithdrawn : {false, true}) {
        server.clear();
        server.offerPatch(++version, {{"/look.png", png}});
        update();
        auto* const sprite = engine::Sprite::create("look.png");
        sprite->setAnchorPoint({0, 0});
        engine.scene()->addChild(sprite);
        server.clear();
        if (isWithdrawn)
            server.offerPatch(0, {});
        else
            server.offerPatch(++version, {{"/a", "new"}}, {"/look.png"});
        update();
        // The name no longer leads to a file, yet the sprite still has to be white when its
        // texture is loaded again. Another run in between must not take away what that needs.
        EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist("look.png"));
        server.clear();
        update();
        // The phone has taken the GL context away.
        Picture picture(engine, 8, 8);
        picture.take();
        EXPECT_EQ(picture.color(4, 4), engine::Color3B::white) << isWithdrawn;
        // Without this the sprite of the first round would still cover the scene and could hide a
        // failure of the second.
        sprite->removeFromParent();
    }
}

TEST_F(HotUpdateTest, APatchThatWouldHoldUpTheGameIsNotInstalled) {
    using namespace trueType;
    const std::string hostile = makeDoublingFont();
    const std::string honest = makeFont({square(500), square(500)});
    std::string sheet = "<plist>";
    // A sheet of 3 MB is accepted alone, as the last update here shows, but two in one patch are
    // refused. The limit therefore counts the sum of such files, not the single one.
    sheet.resize(3 << 20, ' ');
    int version = 0;
    for (const PatchServer::Files& files :
         {PatchServer::Files{{"/a", hostile}}, {{"/zip/a.ttf", hostile}}, {{"/a", sheet}, {"/b", sheet}}}) {
        server.clear();
        // Each attempt has a new version, so that a refusal remembered from the last one cannot be
        // the reason for this failure.
        server.offerPatch(++version, files);
        EXPECT_FALSE(update().success) << version;
        EXPECT_EQ(asset("a"), "packaged") << version;
    }
    server.clear();
    server.offerPatch(++version, {{"/a", honest}, {"/b", sheet}});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), honest);
}

TEST_F(HotUpdateTest, APatchIsTriedAgainOnceOneOfItsFilesIsCorrected) {
    std::string sheet = "<plist>";
    sheet.resize(3 << 20, ' ');
    server.offerPatch(1, {{"/a", sheet}, {"/b", sheet}});
    EXPECT_FALSE(update().success);
    // The second run asks for instructions and stops there, because the same content was refused
    // before. A changed "b" makes it another offer although the version is still 1.
    const size_t requests = server.http().requests().size();
    EXPECT_FALSE(update().success);
    EXPECT_EQ(server.http().requests().size(), requests + 1) << "only the question for instructions";
    server.clear();
    server.offerPatch(1, {{"/a", sheet}, {"/b", "new"}});
    EXPECT_TRUE(update().success);
}

TEST_F(HotUpdateTest, WhatIsInstalledIsNotDownloadedAgain) {
    server.offerPatch(1, {{"/a", "one"}});
    update();
    // This server does not look at what the app has.
    server.http().intercept([this](const HttpServer::Request& request, HttpServer::Answer* answer) {
        if (request.method == "POST")
            answer->body = compactJsonText(server.instructions);
    });
    EXPECT_TRUE(update().success);
    // Downloads are named by version and position, so "v1_0" is the first file of version 1. It
    // was offered twice and fetched once.
    EXPECT_EQ(server.downloadsOf("v1_0"), 1);
    server.clear();
    // The version is the same but the content is not, so the number alone must not decide whether
    // a patch is installed already.
    server.offerPatch(1, {{"/a", "corrected"}});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "corrected");

    server.offerPatch(2, {{"/a", "two"}});
    // Versions 1 and 2 are both on offer now. The second run must not go back to version 1 just
    // because that one is no longer the installed version.
    for (int run = 0; run < 2; run++) {
        EXPECT_TRUE(update().success);
        EXPECT_EQ(asset("a"), "two") << "the first version only leads to the second";
    }
}

TEST_F(HotUpdateTest, AWrongFileWaitsForAnHourAndThenForDaysOrUntilItIsCorrected) {
    Json& files = server.offerPatch(1, {{"/a", "new"}, {"/zip/b", "new"}})["file_download_list"];
    // Copied before the checksum is spoiled, to be offered at the end.
    const Json correct = files;
    files[0]["md5"] = std::string(32, '0');
    files = {files[0], files[0]};  // What is listed twice is one mistake.
    const auto isTriedAgain = [&] {
        // The address changes with each run, as signed addresses do. This must not count as a
        // correction, or the wrong file would be loaded in every run.
        files[0]["url"] = server.url() + "/v1_0?signature=" + std::to_string(asked);
        const size_t before = server.http().requests().size();
        EXPECT_FALSE(update().success);
        // One request is the question for instructions, so a download took place only if there was
        // at least one more.
        return server.http().requests().size() > before + 1;  // The first asks for instructions.
    };
    EXPECT_TRUE(isTriedAgain());
    // The first pause is an hour, 59 + 1 minutes, and each one after it a day, 23 + 1 hours. Had
    // the file listed twice counted as two mistakes, the first pause would already have been a
    // day.
    engine.clock().advance(59min);
    EXPECT_FALSE(isTriedAgain());
    engine.clock().advance(1min);
    EXPECT_TRUE(isTriedAgain());
    for (int day = 0; day < 2; day++) {
        engine.clock().advance(23h);
        EXPECT_FALSE(isTriedAgain());
        engine.clock().advance(1h);
        EXPECT_TRUE(isTriedAgain());
    }
    engine.clock().setWallTime(FakeClock::start - 24h);  // The player has set the clock back.
    EXPECT_TRUE(isTriedAgain());

    // The clock has not moved since the last attempt, so it is the corrected list that ends the
    // pause.
    files = correct;
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "new");
}

TEST_F(HotUpdateTest, AnInterruptedUpdateKeepsWhatItHas) {
    server.offerPatch(1, {{"/a", "new"}, {"/b", "new"}, {"/zip/c", "new"}});
    server.offerPatch(2, {{"/d", "new"}})["patch_name"] = "more";
    // The first run fails for a file of the first patch and the second for one of the other patch.
    // What arrived in these runs is kept, so the remaining file and the archive are fetched once
    // in three runs.
    for (const char* lost : {"v1_0", "v2_0"}) {
        server.loseFile(lost);
        EXPECT_FALSE(update().success);
        server.offerFile(lost, "new");
    }
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("zip/c"), "new");
    EXPECT_EQ(server.downloadsOf("v1_1"), 1);
    EXPECT_EQ(server.downloadsOf("archive"), 1);
}

TEST_F(HotUpdateTest, PatchesThatFitOneAfterTheOtherFitAtOnce) {
    std::string sheet = "<plist>";
    sheet.resize(3 << 20, ' ');
    const std::string archive = makeZip({{"zeros", std::string(60 << 20, '0')}});
    // Each patch has a sheet of 3 MB and an archive that unpacks to 60 MB. Two such sheets in one
    // patch would be refused, so that limit has to be counted for each patch and not for the whole
    // run.
    for (const int number : {1, 2}) {
        const std::string name = std::to_string(number);
        Json& patch = server.offerPatch(number, {{"/" + name, sheet}});
        patch["patch_name"] = name;
        patch["zip_download_list"].push_back(server.offerFile("zip", archive));
    }
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("1").size(), sheet.size());
    EXPECT_EQ(asset("2").size(), sheet.size());
}

TEST_F(HotUpdateTest, AnUpdateThatIsTooLargeLeavesNothingAndWaitsUntilTheServerOffersAnother) {
    const auto expectNoDownload = [this] {
        const size_t requests = server.http().requests().size();
        EXPECT_FALSE(update().success);
        EXPECT_EQ(server.http().requests().size(), requests + 1) << "only the question for instructions";
    };
    const auto expectRefusal = [&] {
        // The folders are compared before and after, so a refused update must not leave even an
        // empty one. The second run then shows that the refusal is remembered without any
        // download.
        const std::vector<std::string> installed = foldersIn(work(""));
        EXPECT_FALSE(update().success);
        EXPECT_EQ(foldersIn(work("")), installed);
        expectNoDownload();
    };
    // These are 600 MB, of which half are copies of a copy.
    Json& copies = server.offerPatch(1, {{"/zip/a", std::string(20 << 20, '0')}})["add"];
    for (int i = 0; i < 30; i++)
        copies.push_back({{"config_path", "/" + std::to_string(i)}, {"file_assetId", i < 15 ? "v1_0" : "0"}});
    expectRefusal();
    std::swap(copies[28], copies[29]);
    expectNoDownload();  // The server has only listed the same in another order.
    // The asset and four copies of it remain, 5 * 20 = 100 MB, which is accepted. The changed list
    // also makes this a new offer.
    copies.erase(copies.begin() + 5, copies.end());
    EXPECT_TRUE(update().success);

    const std::string large(95 << 20, '0');
    // The checksum is that of the unpacked content, although the server sends it compressed.
    const std::string sum = engine::md5(large.data(), large.size());
    server.http().intercept([packed = gzip(large)](const HttpServer::Request& request, auto* answer) {
        if (request.path == "/large")
            *answer = {.body = packed, .headers = {"Content-Encoding: gzip"}};
    });
    server.clear();
    Json& files = server.offerPatch(2, {{"/a", "new"}})["file_download_list"];
    // Six files of 95 MB are 570 MB on the disk, but very little on the network. The size has to
    // be counted after unpacking.
    for (int i = 0; i < 6; i++)
        files.push_back({{"file_id", std::to_string(i)}, {"url", server.url() + "/large"}, {"md5", sum}});
    expectRefusal();

    server.clear();
    Json& archives = server.offerPatch(2, {{"/a", "new"}})["zip_download_list"];
    const std::string archive = makeZip({{"large", large}});
    for (int i = 0; i < 6; i++)
        archives.push_back(server.offerFile(std::to_string(i), archive));
    expectRefusal();
    // One archive of 95 MB is left, and the same version is now accepted.
    archives.erase(archives.begin() + 1, archives.end());
    EXPECT_TRUE(update().success);
}

TEST_F(HotUpdateTest, AnUpdateWithoutRoomForItsCopiesKeepsItsDownloads) {
    Json& patch = server.offerPatch(1, {{"/zip/a", std::string(2 << 20, '0')}, {"/b", "new"}});
    // "v1_1" is the asset of 2 MB from the archive, as the size of "d" shows below. It is needed
    // in three places, so besides the file itself two copies are required.
    for (const char* place : {"/c", "/d"})
        patch["add"].push_back({{"config_path", place}, {"file_assetId", "v1_1"}});
    {
        // There are 3 MB beyond the 50 MB that stay free. The downloads fit, but the two copies
        // need 4 MB. "b" stays packaged although it would fit, since a version is put into use as
        // a whole.
        const NearlyFullDisk disk((50 << 20) + (3 << 20));
        EXPECT_FALSE(update().success);
        EXPECT_EQ(asset("b"), "packaged");
    }
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("d").size(), 2 << 20);
    // The failed run kept its downloads, so the second one only has to install them.
    EXPECT_EQ(server.downloadsOf("archive"), 1);
    EXPECT_EQ(server.downloadsOf("v1_0"), 1);
}

TEST_F(HotUpdateTest, AnAnswerWithTooManyPatchesIsRefusedBeforeAnyDownload) {
    for (int i = 0; i < 101; i++)
        server.offerPatch(1, {{"/a", "new"}})["patch_name"] = std::to_string(i);
    EXPECT_FALSE(update().success);
    EXPECT_THAT(server.http().requests(), SizeIs(1));
    // This leaves the patches "1" to "100", and a hundred are allowed. The further version of
    // "100" and the withdrawal make 102 entries, but no additional patch to install.
    server.instructions["patch"].erase(0);
    server.offerPatch(2, {{"/b", "newer"}})["patch_name"] = "100";  // Versions are not counted.
    server.offerPatch(0, {})["patch_name"] = "withdrawn";
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "new");
    EXPECT_EQ(asset("b"), "newer");
}

TEST_F(HotUpdateTest, APathNeverLeavesTheFolderOfThePatches) {
    // The name becomes part of a folder's path. Each of these is empty, is absolute, or contains a
    // step that stays in place or leads upwards.
    for (const char* name : {"", ".", "..", "/", "../other", "a/../..", "a/."}) {
        server.clear();
        server.offerPatch(1, {{"/a", "new"}})["patch_name"] = name;
        EXPECT_FALSE(update().success) << name;
    }
    server.clear();
    // One of the two assets and all three removals have impossible paths. They are left out and
    // make the run fail, while "b" is still installed.
    server.offerPatch(1, {{"/../../a", "new"}, {"/b", "new"}}, {"", "/..", "/."});
    EXPECT_FALSE(update().success);
    EXPECT_EQ(asset("a"), "packaged");
    EXPECT_EQ(asset("b"), "new") << "What is sound is in use.";
    EXPECT_EQ(device.read("package/a"), "packaged");
    EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(device.writablePath() + "a"));
}

TEST_F(HotUpdateTest, TwoPlacesMayShareOneDownload) {
    Json& patch = server.offerPatch(1, {{"/x", "shared"}});
    patch["add"].push_back({{"config_path", "/deep/y"}, {"file_assetId", "v1_0"}});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("x"), "shared");
    EXPECT_EQ(asset("deep/y"), "shared");
}

TEST_F(HotUpdateTest, ADownloadMayStayWhereItIsAndBeNeededElsewhere) {
    Json& patch = server.offerPatch(1, {{"/x", "shared"}});
    // The place has the same name as the download itself. If the file were simply moved to "x",
    // nothing would be left for this entry.
    patch["add"].push_back({{"config_path", "/v1_0"}, {"file_assetId", "v1_0"}});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("x"), "shared");
    EXPECT_EQ(asset("v1_0"), "shared");
}

TEST_F(HotUpdateTest, OfSeveralAssetsForOnePlaceTheFirstStays) {
    Json& patch = server.offerPatch(1, {{"/a", "first"}, {"/b", "second"}});
    // Both entries now want "/a". The second is dropped, and its download is deleted because no
    // place needs it.
    patch["add"][1]["config_path"] = "/a";
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "first");
    EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(work("look___1/v1_1"))) << "nobody needs it";
}

TEST_F(HotUpdateTest, AnAssetWithoutAPossiblePlaceIsLeftOut) {
    // "/a" cannot be both a file and the folder of "b", and a name of 300 characters is longer
    // than common file systems allow. The other two assets are installed, and the version counts
    // as installed although the run reports a failure.
    server.offerPatch(1,
                      {{"/a", "new"}, {"/a/b", "new"}, {"/" + std::string(300, 'x'), "new"}, {"/c", "new"}});
    EXPECT_FALSE(update().success);
    EXPECT_EQ(asset("a"), "new");
    EXPECT_EQ(asset("c"), "new");
    EXPECT_EQ(HotUpdateController::getInstance()->getCurrentHotUpdatePatchInfo(), "look:1");
}

TEST_F(HotUpdateTest, WhatWasRemovedMakesRoomOnAFullDisk) {
    device.write("device/tx_hot_update/look___1_delete/a", "one");
    device.write("device/tx_hot_update/look___2/b", "two");
    LocalState state;
    // This state describes an app that ended after version 2 was installed: its files are still in
    // the temporary folder, and the folder of version 1 waits to be deleted.
    LocalPatchInfo* const patch = state.add_patches();
    patch->set_patchname("look");
    patch->set_version(2);
    patch->set_complete(true);
    patch->add_temppaths(work("look___2"));
    patch->add_needdeletetemppaths(work("look___1_delete"));
    ASSERT_TRUE(serializeHotUpdateState(state, work("tx_hot_update_local_state.bin")));
    // From here on nothing can be written, so the start has to get by with deleting and renaming.
    // "look___2" becomes "look", and the old folder is gone.
    const FullDisk disk;
    update();
    EXPECT_THAT(foldersIn(work("")), ElementsAre(work("look")));
    EXPECT_EQ(asset("b"), "two");
}

TEST_F(HotUpdateTest, NoAssetOfAnEarlierAttemptPassesForANewOne) {
    // No state mentions this folder, but version 1 will use the same one. Unless it is emptied
    // first, "a" could pass for the new download and "b" would appear although the patch does not
    // have it.
    for (const char* name : {"a", "b"})
        device.write(std::string("device/tx_hot_update/look___1/") + name, "earlier");
    server.offerPatch(1, {{"/a", "new"}});
    EXPECT_TRUE(update().success);
    EXPECT_EQ(asset("a"), "new");
    EXPECT_EQ(asset("b"), "packaged");
}

TEST_F(HotUpdateTest, AFailureIsReportedAndChangesNothing) {
    device.write("package/sdk_event.json",
                 R"({"activated": {"HotUpdateFail": true}, "base_properties": ["none"]})");
    server.offerPatch(1, {{"/a", "new"}, {"/b", "new"}});
    server.loseFile("v1_1");
    LogCapture log;
    EXPECT_FALSE(update().success);
    const std::string lines = log.take();
    EXPECT_THAT(lines, HasSubstr(server.url() + "/v1_1 cannot be downloaded: HTTP status 404"));
    // The Chinese text says that downloading the resources has failed, and the patch's name
    // follows. The reported event carries the same text.
    EXPECT_THAT(lines, HasSubstr("The hot update from " + server.url() + " has failed: 下载资源失败: look"));
    EXPECT_EQ(asset("a"), "packaged");
    const auto event = java.callsOf("SendGoogleAnalyticsEventLog").back().arguments;
    EXPECT_EQ(std::get<std::string>(event[0]), "HotUpdateFail");
    EXPECT_THAT(std::get<std::string>(event[1]), HasSubstr(R"("orvctm_error_msg":"下载资源失败: look")"));

    // This is valid JSON but no object, so it holds no instructions and the run succeeds. A single
    // brace cannot be parsed at all, and that is a failure.
    server.instructions = "rubbish";
    EXPECT_TRUE(update().success) << "There is nothing to do.";
    server.http().intercept(
        [](const HttpServer::Request&, HttpServer::Answer* answer) { answer->body = "{"; });
    EXPECT_FALSE(update().success);
}

TEST_F(HotUpdateTest, APlainServerIsNeverAsked) {
    device.write("package/app.txt", "version = 3\n[hot_update]\nhost = " + disguised(server.url()) + "\n");
    LogCapture log;
    // Getting the controller would start the run. With this address it must not even create the
    // folder for patches.
    HotUpdateController::getInstance();
    EXPECT_THAT(log.take(), HasSubstr("is not an HTTPS server"));
    EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(work("")));
}

TEST_F(HotUpdateTest, OnlyTheLastOfSeveralFailedVersionsKeepsItsFolder) {
    for (const char* version : {"1", "2", "3"}) {
        server.clear();
        server.offerPatch(std::stoi(version), {{"/a", "new"}, {"/b", "new"}});
        server.loseFile(std::string("v") + version + "_1");
        EXPECT_FALSE(update().success);
        // The list has to match exactly, so the folder of the version that failed before is
        // deleted when the next one is tried.
        EXPECT_THAT(foldersIn(work("")), ElementsAre(work(std::string("look___") + version)));
    }
}

TEST_F(HotUpdateTest, AnErrorIsCutTo500Characters) {
    std::string error, name;
    // Each letter takes two bytes, so this makes 1000 characters. Cutting by bytes would leave
    // fewer than 500 characters and might split one, which the conversion below would notice.
    while (name.size() < 2000)
        name += "é";
    server.offerPatch(1, {})["patch_name"] = name;
    update();
    HotUpdateController::getInstance()->stateChangedObservers.append(
        [&](const DownloadState& state) { error = state.lasterrormsg(); });
    EXPECT_FALSE(update().success);
    std::u32string characters;
    EXPECT_TRUE(engine::utf8ToUtf32(error, &characters));
    EXPECT_THAT(characters, SizeIs(500));
}

TEST_F(HotUpdateTest, SettingsWithLongTextsLeaveRoomForFurtherOnes) {
    Json& changes = server.instructions["key_value"];
    // These are 500,000 characters of text in a hundred changes. The short setting after them
    // still has to be applied.
    for (int i = 0; i < 100; i++)
        changes.push_back(
            {{"id", std::to_string(i)},
             {"key_value", {{{"key", "text"}, {"value", std::string(5000, 'x')}, {"type", "string"}}}}});
    server.offerSetting("speed", 7);
    EXPECT_TRUE(update().success);
    EXPECT_EQ(engine::SettingsStore::getInstance()->getIntegerForKey("speed"), 7);
}

TEST_F(HotUpdateTest, TheServerIsAskedAgainAfter20MinutesAtTheEarliest) {
    update();
    HotUpdateController* const controller = HotUpdateController::getInstance();
    engine.clock().advance(1199s);
    controller->onResume();
    // Waits for the run's lock, so a run that had begun by mistake would have asked the server
    // before the questions are counted.
    controller->getCurrentLocalState();
    EXPECT_THAT(server.questions(), SizeIs(1));
    // 1199 + 1 seconds are the 20 minutes.
    engine.clock().advance(1s);
    controller->onResume();
    EXPECT_TRUE(engine.stepUntil([&] { return ended == 2; }));
    EXPECT_THAT(server.questions(), SizeIs(2));

    // The last question now lies in the future. The server has to be asked at once, not only when
    // the clock has caught up.
    engine.clock().setWallTime(FakeClock::start - 24h);  // The player has set the clock back.
    controller->getCurrentLocalState();
    controller->onResume();
    EXPECT_TRUE(engine.stepUntil([&] { return ended == 3; }));
}

TEST_F(HotUpdateTest, TheServerMayDemandANewVersionOfTheApp) {
    server.instructions["ask_upgrade_config"] = {{"is_force", true}, {"url", "https://store.example"}};
    std::atomic<int> demands = 0;
    // This call starts the run, so the observer is added before update(), which then only waits
    // for that run to end.
    HotUpdateController::getInstance()->askUpgradeObservers.append([&](const AskForUpdateConfig& demand) {
        EXPECT_EQ(demand.isForce, 1);
        EXPECT_EQ(demand.url, "https://store.example");
        demands++;
    });
    update();
    EXPECT_EQ(demands, 1);
}

/// A folder and a server with one file.
class AssetDownloadTest : public testing::Test {
protected:
    AssetDownloadTest() {
        const Json offer = server.offerFile("file", content);
        entry.set_fileid("file");
        entry.set_md5(jsonString(offer, "md5"));
        entry.set_downloadurl(jsonString(offer, "url"));
    }

    bool download() { return downloadFile(&entry, folder.path()); }

    // The different ending reveals a continuation that was attached at a wrong position, which a
    // text of equal letters would hide.
    const std::string content = std::string(100'000, 'x') + "end";
    PatchServer server;
    TemporaryFolder folder;
    AssetDownloadState entry;
};

TEST_F(AssetDownloadTest, ContinuesWhatIsThere) {
    struct Case {
        const char* description;
        std::string left;
        size_t requests;
    };
    // The last number is how often the server is asked. A right beginning needs one request for
    // the rest, and a complete file none, since its checksum fits already. A wrong or too long
    // file costs a second request, which fetches the whole.
    for (const Case& c :
         {Case{"the beginning", content.substr(0, 1000), 1}, Case{"the whole file", content, 0},
          Case{"an empty file", "", 1}, Case{"something else", "rubbish", 2},
          Case{"more than the file", content + "x", 2}}) {
        folder.write("file", c.left);
        // The server counts over all cases, so the earlier requests are subtracted.
        const size_t before = server.downloadsOf("file");
        EXPECT_TRUE(download()) << c.description;
        EXPECT_EQ(folder.read("file"), content) << c.description;
        EXPECT_EQ(server.downloadsOf("file") - before, c.requests) << c.description;
        EXPECT_EQ(entry.stage(), ASSET_DOWNLOADED);
        EXPECT_EQ(entry.downloadedsize(), static_cast<int64_t>(content.size()));
    }
}

TEST_F(AssetDownloadTest, AFileThatTheServerHasCompressedBeginsAnew) {
    size_t cutAfter = std::string::npos;
    server.http().answerBy([&](const HttpServer::Request& request) {
        HttpServer::Answer answer = HttpServer::file(request, gzip(content));
        answer.headers.emplace_back("Content-Encoding: gzip");
        answer.cutAfter = cutAfter;
        return answer;
    });
    // A position in the plain file means nothing in the compressed answer. Of these lengths 50
    // lies within the compressed data and 50,001 far beyond its end, and in both cases the result
    // has to be the plain file without the old beginning.
    for (const size_t left : {size_t{0}, size_t{50}, content.size() / 2}) {
        folder.write("file", content.substr(0, left));
        EXPECT_TRUE(download()) << left;
        EXPECT_EQ(folder.read("file"), content) << left;
    }
    folder.write("file", "");
    // A compressed answer that breaks off cannot be continued later, so the part that arrived is
    // deleted.
    cutAfter = 180;
    EXPECT_FALSE(download());
    EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(folder.path("file")));
}

TEST_F(AssetDownloadTest, AFileHasALargestSize) {
    // The answer announces 100 GB but sends a few bytes. The download has to fail, and nothing of
    // it may stay.
    server.http().answer({.raw = "HTTP/1.1 200 OK\r\nContent-Length: 100000000000\r\n\r\nendless"});
    EXPECT_FALSE(download());
    EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(folder.path("file")));
}

TEST_F(AssetDownloadTest, AFileWithAChecksumMayComeFromAPlainServer) {
    // The other form of the address keeps the server from being recognized as local, so the
    // download is accepted although it is neither local nor HTTPS.
    entry.set_downloadurl(disguised(entry.downloadurl()));
    EXPECT_TRUE(download());
    EXPECT_EQ(folder.read("file"), content);
}

TEST_F(AssetDownloadTest, TheDiskKeepsRoomForThePlayersProgress) {
    const std::string path = folder.write("file", content.substr(0, 1000));
    {
        // Beyond the 50 MB that stay free there is room for 50,001 bytes, but 99,003 are missing.
        // The beginning is deleted as well, to give its room back.
        const NearlyFullDisk disk((50 << 20) + content.size() / 2);
        EXPECT_FALSE(download());
        EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(path));
    }
    {
        // Here the writing itself fails, after 2000 bytes. The part that was written has to go
        // too.
        const FullDisk disk(2000);
        EXPECT_FALSE(download());
        EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(path));
    }
    {
        const NearlyFullDisk disk(50 << 20);
        const size_t requests = server.http().requests().size();
        EXPECT_FALSE(download());
        EXPECT_EQ(server.http().requests().size(), requests) << "it would be thrown away";
    }
    EXPECT_FALSE(isRefused(entry)) << "there may be room soon";
    EXPECT_TRUE(download());
}

TEST_F(AssetDownloadTest, AnErrorPageIsNoPartOfTheFile) {
    folder.write("file", content.substr(0, 1000));
    server.loseFile("file");
    EXPECT_FALSE(download());
    EXPECT_EQ(entry.stage(), ASSET_DOWNLOAD_ERROR);
    // The text of the 404 answer was not attached, so the next download can continue after the
    // first 1000 bytes.
    EXPECT_EQ(folder.read("file"), content.substr(0, 1000));
    server.offerFile("file", content);
    EXPECT_TRUE(download());
}

TEST_F(AssetDownloadTest, RefusesWhatIsWrong) {
    const std::string sum = entry.md5();
    for (const std::string& wrong : {std::string(), std::string(32, '0')}) {
        entry.set_md5(wrong);
        LogCapture log;
        EXPECT_FALSE(download()) << wrong;
        EXPECT_THAT(log.take(), HasSubstr("/file is wrong"));
        EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(folder.path("file")));
    }
    // The right checksum is back, so the failures that follow can only come from the file's id,
    // which serves as its name in the folder.
    entry.set_md5(sum);
    for (const char* name : {"", ".", "..", "../file", "a/b", "a\\b"}) {
        entry.set_fileid(name);
        EXPECT_FALSE(download()) << name;
    }
}

TEST(RequestWithRetryTest, TriesThreeTimesWithGrowingPauses) {
    HttpServer server;
    TXUtils::HttpRequestConfig request(server.url("/path"));
    EXPECT_EQ(request.retryDelay, 2s);
    request.retryDelay = 10ms;
    server.answer({.status = 503, .body = "busy"});
    const auto start = std::chrono::steady_clock::now();
    const TXUtils::HttpReply reply = requestWithRetry(request);
    // Three equal pauses of 10 ms would take 30 ms, so 70 ms are only reached if the pauses grow.
    EXPECT_GE(std::chrono::steady_clock::now() - start, 70ms);
    EXPECT_EQ(reply.status, 503);
    EXPECT_EQ(reply.body, "busy");
    EXPECT_THAT(server.requests(), SizeIs(3));

    // The redirection is returned as the reply and not followed.
    server.answer({.status = 307, .headers = {"Location: /other"}});
    EXPECT_EQ(requestWithRetry(request).status, 307) << "nobody is asked but the server itself";
}

TEST(RequestWithRetryTest, AnAnswerMayListThousandsOfFiles) {
    HttpServer server;
    server.answer({.body = std::string(10 << 20, ' ')});
    TXUtils::HttpRequestConfig request(server.url("/path"));
    request.retryDelay = 10ms;
    EXPECT_EQ(requestWithRetry(request).body.size(), 10 << 20);
}

TEST(SettingChangesTest, AValueMustFitItsType) {
    struct Case {
        const char *type, *value;
        std::optional<MemorySettings::Value> stored;
    };
    // An int is read up to the first character that does not fit, so "12abc" gives 12 and "4.9"
    // gives 4. Without a leading number, or beyond 2147483647, nothing is stored. A bool has to be
    // exactly "true" here, an empty string is a valid string, and "double" is no known type.
    const std::vector<Case> cases = {
        {"int", "42", 42}, {"int", "4.9", 4},         {"int", "12abc", 12},          {"int", "x1", {}},
        {"int", "", {}},   {"int", "3000000000", {}}, {"bool", "true", true},        {"bool", "True", {}},
        {"bool", "1", {}}, {"float", "1e3", 1e3F},    {"string", "", std::string()}, {"double", "1", {}},
    };
    for (const Case& c : cases) {
        // New settings for each case, so that a value of the case before cannot be counted.
        MemorySettings settings;
        LocalState state;
        LocalKeyValuePairs* const pair = state.add_kvinfos()->add_kvpairs();
        pair->set_key("key");
        pair->set_type(c.type);
        pair->set_value(c.value);
        applyKVInfos(state);
        EXPECT_EQ(settings.values.count("key"), c.stored.has_value()) << c.type << " " << c.value;
        if (c.stored) {
            EXPECT_EQ(settings.values["key"], *c.stored) << c.type << " " << c.value;
        }
    }
}

TEST(LocalPatchesTest, AnEntryWithNothingToDoStaysWaiting) {
    const TemporaryFolder folder;
    folder.write("next/a", "there already");
    PatchUpdateInfo patch;
    patch.set_patchname("look");
    patch.set_patchfoldername(folder.path("next"));
    // There is no file "download" to add, and no installed version from which "a" could be
    // removed. Both entries are passed over without an error, and the file that is already in
    // place stays.
    for (const AssetOperations operation : {Add, Remove}) {
        AssetCommitState* const entry = patch.add_assetcommitstates();
        entry->set_operation(operation);
        entry->set_assetid("download");
        entry->set_assetrelativepath("/a");
    }
    LocalState state;
    EXPECT_EQ(commitPatch(folder.path(), &patch, &state, [] { return true; }), "");
    EXPECT_EQ(folder.read("next/a"), "there already");
    for (const AssetCommitState& entry : patch.assetcommitstates())
        EXPECT_EQ(entry.stage(), ASSET_WAIT_COMMIT) << entry.operation();
}

TEST(LocalPatchesTest, AVersionThatTheDiskHasNoRoomForIsNotInstalled) {
    for (const bool isFull : {true, false}) {
        const TemporaryFolder folder;
        folder.write("next/small", "");
        folder.write("next/large", "for two places");
        PatchUpdateInfo patch;
        patch.set_patchname("look");
        patch.set_toversion(1);
        patch.set_patchfoldername(folder.path("next"));
        // The empty file can be copied on any of these disks. "large" has 14 bytes and needs a
        // second copy, which does not fit into the 5 bytes that are left.
        for (const char* name : {"small", "small", "large", "large"}) {
            AssetCommitState* const entry = patch.add_assetcommitstates();
            entry->set_operation(Add);
            entry->set_assetid(name);
            // The size already includes the new entry, so the places are "/1" to "/4".
            entry->set_assetrelativepath("/" + std::to_string(patch.assetcommitstates_size()));
        }
        LocalState state;
        // In the first round the check of free space passes and the writing fails. In the second
        // the writing would succeed, but the check finds only 5 bytes beyond the reserve.
        const FullDisk disk(isFull ? 5 : 1000);
        const NearlyFullDisk reserve(isFull ? UINT64_MAX : (50 << 20) + 5);
        EXPECT_NE(commitPatch(folder.path(), &patch, &state, [] { return true; }), "");
        EXPECT_EQ(patch.commitstage(), PATCH_COMMIT_ERROR);
        // The patch is in the state, but with version 0, so it does not count as installed. The
        // first copy had already been made and is deleted again.
        EXPECT_EQ(state.patches(0).version(), 0);
        EXPECT_FALSE(engine::FileUtils::getInstance()->isFileExist(folder.path("next/1"))) << "it takes room";
    }
}

/// Version 2 of a patch is installed, and has the asset "a".
class RemovedAssetTest : public testing::Test {
protected:
    RemovedAssetTest() {
        folder.write("look/a", "older");
        // The temporary folder holds the files of the installed version. The main folder still has
        // older ones until the next start puts them together.
        folder.write("look___2/a", "newer");
        LocalPatchInfo* const installed = state.add_patches();
        installed->set_patchname("look");
        installed->set_version(2);
        installed->set_mainpath(folder.path("look"));
        installed->add_temppaths(folder.path("look___2"));
    }

    /// Installs the same version once more, without the asset. Returns whether that has succeeded.
    bool removeAsset(const std::function<bool()>& store) {
        PatchUpdateInfo next;
        next.set_patchname("look");
        next.set_toversion(2);
        // The folder is never created, because a removal brings no files.
        next.set_patchfoldername(folder.path("next"));
        AssetCommitState* const removal = next.add_assetcommitstates();
        removal->set_operation(Remove);
        removal->set_assetrelativepath("/a");
        return commitPatch(folder.path(), &next, &state, store).empty();
    }

    // Looks in the main folder only, which is where the next start brings the assets together.
    bool hasAsset() const { return engine::FileUtils::getInstance()->isFileExist(folder.path("look/a")); }

    const TemporaryFolder folder;
    LocalState state;
};

TEST_F(RemovedAssetTest, ReturnsIfTheInstallationWasCutShort) {
    LocalState stored;
    EXPECT_TRUE(removeAsset([&] {
        // Keeps the state as it was handed over for storing, before the installation went on.
        // Using it afterwards is like a process that was killed right after that moment.
        stored = state;
        return true;
    }));
    EXPECT_FALSE(hasAsset());
    organizeLocalPatches(&stored);
    // The files that were set aside are taken back, and the newer one wins over that of the main
    // folder. The installed version is whole again, so nothing is left to delete.
    EXPECT_EQ(folder.read("look/a"), "newer");
    EXPECT_THAT(stored.patches(0).needdeletetemppaths(), IsEmpty());
}

TEST_F(RemovedAssetTest, StaysAwayIfTheInstallationWasComplete) {
    EXPECT_TRUE(removeAsset([] { return true; }));
    // This is the final state, not the one from the middle, so the asset must not be brought back.
    organizeLocalPatches(&state);
    EXPECT_FALSE(hasAsset());
}

TEST_F(RemovedAssetTest, IsNotRemovedIfTheNextStartCouldNotKnow) {
    // A state that cannot be stored ends the installation before any file is moved. Otherwise the
    // next start would read the old state and not find the files where it says.
    EXPECT_FALSE(removeAsset([] { return false; }));
    EXPECT_EQ(folder.read("look___2/a"), "newer");
    EXPECT_THAT(state.patches(0).temppaths(), ElementsAre(folder.path("look___2")));
}

TEST(HotUpdateStateFileTest, ADamagedFileIsToldAndAnOldOneOutlivesAFullDisk) {
    const TemporaryFolder folder;
    LocalState state;
    state.set_lastlocalrequesttime(5);
    state.add_patches()->set_patchname("look");
    serializeHotUpdateState(state, folder.path("state"));
    LocalState read;
    EXPECT_TRUE(deserializeHotUpdateState(&read, folder.path("state")));
    EXPECT_EQ(read.SerializeAsString(), state.SerializeAsString());

    {
        const FullDisk disk;
        serializeHotUpdateState(state, folder.path("state"));
    }
    // The failed write must not have touched the old file, so the app still knows what it has
    // installed.
    EXPECT_EQ(folder.read("state"), state.SerializeAsString());

    // Four bytes end in the middle of the message, so parsing fails and the caller is told,
    // instead of going on with half a state.
    folder.write("state", state.SerializeAsString().substr(0, 4));
    EXPECT_FALSE(deserializeHotUpdateState(&read, folder.path("state")));
}

}  // namespace
}  // namespace TXHotUpdate
