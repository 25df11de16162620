#include "engine_ext/storage/DataSaveSpace.h"

#include <future>

#include "engine_ext/storage/Base64Text.h"
#include "kvstore/Store.h"
#include "tests/engine_ext/DeviceFolderTest.h"

namespace {

namespace fs = std::filesystem;

using DataSaveSpaceTest = DeviceFolderTest;

std::string textOf(const std::vector<uint8_t>& bytes) {
    return {bytes.begin(), bytes.end()};
}

TEST_F(DataSaveSpaceTest, ValuesOfEveryTypeComeBackFromDisk) {
    {
        DataSaveSpace space("game", true);
        EXPECT_TRUE(space.setBoolForKey("bool", true));
        EXPECT_TRUE(space.setIntegerForKey("integer", -5));
        EXPECT_TRUE(space.setInt64ForKey("long", int64_t(1) << 40));
        EXPECT_TRUE(space.setFloatForKey("float", 0.5f));
        EXPECT_TRUE(space.setDoubleForKey("double", 1e300));
        EXPECT_TRUE(space.setStringForKey("text", "jelly"));
        EXPECT_TRUE(space.setVectorForKey("list", {"a", "", "c"}));
        EXPECT_TRUE(space.setDataForKey("data", std::string_view("\0\xff", 2)));
        space.close();
    }
    const DataSaveSpace space("game", true);
    EXPECT_TRUE(space.getBoolForKey("bool"));
    EXPECT_EQ(space.getIntegerForKey("integer"), -5);
    EXPECT_EQ(space.getInt64ForKey("long"), int64_t(1) << 40);
    EXPECT_EQ(space.getFloatForKey("float"), 0.5f);
    EXPECT_EQ(space.getDoubleForKey("double"), 1e300);
    EXPECT_EQ(space.getStringForKey("text"), "jelly");
    EXPECT_EQ(space.getVectorForKey("list"), (std::vector<std::string>{"a", "", "c"}));
    EXPECT_EQ(space.getDataForKey("data"), (std::vector<uint8_t>{0, 255}));
    EXPECT_EQ(space.getStringForKey("data"), "AP8=");

    bool found = true;
    EXPECT_EQ(space.getStringForKey("absent", "fallback", &found), "fallback");
    EXPECT_FALSE(found);
    EXPECT_TRUE(fs::exists(device + "_game_data/sync/mmkv/game"));
    EXPECT_EQ(space.getWritablePath(), device + "_game_data/sync/document/game/");
}

TEST_F(DataSaveSpaceTest, SyncAndLocalSpacesOfOneNameAreTwo) {
    DataSaveSpace sync("game", true), local("game", false);
    sync.setIntegerForKey("level", 3);
    EXPECT_EQ(local.getIntegerForKey("level"), 0);
    EXPECT_NE(sync.getWritablePath(), local.getWritablePath());
}

TEST_F(DataSaveSpaceTest, AClosedOrUnreadableStoreHasNoValuesAndTakesNone) {
    DataSaveSpace closed("game", "secret", true);
    closed.setIntegerForKey("level", 3);
    closed.close();
    DataSaveSpace wrongKey("game", "guess", true);
    for (DataSaveSpace* space : {&closed, &wrongKey}) {
        bool found = true;
        EXPECT_EQ(space->getIntegerForKey("level", 7, &found), 7);
        EXPECT_FALSE(found);
        EXPECT_FALSE(space->setIntegerForKey("level", 1));
        EXPECT_EQ(space->getMMKV(), nullptr);
    }
    EXPECT_EQ(DataSaveSpace("game", "secret", true).getIntegerForKey("level"), 3);
}

TEST_F(DataSaveSpaceTest, BackupBringsOldValuesBack) {
    DataSaveSpace space("game", true);
    EXPECT_FALSE(space.restoreMMKV()) << "no backup yet";
    space.setIntegerForKey("level", 3);
    ASSERT_TRUE(space.backupMMKV());
    space.setIntegerForKey("level", 4);
    ASSERT_TRUE(space.restoreMMKV());
    EXPECT_EQ(space.getIntegerForKey("level"), 3);
}

TEST_F(DataSaveSpaceTest, FilesAreWrittenReadAndListed) {
    write(device + "_game_data/sync/document/game/a.txt", "old");
    write(device + "_game_data/sync/document/game/x/inner.txt", "");
    DataSaveSpace space("game", true);
    EXPECT_EQ(space.listAllFiles(), std::set<std::string>{"a.txt"});

    EXPECT_TRUE(space.persistFile("b.txt", "1234"));
    EXPECT_FALSE(space.persistFile("no/folder.txt", "1234"));
    EXPECT_EQ(space.listAllFiles(), (std::set<std::string>{"a.txt", "b.txt"}));

    std::string content = "untouched";
    EXPECT_FALSE(space.readFile("c.txt", &content));
    EXPECT_EQ(content, "untouched");
    EXPECT_TRUE(space.readFile("b.txt", &content));
    EXPECT_EQ(content, "1234");

    EXPECT_TRUE(space.readPartialFile("b.txt", &content, 1, 2));
    EXPECT_EQ(content, "23");
    EXPECT_FALSE(space.readPartialFile("b.txt", &content, 0, 6));
    EXPECT_EQ(content, std::string("1234\0\0", 6));
    EXPECT_FALSE(space.readPartialFile("b.txt", &content, 9, 1));

    EXPECT_TRUE(space.removeFile("b.txt"));
    EXPECT_FALSE(space.removeFile("b.txt"));
    EXPECT_TRUE(space.listAllFiles().contains("b.txt"));
}

TEST_F(DataSaveSpaceTest, LaterWritesOfOneFileWinInTheBackgroundToo) {
    DataSaveSpace space("game", true);
    std::promise<std::string> content;
    std::promise<bool> failed;
    for (int i = 0; i <= 20; i++)
        EXPECT_TRUE(space.persistFile("save", std::to_string(i), nullptr));
    space.readFile("save", [&](const std::string& text) { content.set_value(text); });
    space.persistFile("no/folder", "", [&](bool written) { failed.set_value(!written); });
    EXPECT_TRUE(space.listAllFiles().contains("no/folder"));
    EXPECT_EQ(content.get_future().get(), "20");
    EXPECT_TRUE(failed.get_future().get());
}

/// Keeps the thread that writes in the background busy, so that all later requests wait.
class BusyWriter {
public:
    explicit BusyWriter(DataSaveSpace& space) {
        space.readFile("", [freed = freed_.get_future().share()](const std::string&) { freed.wait(); });
    }
    ~BusyWriter() { freed_.set_value(); }

private:
    std::promise<void> freed_;
};

/// Returns the file's content once all that was requested in the background has happened.
std::string finalContent(const DataSaveSpace& space, const std::string& name) {
    std::promise<std::string> content;
    space.readFile(name, [&](const std::string& text) { content.set_value(text); });
    return content.get_future().get();
}

TEST_F(DataSaveSpaceTest, FilesChangeInTheOrderOfTheCalls) {
    DataSaveSpace space("game", true);
    std::string content;
    {
        const BusyWriter writer(space);
        space.persistFile("save", "older", nullptr);
        space.persistFile("save", "old", nullptr);
        EXPECT_TRUE(space.readFile("save", &content));
        EXPECT_EQ(content, "old") << "although it is still waiting";
        EXPECT_TRUE(space.persistFile("save", "new"));

        space.persistFile("deleted", "", nullptr);
        EXPECT_TRUE(space.removeFile("deleted"));
    }
    EXPECT_EQ(finalContent(space, "save"), "new");
    EXPECT_FALSE(space.readFile("deleted", &content));
}

TEST_F(DataSaveSpaceTest, AClosedSpaceHasWrittenAllFilesAndTouchesNoneAfterwards) {
    DataSaveSpace space("game", true);
    std::promise<bool> refused;
    {
        const BusyWriter writer(space);
        space.persistFile("save", "last", nullptr);
        space.close();
        EXPECT_EQ(read(space.getWritablePath() + "save"), "last");

        write(space.getWritablePath() + "save", "imported");
        EXPECT_FALSE(space.persistFile("save", "late"));
        EXPECT_FALSE(space.removeFile("save"));
        space.persistFile("save", "late", [&](bool written) { refused.set_value(!written); });
    }
    EXPECT_TRUE(refused.get_future().get());
    EXPECT_EQ(read(space.getWritablePath() + "save"), "imported");
}

TEST_F(DataSaveSpaceTest, DataTextsThatAreNoneThrow) {
    DataSaveSpace space("game", true);
    EXPECT_TRUE(space.getDataForKey("absent").empty());
    EXPECT_EQ(textOf(base64::decode_into("SmVsbHk=")), "Jelly");
    const struct {
        const char* text;
        const char* message;
    } cases[] = {
        {"abc", "Invalid base64 encoded data - Size not divisible by 4"},
        {"a===", "Invalid base64 encoded data - Found more than 2 padding signs"},
        {"====", "Invalid base64 encoded data - Found more than 2 padding signs"},
        {"ab-d", "Invalid base64 encoded data - Invalid character"},
        {"a=bc", "Invalid base64 encoded data - Invalid character"},
        {"ab cd\r\n ", "Invalid base64 encoded data - Invalid character"},
    };
    for (const auto& c : cases) {
        try {
            space.getDataForKey("absent", c.text);
            ADD_FAILURE() << c.text;
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), c.message) << c.text;
        }
    }
}

}  // namespace
