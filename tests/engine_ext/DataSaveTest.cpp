/*
 * Runs DataSave in the folders of a fake device: opening key-value spaces, moving files of the old
 * layout into the sync and local folders, and carrying the sync data to another device as one
 * archive. Building a DataSave stands for a start of the program, so tests make temporaries to see
 * what a later start finds on the disk. The tests share the process-wide FileUtils, whose writable
 * path decides where a new DataSave works. An exchange goes in the order getSyncData,
 * loadSyncData, commitSyncData.
 */
#include "engine_ext/storage/DataSave.h"

#include <atomic>
#include <future>
#include <thread>

#include "engine_ext/storage/Utils.h"
#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/LogCapture.h"

namespace {

namespace fs = std::filesystem;

class DataSaveTest : public DeviceFolderTest {
protected:
    /// Writes the package's configuration for converting old data.
    void configure(std::string_view json) { write(package + "data_sync_config.json", json); }

    /// Switches to a new, empty device.
    void changeDevice() {
        // The counter grows before it is used, so the first call gives "device1/" and the next
        // "device2/", and no folder serves twice within a test.
        device = root + "device" + std::to_string(++changes) + "/";
        fs::create_directories(device);
        files.setOriginWritablePath(device);
        // DataSave puts its sync and local folders into the search paths. Without this reset,
        // files of the former device would still be found on the new one.
        files.setSearchPaths({"assets/"});
    }

    std::string syncFolder() const { return device + "_game_data/sync/document/rodad_data_default/"; }
    std::string localFolder() const { return device + "_game_data/local/document/rodad_data_default/"; }

    int changes = 0;
};

TEST_F(DataSaveTest, SpacesOpenOnceAndTheirNamesAreRemembered) {
    DataSave data;
    EXPECT_EQ(data.SyncSpace(), data.SyncSpace("rodad_data_default"));
    // The name alone picks the space; a second argument does not open another one.
    EXPECT_EQ(data.SyncSpace("log"), data.SyncSpace("log", "key"));
    EXPECT_NE(data.SyncSpace("log"), data.InsyncSpace("log"));
    data.SyncSpace("ads");
    // The names are stored in the default sync space, in the order of opening. "log" appears once
    // although it was asked for several times and also opened as an insync space.
    EXPECT_EQ(DataSave().SyncSpace()->getVectorForKey("__kivradata__all_space__"),
              (std::vector<std::string>{"rodad_data_default", "log", "ads"}));
    EXPECT_EQ(files.getSearchPaths(), (std::vector<std::string>{"assets/", syncFolder(), localFolder()}));
}

TEST_F(DataSaveTest, ARestoredFileTakesThePlaceOfNoPackagedOne) {
    write(package + "app.txt", "packaged");
    write(syncFolder() + "app.txt", "restored");
    write(localFolder() + "app.txt", "restored");
    const DataSave data;
    // "assets/" stands before both data folders in the search paths, so the packaged text is found
    // first.
    EXPECT_EQ(files.getStringFromFile("app.txt"), "packaged");
}

TEST_F(DataSaveTest, OldFilesMoveOnceAndAsConfigured) {
    write(device + "save.dat", "old");
    write(device + "cfg/local.ini", "");
    write(device + "cfg/cache-1", "");
    write(device + "ttopenadsdk/x.bin", "");
    write(device + "platform.properties", "");
    EXPECT_EQ(DataSave().getWritablePath(), device) << "not asked for";

    // "cfg/local.ini" must equal the whole relative path, while "/cache-" need only occur in it,
    // as in "cfg/cache-1". The 5 is no string, yet the entries beside it still count.
    configure(R"({"enableOldDataConvert": true, "insyncExactFiles": ["cfg/local.ini", 5],
                  "insyncContainsFiles": ["/cache-"]})");
    DataSave data;
    EXPECT_EQ(data.getWritablePath(), syncFolder());
    EXPECT_EQ(data.getInsyncPath(), localFolder());
    EXPECT_EQ(read(syncFolder() + "save.dat"), "old");
    // An empty file reads as "" and a missing one as "-", so this does prove that the file
    // arrived.
    EXPECT_EQ(read(localFolder() + "cfg/local.ini"), "");
    EXPECT_EQ(read(localFolder() + "cfg/cache-1"), "");
    EXPECT_EQ(read(device + "ttopenadsdk/x.bin"), "");
    EXPECT_EQ(read(device + "platform.properties"), "") << "The Java side reads it before the game starts.";
    EXPECT_EQ(read(device + "save.dat"), "-");

