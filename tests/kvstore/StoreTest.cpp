/*
 * Checks what a caller may expect of Store in normal use and when opening, backup or restore
 * fails. The StoreValues tests run once with each of two crypt keys, while the StoreTest ones
 * choose their own. Many tests write and then go through reopen, because a value read from the
 * same open store does not show that the file holds it too; the pointer that reopen returns is the
 * one to use from then on. Child processes serve for state that a process can set once or that
 * must belong to somebody else.
 */
#include "kvstore/Store.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <bit>
#include <cmath>
#include <filesystem>
#include <limits>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "tests/kvstore/StoreFixture.h"

namespace fs = std::filesystem;

namespace kv {
namespace {

class StoreValues : public StoreFixture, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(PlainAndEncrypted, StoreValues, testing::Values("", "a secret"));

TEST_P(StoreValues, ComeBackAfterReopening) {
    // The length is given because the text holds a zero byte, at which a plain literal would end.
    const std::string anyBytes("a\0\xff\n", 4);
    const std::vector<std::string> list = {"one", "", anyBytes};
    // A NaN with a pattern of its own. It is compared by its bits later, since a NaN is unequal
    // even to itself.
    const float nan = std::bit_cast<float>(0x7fc12345u);
    Store* store = open(GetParam());
    EXPECT_TRUE(store->setBool("bool", true));
    EXPECT_TRUE(store->setInt32("int32", std::numeric_limits<int32_t>::min()));
    EXPECT_TRUE(store->setUInt32("uint32", std::numeric_limits<uint32_t>::max()));
    EXPECT_TRUE(store->setInt64("int64", std::numeric_limits<int64_t>::min()));
    EXPECT_TRUE(store->setFloat("float", nan));
    EXPECT_TRUE(store->setDouble("double", -0.0));
    EXPECT_TRUE(store->setString(anyBytes, anyBytes));
    EXPECT_TRUE(store->setString("", ""));
    EXPECT_TRUE(store->setStrings("list", list));
    EXPECT_TRUE(store->setStrings("no texts", {}));

    store = reopen(GetParam());
    bool found = false;
    EXPECT_TRUE(store->getBool("bool"));
    EXPECT_EQ(store->getInt32("int32"), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(store->getUInt32("uint32"), std::numeric_limits<uint32_t>::max());
    EXPECT_EQ(store->getInt64("int64"), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(std::bit_cast<uint32_t>(store->getFloat("float")), 0x7fc12345u);
    // -0.0 equals 0.0, so the sign bit has to show that it came back. The default of 1 would fail
    // here.
    EXPECT_TRUE(std::signbit(store->getDouble("double", 1)));
    EXPECT_EQ(store->getString(anyBytes), anyBytes);
    EXPECT_EQ(store->getString("", "default", &found), "");
    EXPECT_TRUE(found);
    EXPECT_EQ(store->getStrings("list"), list);
    // An empty list was stored, which is different from no list, so the default must not appear.
    EXPECT_EQ(store->getStrings("no texts", {"default"}), std::vector<std::string>());
}

TEST_P(StoreValues, AreGoneOnceRemoved) {
    Store* store = open(GetParam());
    store->setInt32("removed", 1);
    store->setInt32("set again", 1);
    EXPECT_TRUE(store->remove("removed"));
    EXPECT_TRUE(store->remove("set again"));
    EXPECT_TRUE(store->remove("never set"));
    store->setInt32("set again", 2);

    EXPECT_FALSE(store->has("removed"));
    EXPECT_EQ(store->getInt32("set again"), 2);
    store = reopen(GetParam());
    EXPECT_FALSE(store->has("removed"));
    EXPECT_EQ(store->getInt32("set again"), 2);
}

TEST_P(StoreValues, SurviveManyRewritesInASmallFile) {
    Store* store = open(GetParam());
    store->setString("untouched", "value");
    std::string big;
    for (int round = 0; round < 200; ++round) {
        big.assign(300'000 + round, static_cast<char>('a' + round % 26));
        ASSERT_TRUE(store->setString("big", big));
        ASSERT_EQ(store->getString("big"), big);
    }
    // The rounds write about 60 million bytes, so the file stays under 8 MiB only if the room of
    // replaced values is used again.
    EXPECT_LT(fs::file_size(file()), 8u << 20);

    store = reopen(GetParam());
    EXPECT_EQ(store->getString("big"), big);
    EXPECT_EQ(store->getString("untouched"), "value");
}

// The map plays the part of a store that is right by definition. Steps 0, 1000, 2000 and so on
// also reopen, so that what was removed has to stay removed in the file. The fixed seed makes a
// failure repeatable.
TEST_P(StoreValues, MatchAMapThroughARandomRun) {
    std::mt19937 random(1);
    std::map<std::string, int32_t> expected;
    Store* store = open(GetParam());
    for (int step = 0; step < 20'000; ++step) {
        const std::string key = std::to_string(random() % 300);
        if (random() % 2) {
            ASSERT_TRUE(store->setInt32(key, step));
            expected[key] = step;
        } else {
            ASSERT_TRUE(store->remove(key));
            expected.erase(key);
        }
        if (step % 1000 == 0)
            store = reopen(GetParam());
        const std::string other = std::to_string(random() % 300);
        ASSERT_EQ(store->has(other), expected.contains(other));
        // -1 is no step number, so it can stand for an absent key. expected[other] is reached for
        // a present key only, as it would otherwise insert one.
        ASSERT_EQ(store->getInt32(other, -1), expected.contains(other) ? expected[other] : -1);
    }
}

using StoreTest = StoreFixture;

TEST_F(StoreTest, AbsentKeyAnswersTheDefault) {
    const Store* store = open();
    // Starts as the opposite, so that the store has to write it.
    bool found = true;
    EXPECT_EQ(store->getInt64("key", -5, &found), -5);
    EXPECT_FALSE(found);
    EXPECT_EQ(store->getString("key", "default"), "default");
    EXPECT_EQ(store->getStrings("key", {"default"}), std::vector<std::string>{"default"});
    std::string text = "kept";
    EXPECT_FALSE(store->readString("key", text));
    EXPECT_EQ(text, "kept");
}

TEST_F(StoreTest, ValueOfAnotherTypeCountsAsAbsent) {
    Store* store = open();
    store->setInt32("number", 1);
    // Four bytes, as many as an int32 has, so that the type and not the size must tell them apart.
    store->setString("text", "four");
    bool found = true;
    EXPECT_EQ(store->getUInt32("number", 7, &found), 7u);
    EXPECT_FALSE(found);
    EXPECT_EQ(store->getFloat("number", 7), 7);
    EXPECT_EQ(store->getInt32("text", 7), 7);
    EXPECT_EQ(store->getStrings("text", {"default"}), std::vector<std::string>{"default"});
    EXPECT_TRUE(store->has("number"));

    store->setString("number", "now a text");
    EXPECT_EQ(store->getInt32("number", 7), 7);
    EXPECT_EQ(store->getString("number"), "now a text");
}

TEST_F(StoreTest, SameIdIsTheSameStoreUntilClosed) {
    Store* store = open();
    // The folder is spelled differently but is the same, and the key plays no part for a store
    // that is already open.
    EXPECT_EQ(Store::open("store", folder() + "./", "ignored key"), store);
    EXPECT_NE(Store::open("store", folder() + "other"), store);
    store->setInt32("key", 1);
    EXPECT_EQ(reopen()->getInt32("key"), 1);
}

TEST_F(StoreTest, EveryIdHasItsOwnFileInsideTheFolder) {
    // Names that are special to the file system, that contain separators or a zero byte, that
    // could look like another one after escaping, or that are longer than file names usually may
    // be. The last two differ in their final letter alone, so cutting them short would merge them.
    const std::vector<std::string> ids = {"",
                                          ".",
                                          "..",
                                          "../outside",
                                          "/etc/x",
                                          "a/b",
                                          "a%2Fb",
                                          "a_b",
                                          std::string("a\0b", 3),
                                          std::string(5000, 'x'),
                                          std::string(5000, 'x') + "y"};
    const std::string inner = folder() + "inner";
    for (const std::string& id : ids) {
        Store* store = Store::open(id, inner, "secret");
        ASSERT_TRUE(store) << id;
        store->setString("id", id);
        store->close();
    }
    // Reads in a second pass, when the files of all ids have been written, so that two ids sharing
    // a file show up as a wrong value.
    for (const std::string& id : ids)
        EXPECT_EQ(Store::open(id, inner, "secret")->getString("id"), id);
    EXPECT_EQ(std::distance(fs::directory_iterator(inner), {}), static_cast<ptrdiff_t>(ids.size()));
    // The one entry is inner: no id has escaped into the folder above.
    EXPECT_EQ(std::distance(fs::directory_iterator(folder()), {}), 1);
}

TEST_F(StoreTest, FirstRootFolderStays) {
    // A process can choose its root folder only once, so a child process does it.
    ASSERT_EXIT(
        {
            initialize(folder() + "first");
            initialize(folder() + "second");
            _exit(Store::open("rooted") ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
    EXPECT_TRUE(fs::exists(folder() + "first/rooted.kv"));
    EXPECT_FALSE(fs::exists(folder() + "second"));
}

TEST_F(StoreTest, ThreadsShareAStore) {
    Store* store = open();
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([store, thread] {
            for (int i = 0; i < 2000; ++i) {
                store->setString("shared", std::string(100, static_cast<char>('a' + thread)));
                store->setInt32(std::to_string(thread) + "/" + std::to_string(i), i);
                const std::string shared = store->getString("shared");
                // A value put together from two threads' writes would hold two different letters.
                ASSERT_EQ(std::set<char>(shared.begin(), shared.end()).size(), 1u);
            }
        });
    }
    for (std::thread& thread : threads)
        thread.join();
    for (int i = 0; i < 2000; ++i)
        EXPECT_EQ(store->getInt32("3/" + std::to_string(i), -1), i);
}

TEST_F(StoreTest, OpenStoreTakesOverItsBackup) {
    const std::string backups = folder() + "backup";
    Store* store = open("secret");
    store->setString("key", "saved");
    ASSERT_TRUE(store->flush());
    ASSERT_TRUE(Store::backup("store", backups, folder()));
    store->setString("key", "later");
    store->setString("new", "later");

    ASSERT_TRUE(Store::restore("store", backups, folder()));
    // The pointer from before the restore stays in use and now answers with the backup's values.
    EXPECT_EQ(store->getString("key"), "saved");
    EXPECT_FALSE(store->has("new"));
    // More than the file has room for, so that it is written anew.
    for (int i = 0; i < 100; ++i)
        store->setString("key", std::string(5000, 'x') + std::to_string(i));
    store->setString("key", "after restoring");
    EXPECT_EQ(reopen("secret")->getString("key"), "after restoring");
}

TEST_F(StoreTest, ClosedStoreIsBackedUpAndRestored) {
    const std::string backups = folder() + "backup";
    open()->setString("key", "saved");
    close();
    ASSERT_TRUE(Store::backup("store", backups, folder()));
    fs::remove(file());
    ASSERT_TRUE(Store::restore("store", backups, folder()));
    EXPECT_EQ(open()->getString("key"), "saved");
}

TEST_F(StoreTest, FailedRestoreChangesNothing) {
    const std::string backups = folder() + "backup";
    EXPECT_FALSE(Store::backup("store", backups, folder())) << "there is no store yet";
    Store* store = open();
    store->setString("key", "value");
    EXPECT_FALSE(Store::restore("store", backups, folder())) << "there is no backup";
    EXPECT_FALSE(Store::backup("store", folder(), folder())) << "onto itself";

    fs::create_directories(backups);
    writeFile(backups + "/store.kv", "this is no store");
    EXPECT_FALSE(Store::restore("store", backups, folder()));

    fs::create_directories(folder() + "encrypted");
    Store::open("store", folder() + "encrypted", "secret")->setString("key", "hidden");
    // Replaces the unreadable backup with a sound one of the same id, whose key differs from that
    // of the open store.
    ASSERT_TRUE(Store::backup("store", backups, folder() + "encrypted"));
    EXPECT_FALSE(Store::restore("store", backups, folder())) << "written with another key";

    // Asked first of the open store and then of the file, as a failed restore could have spoiled
    // either.
    EXPECT_EQ(store->getString("key"), "value");
    EXPECT_EQ(reopen()->getString("key"), "value");
}

TEST_F(StoreTest, WrongKeyOpensNothingAndHarmsNothing) {
    open("right")->setString("name", "do not read me");
    close();
    const std::string before = readFile(file());
    EXPECT_EQ(before.find("name"), std::string::npos);
    EXPECT_EQ(before.find("read me"), std::string::npos);

    EXPECT_FALSE(open("wrong"));
    EXPECT_FALSE(open());
    // A wrong key must not pass for damage, since opening a damaged file gives up records.
    EXPECT_EQ(readFile(file()), before);
    EXPECT_EQ(open("right")->getString("name"), "do not read me");
}

TEST_F(StoreTest, UnusableFolderOpensNothing) {
    writeFile(folder() + "file", "");
    EXPECT_FALSE(Store::open("store", folder() + "file"));
    fs::create_directories(file());
    EXPECT_FALSE(open()) << "a folder stands where the file belongs";
}

TEST_F(StoreTest, StoreOfAnotherProcessOpensOnceThatEnds) {
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t owner = fork();
    if (owner == 0) {
        const bool set = open()->setInt32("key", 1);
        // pause keeps the store open in the child until the signal comes, and _exit keeps the
        // child from running on into the parent's part.
        _exit(write(ready[1], &set, sizeof set) == sizeof set ? pause() : 1);
    }
    bool set = false;
    // Waits until the child holds the store, as the next open would otherwise race with it.
    ASSERT_EQ(read(ready[0], &set, sizeof set), static_cast<ssize_t>(sizeof set));
    EXPECT_FALSE(open());

    kill(owner, SIGKILL);
    // The child may still be ending, because waitpid comes later, so opening has to cope with an
    // owner that has just been killed.
    ASSERT_TRUE(open());
    EXPECT_EQ(reopen()->getInt32("key"), 1);
    waitpid(owner, nullptr, 0);
    ::close(ready[0]);
    ::close(ready[1]);
}

}  // namespace
}  // namespace kv
