/*
 * Checks that a store on a full disk refuses a change instead of losing what it took earlier. A
 * FullDisk object limits the room for the block it lives in; the tests change, back up or restore
 * within that block and look again after it. The method change keeps a map of what the store has
 * confirmed, and expectValues compares the store with that map, both while room is short and after
 * reopening.
 */
#include "tests/tools/FullDisk.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <map>
#include <random>

#include "tests/kvstore/StoreFixture.h"

namespace fs = std::filesystem;

namespace kv {
namespace {

class FullDiskTest : public StoreFixture, public testing::WithParamInterface<const char*> {
protected:
    /// Changes the store at random, and notes in `confirmed` what the store says it has taken. Returns the
    /// number of changes that it has refused.
    int change(Store* store, std::map<std::string, std::string>* confirmed) {
        int refused = 0;
        for (int step = 0; step < 200; ++step) {
            const std::string key = std::to_string(random_() % 40);
            const std::string value(random_() % 9000, static_cast<char>('a' + step % 26));
            const bool removes = random_() % 4 == 0;
            // A refused change leaves the map alone, since the store has to go on answering the
            // earlier value.
            if (!(removes ? store->remove(key) : store->setString(key, value)))
                ++refused;
            else if (removes)
                confirmed->erase(key);
            else
                (*confirmed)[key] = value;
        }
        return refused;
    }

    static void expectValues(const Store* store, const std::map<std::string, std::string>& confirmed) {
        for (int i = 0; i < 40; ++i) {
            const auto value = confirmed.find(std::to_string(i));
            // "none" cannot be mistaken for a stored value, because those are empty or repeat a
            // single letter.
            ASSERT_EQ(store->getString(std::to_string(i), "none"),
                      value == confirmed.end() ? "none" : value->second);
        }
    }

private:
    std::mt19937 random_{1};
};
INSTANTIATE_TEST_SUITE_P(PlainAndEncrypted, FullDiskTest, testing::Values("", "a secret"));

TEST_P(FullDiskTest, TakesNothingThatWasConfirmed) {
    std::map<std::string, std::string> confirmed;
    int refused = 0;
    for (size_t room = 0; room < 500'000; room += 50'021) {
        SCOPED_TRACE(room);
        Store* store = open(GetParam());
        {
            const FullDisk disk(room);
            refused += change(store, &confirmed);
            expectValues(store, confirmed);
        }
        close();
        expectValues(open(GetParam()), confirmed);
        close();
        // The next round begins with little, so that its file has to grow.
        fs::remove(file());
        // The map has to be emptied along with the file, or the next round would expect values
        // that are gone.
        confirmed.clear();
    }
    // Without a single refusal the disk was never full and the rounds proved nothing.
    EXPECT_GT(refused, 0);
}

TEST_P(FullDiskTest, TakesValuesAgainOnceThereIsRoom) {
    Store* store = open(GetParam());
    const std::string value(100'000, 'v');
    {
        const FullDisk disk;
        EXPECT_FALSE(store->setString("key", value));
    }
    EXPECT_TRUE(store->setString("key", value));
    EXPECT_EQ(reopen(GetParam())->getString("key"), value);
}

using FullDiskBackupTest = StoreFixture;

TEST_F(FullDiskBackupTest, LeavesTheEarlierBackupAndTheValues) {
    const std::string backups = folder() + "backup";
    Store* store = open();
    store->setString("key", "saved");
    ASSERT_TRUE(Store::backup("store", backups, folder()));
    store->setString("key", "later");
    {
        const FullDisk disk(1000);
        EXPECT_FALSE(Store::backup("store", backups, folder()));
        EXPECT_FALSE(Store::restore("store", backups, folder()));
    }
    EXPECT_EQ(store->getString("key"), "later");
    ASSERT_TRUE(Store::restore("store", backups, folder()));
    // "saved" and not "later" shows that the failed backup has not replaced the earlier one.
    EXPECT_EQ(store->getString("key"), "saved");
}

/// A file with holes, as a copy by a backup program may be. Writing to a hole on a full disk would end the
/// process.
TEST_F(FullDiskBackupTest, HolesAreFilledBeforeTheyAreWritten) {
    open()->setString("key", "value");
    close();
    // Shrinking gives up what lies behind the first 100 bytes, and growing adds it back as a hole
    // that reads as zeros.
    fs::resize_file(file(), 100);
    fs::resize_file(file(), 200'000);
    ASSERT_TRUE(open()->setString("new", "value"));
    EXPECT_EQ(reopen()->getString("key"), "value");
    struct stat facts;
    ASSERT_EQ(stat(file().c_str(), &facts), 0);
    // st_blocks counts units of 512 bytes, so a remaining hole would make the product smaller than
    // the size.
    EXPECT_GE(facts.st_blocks * 512, facts.st_size);
}

}  // namespace
}  // namespace kv