    // A file that turns up in the old place after the conversion stays there. Moving it at the
    // next start would overwrite the progress in the sync folder.
    write(device + "save.dat", "of an outside library");
    EXPECT_EQ(DataSave().getWritablePath(), syncFolder());
    EXPECT_EQ(read(syncFolder() + "save.dat"), "old");
}

TEST_F(DataSaveTest, AFailedConversionPutsEveryFileBack) {
    const std::vector<std::string> names = {"a", "b", "c/d", "e"};
    for (const std::string& name : names)
        write(device + name, name);
    write(syncFolder() + "a", "newer");
    // A folder that is not empty takes the name of the file "b", so that file cannot move and the
    // conversion fails.
    write(syncFolder() + "b/in the way", "");
    configure(R"({"enableOldDataConvert": true})");
    // The second start shows that the first failure left everything as it was, including the
    // "newer" file that the old "a" would have replaced.
    for (int start = 0; start < 2; start++) {
        EXPECT_EQ(DataSave().getWritablePath(), device);
        for (const std::string& name : names)
            EXPECT_EQ(read(device + name), name);
        EXPECT_EQ(read(syncFolder() + "a"), "newer");
    }
    configure(R"({"enableOldDataConvert": true, "insyncExactFiles": "a"})");  // not a list
    DataSave data;
    // With the obstacle gone, the explicit call below succeeds. Now the old "a" wins over "newer",
    // and no "a.replaced" is left behind.
    fs::remove_all(syncFolder() + "b");
    data.tryConvertOldData({}, true);
    EXPECT_EQ(data.getWritablePath(), syncFolder());
    EXPECT_EQ(read(syncFolder() + "a"), "a");
    EXPECT_EQ(read(syncFolder() + "a.replaced"), "-");
    EXPECT_EQ(read(syncFolder() + "c/d"), "c/d");
}

TEST_F(DataSaveTest, NoFileMovesWithoutTheLocalSpace) {
    write(device + "cfg/save.dat", "old");
    configure(R"({"enableOldDataConvert": true})");
    // A folder at the path of the local space's file keeps that space from opening.
    fs::create_directories(device + "_game_data/local/mmkv/rodad_data_default/_local_rodad_data_default.kv");
    EXPECT_EQ(DataSave().getWritablePath(), device);
    EXPECT_EQ(read(device + "cfg/save.dat"), "old");
    // Moving the file and putting it back would leave an empty "cfg" folder here, so its absence
    // shows that no move was begun.
    EXPECT_FALSE(fs::exists(syncFolder() + "cfg")) << "not even for a moment";
}

TEST_F(DataSaveTest, DamagedConfigurationsConvertNothing) {
    write(device + "save.dat", "old");
    // The cases are empty text, an unfinished object, two values that are not objects, a string
    // where a boolean belongs, and bytes that are not valid UTF-8.
    for (const char* json : {"", "{", "[]", "5", R"({"enableOldDataConvert": "true"})", "\xff\xfe"}) {
        configure(json);
        EXPECT_EQ(DataSave().getWritablePath(), device) << json;
    }
    LogCapture log;
    configure("{\"enableOldDataConvert\": true,}");
    DataSave();
    EXPECT_TRUE(log.text().find("data_sync_config.json\" is not used: ") != std::string::npos);
}

