#include "engine_ext/storage/SpaceSettings.h"

#include <signal.h>

#include "engine_ext/Hooks.h"
#include "engine_ext/storage/DataSave.h"
#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/RecordingBridge.h"

namespace {

/// The settings of an earlier version, kept on the Java side.
class SpaceSettingsTest : public DeviceFolderTest {
protected:
    void SetUp() override {
        for (const char* getter :
             {"getBoolForKey", "getIntegerForKey", "getFloatForKey", "getDoubleForKey", "getStringForKey"}) {
            java.answerBy(getter, [this](const RecordingBridge::Arguments& arguments) {
                const auto found = old.find(std::get<std::string>(arguments.at(0)));
                return found == old.end() ? arguments.at(1) : found->second;
            });
        }
        java.answerBy("deleteValueForKey", [this](const RecordingBridge::Arguments& arguments) {
            old.erase(std::get<std::string>(arguments.at(0)));
            return RecordingBridge::Value();
        });
        data = std::make_unique<DataSave>();
        settings = std::make_unique<SpaceSettings>(data.get());
    }

    RecordingBridge java;
    std::map<std::string, RecordingBridge::Value> old;
    std::unique_ptr<DataSave> data;
    std::unique_ptr<SpaceSettings> settings;
};

TEST_F(SpaceSettingsTest, OldValuesMoveOverWhateverTheFallbackIs) {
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
    EXPECT_EQ(settings->getInteger("same", 0), 7);
    EXPECT_TRUE(java.calls().empty()) << "served by the space";
}

TEST_F(SpaceSettingsTest, AbsentKeysAnswerTheFallbackAndStayAbsent) {
    EXPECT_TRUE(settings->getBool("music", true));
    EXPECT_EQ(settings->getInteger("level", 3), 3);
    EXPECT_EQ(settings->getString("name", "player"), "player");
    EXPECT_EQ(settings->getData("data", {1, 2}), (std::vector<uint8_t>{1, 2}));
    EXPECT_FALSE(settings->getBool("music", false));
}

TEST_F(SpaceSettingsTest, NewAndDeletedValuesHideOldOnes) {
    old = {{"level", 3}, {"music", true}};
    settings->setInteger("level", 4);
    settings->deleteValue("music");
    EXPECT_TRUE(old.empty());
    EXPECT_EQ(settings->getInteger("level", 0), 4);
    EXPECT_FALSE(settings->getBool("music", false));
}

TEST_F(SpaceSettingsTest, AnOldValueThatCannotBeStoredStaysWhereItIs) {
    old = {{"level", 3}};
    data->SyncSpace()->closeStore();
    EXPECT_EQ(settings->getInteger("level", 0), 3);
    settings->setInteger("level", 4);
    EXPECT_EQ(old.size(), 1u);
}

using EngineHooksTest = DeviceFolderTest;

/// Each statement is a run of the program, ended by the system in the middle of its work.
TEST_F(EngineHooksTest, ProgressSurvivesAKilledProcess) {
    auto& settings = *engine::SettingsStore::getInstance();
    write(package + "data_sync_config.json", R"({"enableOldDataConvert": true})");
    write(device + "save.dat", "level 1");
    EXPECT_EXIT(
        {
            installEngineHooks();
            settings.setIntegerForKey("level", 12);
            files.writeStringToFile("level 12", files.getWritablePath() + "save.dat");
            ::kill(::getpid(), SIGKILL);
        },
        testing::KilledBySignal(SIGKILL), "");
    EXPECT_EXIT(
        {
            installEngineHooks();
            const bool isThere =
                settings.getIntegerForKey("level") == 12 &&
                files.getStringFromFile("save.dat") == "level 12" &&
                files.getWritablePath() == device + "_game_data/sync/document/rodad_data_default/" &&
                files.getInsyncPath() == device + "_game_data/local/document/rodad_data_default/";
            std::exit(isThere ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(EngineHooksTest, WithoutAFolderSettingsLiveInMemory) {
    write(device + "_game_data", "a file in the way");
    EXPECT_EXIT(
        {
            installEngineHooks();
            engine::SettingsStore& settings = *engine::SettingsStore::getInstance();
            settings.setIntegerForKey("level", 12);
            const bool goesOn = settings.getIntegerForKey("level") == 12 && files.getWritablePath() == device;
            std::exit(goesOn ? 0 : 1);
        },
        testing::ExitedWithCode(0), "nothing will be saved");
}

}  // namespace
