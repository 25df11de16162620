/*
 * Checks how much of a store outlives damage to its file and the sudden end of the process that
 * writes it. The DamagedStore tests take the bytes of a closed store, spoil a copy and hand it to
 * valuesLeftIn, which opens the result and counts the values. The killed writer is a forked child
 * that writes until it gets SIGKILL, while a pipe tells the parent how far it came. The store has
 * to be closed before its file is read or replaced and before a child is forked to open it.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "kvstore/Record.h"
#include "tests/kvstore/StoreFixture.h"

namespace fs = std::filesystem;

namespace kv {
namespace {

constexpr int keyCount = 50;

std::string keyOf(int index) {
    return "key " + std::to_string(index);
}

// Lengths and letters differ, so that a value mixed up with a neighbour's is noticed: 13 gives 91
// % 90 = 1 letter and then the number, "n13", while 0 gives just "0".
std::string valueOf(int index) {
    return std::string(static_cast<size_t>(index) * 7 % 90, static_cast<char>('a' + index % 26)) +
           std::to_string(index);
}

/// A closed store of keyCount values, written in order, whose file the tests damage.
class DamagedStore : public StoreFixture, public testing::WithParamInterface<const char*> {
protected:
    void SetUp() override {
        Store* store = open(GetParam());
        for (int i = 0; i < keyCount; ++i)
            store->setString(keyOf(i), valueOf(i));
        close();
        content_ = readFile(file());
        // Zero bytes at the end of the file do not count as used, so that the damage falls on the
        // records.
        used_ = content_.find_last_not_of('\0') + 1;
    }

    /// Returns how many values survive when the store's file holds `content`. Further writes must not change
    /// that number.
    int valuesLeftIn(const std::string& content) {
        writeFile(file(), content);
        Store* store = open(GetParam());
        const int left = countValues(store);
        EXPECT_TRUE(store->setString("new", "written after the damage"));
        store = reopen(GetParam());
        EXPECT_EQ(store->getString("new"), "written after the damage");
        EXPECT_EQ(countValues(store), left);
        close();
        return left;
    }

    static int countValues(const Store* store) {
        int count = 0;
        for (int i = 0; i < keyCount; ++i) {
            std::string value;
            // A value may be missing after damage, but one that is found has to be the one
            // written.
            if (store->readString(keyOf(i), value)) {
                EXPECT_EQ(value, valueOf(i));
                ++count;
            }
        }
        return count;
    }

    std::string content_;
    size_t used_ = 0;
};
INSTANTIATE_TEST_SUITE_P(PlainAndEncrypted, DamagedStore, testing::Values("", "a secret"));

TEST_P(DamagedStore, FlippedByteCostsOneValue) {
    for (size_t place = 0; place < used_; place += 19) {
        std::string damaged = content_;
        // Flips a single bit in a fresh copy, so that the damages do not add up.
        damaged[place] ^= 0x10;
        ASSERT_GE(valuesLeftIn(damaged), keyCount - 1) << "byte " << place;
    }
}

TEST_P(DamagedStore, CutFileKeepsWhatStandsBeforeTheCut) {
    int before = 0;
    for (size_t size = 0; size < used_; size += 43) {
        const int found = valuesLeftIn(content_.substr(0, size));
        ASSERT_GE(found, before) << "cut to " << size;
        before = found;
    }
    // The last cut lacks at most 43 bytes, less than the 75 bytes of the last value (343 % 90 = 73
    // letters and "49"), so it may cost no more than that one.
    EXPECT_GE(before, keyCount - 1);
}

TEST_P(DamagedStore, RecordThatIsLongerThanTheFileHidesNothingNew) {
    std::string damaged = content_.substr(0, used_);
    std::byte* bytes = reinterpret_cast<std::byte*>(damaged.data());
    RecordHeader header = readHeader(bytes, 0);
    header.valueSize = 30'000;
    writeHeader(bytes, 0, header);
    // The count is not compared, since the first record now claims the bytes of its successors.
    // What matters are the checks in valuesLeftIn on the value written afterwards.
    valuesLeftIn(damaged);
}

TEST_P(DamagedStore, LostBlockCostsOnlyItsValues) {
    std::string damaged = content_;
    damaged.replace(0, 512, 512, '\0');
    EXPECT_GE(valuesLeftIn(damaged), keyCount / 2);
}

using CutStore = StoreFixture;

TEST_F(CutStore, AValueThatLostOnlyZerosDoesNotComeBackLater) {
    Store* store = open();
    store->setString("kept", "a value that outweighs the lost one");
    store->setString("key", std::string("cut\0", 4));
    close();
    const std::string content = readFile(file());
    // Cuts off just the final zero byte of the value. Were the file to grow again with zeros, the
    // record would look whole, so opening has to drop it for good.
    writeFile(file(), content.substr(0, content.find("cut") + 3));

    store = open();
    EXPECT_FALSE(store->has("key"));
    store->setString("new", "written after the damage");
    store = reopen();
    EXPECT_FALSE(store->has("key"));
    EXPECT_EQ(store->getString("new"), "written after the damage");
}

using KilledWriter = StoreFixture;

/// Increments a counter in the store, along with other values, and reports each count that was set. "count"
/// is set last, so that the next writer resumes after the last complete round.
[[noreturn]] void writeUntilKilled(Store* store, int reports) {
    for (int count = store->getInt32("count") + 1;; ++count) {
        const bool set =
            store->setInt32(keyOf(count % 1000), count) &&
            store->setString("big", std::string(20'000 + count % 1000, static_cast<char>(count))) &&
            store->setInt32("count", count);
        // The report follows the store's answer, so a reported count is one that the store has
        // confirmed.
        if (!set || write(reports, &count, sizeof count) != sizeof count)
            _exit(1);
    }
}

TEST_F(KilledWriter, LosesNothingThatWasSet) {
    std::mt19937 random(1);
    int last = 0;
    for (int round = 0; round < 60; ++round) {
        int reports[2];
        ASSERT_EQ(pipe(reports), 0);
        const pid_t writer = fork();
        if (writer == 0) {
            ::close(reports[0]);
            writeUntilKilled(open(), reports[1]);
        }
        ::close(reports[1]);
        const int atLeast = last + 1 + static_cast<int>(random() % 400);
        while (last < atLeast && read(reports[0], &last, sizeof last) == sizeof last) {
        }
        usleep(random() % 300);
        kill(writer, SIGKILL);
        // Drains the reports sent before the kill. The read ends because the parent has closed its
        // own writing end and the child's is gone with the child.
        while (read(reports[0], &last, sizeof last) == sizeof last) {
        }
        ::close(reports[0]);
        int status = 0;
        waitpid(writer, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));

        const Store* store = open();
        ASSERT_TRUE(store);
        const int count = store->getInt32("count");
        ASSERT_GE(count, last);
        // The child may die after setting a count and before reporting it, which puts the store
        // one ahead.
        ASSERT_LE(count, last + 1);
        // The interrupted round may have overwritten the oldest of these keys: with count 1500,
        // key 501 can already hold 1501, hence the comparison by "at least".
        for (int i = std::max(1, count - 999); i <= count; ++i)
            ASSERT_GE(store->getInt32(keyOf(i % 1000)), i);
        const std::string big = store->getString("big");
        ASSERT_TRUE(big == std::string(20'000 + count % 1000, static_cast<char>(count)) ||
                    big == std::string(20'000 + (count + 1) % 1000, static_cast<char>(count + 1)));
        close();
    }
}

TEST_F(KilledWriter, LeavesAnUnfinishedCompactionThatIsDropped) {
    open()->setString("key", "value");
    close();
    writeFile(file() + ".new", readFile(file()).substr(0, 20));
    EXPECT_EQ(open()->getString("key"), "value");
    EXPECT_FALSE(fs::exists(file() + ".new"));
}

}  // namespace
}  // namespace kv