TEST_F(DataSaveTest, ConvertedValuesGoWhereTheirKeysBelong) {
    struct Game : DataSave {
        Game() {
            noSyncKeys_ = {"device"};
            noSyncKeyPatterns_ = {"^ad_[0-9]"};
        }
    };
    Game data;
    data.convertKVString("device", "phone");
    data.convertKVInt("ad_1", 5);
    // The pattern is anchored at the start: "ad_1" matches it, but "bad_1" merely contains the
    // same text and so goes to the sync space.
    data.convertKVInt("bad_1", 6);
    EXPECT_EQ(data.InsyncSpace()->getStringForKey("device"), "phone");
    EXPECT_EQ(data.InsyncSpace()->getIntegerForKey("ad_1"), 5);
    EXPECT_EQ(data.SyncSpace()->getIntegerForKey("bad_1"), 6);
}

// Prepares an archive from one device and a DataSave on a second one with different values: level
// 12 in the archive, level 2 on the device.
class SyncExchangeTest : public DataSaveTest {
protected:
    void SetUp() override {
        configure(R"({"enableOldDataConvert": true})");
        DataSave sender;
        sender.SyncSpace()->setIntegerForKey("level", 12);
        sender.SyncSpace("items")->setIntegerForKey("bombs", 3);
        sender.InsyncSpace()->setIntegerForKey("device", 1);
        sender.SyncSpace()->persistFile("save.dat", "level 12");
        archive = sender.getSyncData().second;

        changeDevice();
        // This must follow changeDevice(), because a DataSave settles in the writable path it
        // finds. The configuration lies in the package and holds for both devices.
        data = std::make_unique<DataSave>();
        data->SyncSpace()->setIntegerForKey("level", 2);
        data->InsyncSpace()->setIntegerForKey("device", 2);
        data->SyncSpace()->persistFile("save.dat", "level 2");
    }

    void expectOldData() {
        EXPECT_EQ(data->SyncSpace()->getIntegerForKey("level"), 2);
        EXPECT_EQ(files.getStringFromFile("save.dat"), "level 2");
        // Writing the value that is already there shows that the space still accepts changes,
        // without disturbing later checks.
        EXPECT_TRUE(data->SyncSpace()->setIntegerForKey("level", 2));
    }

    std::string archive;
    std::unique_ptr<DataSave> data;
};

TEST_F(SyncExchangeTest, CommittedDataReplacesTheSyncSpaces) {
    const std::shared_ptr<DataSaveSpace> before = data->SyncSpace();
    data->SyncSpace("items")->setIntegerForKey("bombs", 1);
    ASSERT_TRUE(data->loadSyncData(archive));
    // Loading only sets the archive aside; what the game reads stays the same until the commit.
    expectOldData();
    ASSERT_TRUE(data->commitSyncData());
    EXPECT_EQ(data->SyncSpace()->getIntegerForKey("level"), 12);
    EXPECT_EQ(data->SyncSpace("items")->getIntegerForKey("bombs"), 3);
    EXPECT_EQ(data->InsyncSpace()->getIntegerForKey("device"), 2);
    EXPECT_EQ(files.getStringFromFile("save.dat"), "level 12");
    // A commit replaces the space objects, and the old ones refuse writes. Callers must therefore
    // ask for the space again after each commit.
    EXPECT_FALSE(before->setIntegerForKey("level", 1)) << "held from before";
    EXPECT_EQ(files.getSearchPaths().size(), 3u);

    EXPECT_FALSE(data->commitSyncData()) << "nothing more to commit";
    EXPECT_EQ(data->SyncSpace()->getIntegerForKey("level"), 12);
}

