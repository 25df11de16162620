/*
 * Checks settings that are kept in a synchronised space and take over older values from the Java
 * side when they are first read. A recording bridge plays the Java side: its getters and its
 * delete call work on the map `old`, so a test sees there whether a value has moved. Other tests
 * close the space or fill the disk, and check that changes still count and that old values are
 * given up only once the new place holds them.
 */
#include "engine_ext/storage/SpaceSettings.h"

#include <cmath>

#include "engine_ext/storage/DataSave.h"
#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/FullDisk.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/RecordingBridge.h"

namespace {

/// The settings of an earlier version, kept on the Java side.
class SpaceSettingsTest : public DeviceFolderTest {
protected:
    void SetUp() override {
        for (const char* getter :
             {"getBoolForKey", "getIntegerForKey", "getFloatForKey", "getDoubleForKey", "getStringForKey"}) {
            // Like the real getters, these return the second argument, the fallback, for an absent
            // key. The settings cannot tell from one answer whether a value exists.
            java.answerBy(getter, [this](const RecordingBridge::Arguments& arguments) {
                const auto found = old.find(std::get<std::string>(arguments.at(0)));
                return found == old.end() ? arguments.at(1) : found->second;
            });
        }
        java.answerBy("deleteValueForKey", [this](const RecordingBridge::Arguments& arguments) {
            old.erase(std::get<std::string>(arguments.at(0)));
            return RecordingBridge::Value();
        });
        // The settings get a plain pointer to `data`, which is therefore created first and, being
        // declared first, destroyed last.
        data = std::make_unique<DataSave>();
        settings = std::make_unique<SpaceSettings>(data.get());
    }

    RecordingBridge java;
    std::map<std::string, RecordingBridge::Value> old;
    std::unique_ptr<DataSave> data;
    std::unique_ptr<SpaceSettings> settings;
};

TEST_F(SpaceSettingsTest, OldValuesMoveOverWhateverTheFallbackIs) {
    // Some values are easily mistaken for absent ones: false, 0, an empty string, and "same",
    // which equals the fallback it is read with. Each must still move, which the empty map proves
    // afterwards. Binary data is kept as text on the old side.
    old = {{"music", false},  {"level", 0},   {"flag", -999999},       {"same", 7},
           {"volume", 0.25f}, {"time", 1e10}, {"name", std::string()}, {"data", std::string("AP8=")}};
    EXPECT_FALSE(settings->getBool("music", true));
    EXPECT_EQ(settings->getInteger("level", 3), 0);
    EXPECT_EQ(settings->getInteger("flag", 0), -999999);
    EXPECT_EQ(settings->getInteger("same", 7), 7);
    EXPECT_EQ(settings->getFloat("volume", 0), 0.25f);
    EXPECT_EQ(settings->getDouble("time", 0), 1e10);
    EXPECT_EQ(settings->getString("name", "player"), "");
    EXPECT_EQ(settings->getData("data", {1}), (std::vector<uint8_t>{0, 255}));
    EXPECT_TRUE(old.empty());

    java.forgetCalls();
    EXPECT_FALSE(settings->getBool("music", true));
    // Another fallback than before shows that the 7 was really stored.
    EXPECT_EQ(settings->getInteger("same", 0), 7);
    EXPECT_TRUE(java.calls().empty()) << "served by the space";
}

TEST_F(SpaceSettingsTest, AbsentKeysAnswerTheFallbackAndStayAbsent) {
    EXPECT_TRUE(settings->getBool("music", true));
    EXPECT_EQ(settings->getInteger("level", 3), 3);
    EXPECT_EQ(settings->getString("name", "player"), "player");
    EXPECT_EQ(settings->getData("data", {1, 2}), (std::vector<uint8_t>{1, 2}));
    EXPECT_FALSE(settings->getBool("music", false));

    // NaN is not equal to itself, so comparing an answer with the fallback would take it for a
    // value found. The later reads with 1 and 2 show that no NaN was stored.
    EXPECT_TRUE(std::isnan(settings->getFloat("volume", NAN)));
    EXPECT_TRUE(std::isnan(settings->getDouble("time", NAN)));
    EXPECT_EQ(settings->getFloat("volume", 1), 1);
    EXPECT_EQ(settings->getDouble("time", 2), 2);
}

TEST_F(SpaceSettingsTest, NewAndDeletedValuesHideOldOnes) {
    old = {{"level", 3}, {"music", true}};
    settings->setInteger("level", 4);
    // If the old entry survived, the next read would bring the deleted value back.
    settings->deleteValue("music");
    EXPECT_TRUE(old.empty());
    EXPECT_EQ(settings->getInteger("level", 0), 4);
    EXPECT_FALSE(settings->getBool("music", false));
}

TEST_F(SpaceSettingsTest, AnOldValueThatCannotBeStoredStaysWhereItIs) {
    old = {{"level", 3}};
    // A closed space takes no values. The old entry is then the only lasting copy, so neither
    // reading nor setting may delete it.
    data->SyncSpace()->close();
    EXPECT_EQ(settings->getInteger("level", 0), 3);
    settings->setInteger("level", 4);
    EXPECT_EQ(old.size(), 1u);
}

TEST_F(SpaceSettingsTest, ChangesCountOnAFullDiskAndAreStoredOnceItHasRoom) {
    const std::string before(40'000, 'b'), after(50'000, 'a');
    old = {{"moved", 1}};
    settings->setString("record", before);
    settings->setString("deleted", before);
    {
        const FullDisk disk;
        const LogCapture log;
        // Fills the room that the store has reserved.
        for (int i = 0; log.lines().empty(); i++)
            settings->setInteger("count", i);
        // From here nothing reaches the disk. The getters must answer from what is waiting in
        // memory, a waiting deletion included, while the space itself still holds the earlier
        // record.
        settings->setString("record", after);
        settings->setInteger("moved", 2);
        settings->deleteValue("deleted");
        EXPECT_EQ(settings->getString("record", ""), after);
        EXPECT_EQ(settings->getInteger("moved", 0), 2);
        EXPECT_EQ(settings->getInteger("record", 7), 7) << "a value of another type counts as absent";
        EXPECT_EQ(settings->getString("deleted", "none"), "none");
        EXPECT_EQ(data->SyncSpace()->getStringForKey("record"), before);
        EXPECT_EQ(old.size(), 1u);
    }
    // One successful write of an unrelated key is enough to store all that was waiting, and only
    // then does the old "moved" go.
    settings->setBool("music", false);
    EXPECT_TRUE(old.empty());
    const std::shared_ptr<DataSaveSpace> space = data->SyncSpace();
    EXPECT_EQ(space->getStringForKey("record"), after);
    EXPECT_EQ(space->getIntegerForKey("moved"), 2);
    EXPECT_EQ(space->getStringForKey("deleted", "none"), "none");
}

TEST_F(SpaceSettingsTest, AnImportReplacesWhatCouldNotBeStored) {
    data->tryConvertOldData({}, true);
    settings->setInteger("level", 3);
    const auto [isPacked, archive] = data->getSyncData();
    ASSERT_TRUE(isPacked);
    data->SyncSpace()->close();
    // This 4 waits in memory only, and the archive holds 3. If it outlived the import, it would
    // hide the imported value.
    settings->setInteger("level", 4);
    EXPECT_EQ(settings->getInteger("level", 0), 4);
    ASSERT_TRUE(data->loadSyncData(archive) && data->commitSyncData());
    EXPECT_EQ(settings->getInteger("level", 0), 3);
}

}  // namespace