TEST_F(SyncExchangeTest, WhatWaitsToBeWrittenIsExportedAndNeverOverwritesAnImport) {
    const std::shared_ptr<DataSaveSpace> space = data->SyncSpace();
    std::promise<void> freed;
    std::promise<void> done;
    // The callback blocks until "freed" is set, which keeps the writes requested after it waiting.
    space->readFile("", [&](const std::string&) { freed.get_future().wait(); });
    space->persistFile("save.dat", "level 3", nullptr);
    // The export contains "level 3" although that write is still waiting.
    const std::string newer = data->getSyncData().second;
    space->persistFile("save.dat", "level 4", [&](bool) { done.set_value(); });

    ASSERT_TRUE(data->loadSyncData(newer) && data->commitSyncData());
    // Only now may the waiting writes of the replaced space run. "level 4" still gets its callback
    // but must not reach the imported file.
    freed.set_value();
    done.get_future().wait();
    EXPECT_EQ(files.getStringFromFile("save.dat"), "level 3");
}

TEST_F(SyncExchangeTest, ArchivesThatAreNotSoundLeaveNothing) {
    std::string damaged = archive;
    damaged[damaged.size() / 2] ^= 0x55;
    write(root + "blocked/document", "a file where a folder belongs");
    // The key-value file is a folder here, so the archive unpacks but its space cannot be opened.
    write(root + "unreadable/mmkv/rodad_data_default/_sync_rodad_data_default.kv/x", "");
    for (const std::string& bad : {std::string(), std::string("PK"), archive.substr(0, archive.size() / 2),
                                   damaged, Utils::compress_folder_to_string(root + "blocked"),
                                   Utils::compress_folder_to_string(root + "unreadable")}) {
        // A good archive is loaded first, so the failed load must also discard that one, or the
        // commit below would succeed.
        ASSERT_TRUE(data->loadSyncData(archive));
        EXPECT_FALSE(data->loadSyncData(bad));
        EXPECT_FALSE(data->commitSyncData());
        expectOldData();
    }
}

TEST_F(SyncExchangeTest, OtherThreadsGoOnDuringACommit) {
    std::atomic<bool> done = false;
    std::thread other([&] {
        while (!done) {
            const std::shared_ptr<DataSaveSpace> space = data->SyncSpace();
            // The result is ignored because a commit may come between fetching the space and
            // writing, and then the write is refused.
            space->setIntegerForKey("ticks", space->getIntegerForKey("ticks") + 1);
            data->SyncSpace("items")->getIntegerForKey("bombs");
            data->getInsyncPath();
        }
    });
    for (int i = 0; i < 5; i++) {
        EXPECT_TRUE(data->loadSyncData(archive));
        EXPECT_TRUE(data->commitSyncData());
    }
    done = true;
    other.join();
    EXPECT_EQ(data->SyncSpace()->getIntegerForKey("level"), 12);
}

TEST_F(SyncExchangeTest, AFailedCommitLeavesUsableSpaces) {
    ASSERT_TRUE(data->loadSyncData(archive));
    fs::remove_all(Utils::getSyncDir());
    EXPECT_FALSE(data->commitSyncData()) << "nothing to replace";
    EXPECT_TRUE(data->SyncSpace()->setIntegerForKey("level", 3));
    EXPECT_EQ(data->SyncSpace()->getIntegerForKey("level"), 3);
}

TEST_F(SyncExchangeTest, ACommitKilledHalfWayIsUndoneByTheNextStart) {
    ASSERT_TRUE(data->loadSyncData(archive));
    // The copy is made after loading and before committing, so it holds the old data and the
    // archive set aside.
    const std::string killed = Utils::getRootDir();
    changeDevice();
    fs::copy(killed, Utils::getRootDir(), fs::copy_options::recursive);
    // This is the state in the middle of a commit: the old sync folder has been moved away and the
    // new one is not in place yet.
    fs::rename(Utils::getSyncDir(), Utils::getDropedDir());
    // The former object is destroyed only after the new one has been built.
    data = std::make_unique<DataSave>();
    expectOldData();
}

TEST_F(SyncExchangeTest, NothingIsExportedBeforeTheConversion) {
    changeDevice();
    files.removeFile(package + "data_sync_config.json");
    const LogCapture log;
    EXPECT_FALSE(DataSave().getSyncData().first);
    EXPECT_NE(log.text().find("enableOldDataConvert"), std::string::npos);
}

}  // namespace
