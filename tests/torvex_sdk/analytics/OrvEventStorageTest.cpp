#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"

#include <gmock/gmock.h>

#include <optional>

#include "kvstore/Store.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/torvex_sdk/analytics/FullEventLogDisk.h"

namespace orvlog {
namespace {

class OrvEventStorageTest : public testing::Test {
protected:
    OrvEventStorageTest() {
        kv::initialize(device_.writablePath());
        kv::setLogLevel(kv::LogLevel::None);
    }

    /// Returns how many stored records are still to be uploaded.
    size_t countWaiting() {
        std::optional<size_t> count;
        storage.readFromFile([&](const OrvEventList& events) { count = events.size(); });
        EXPECT_TRUE(engine_.stepUntil([&] { return count.has_value(); }));
        return count.value_or(0);
    }
    /// Stores the records, and returns the numbers of those that may leave the memory.
    std::set<uint32_t> persist(const OrvEventList& events) {
        std::optional<std::set<uint32_t>> numbers;
        storage.persist(events, [&](const std::set<uint32_t>& settled) { numbers = settled; });
        EXPECT_TRUE(engine_.stepUntil([&] { return numbers.has_value(); }));
        return numbers.value_or(std::set<uint32_t>());
    }
    static std::vector<std::string> storedLines() {
        return OrvEventStorage::store()->getStrings("OrvGoogleLogEventsV2");
    }

    OrvEventStorage storage;

private:
    const FakeDevice device_;
    SteppedEngine engine_;
};

TEST_F(OrvEventStorageTest, OnAFullDiskUploadedRecordsAreNotReadAgain) {
    storage.persist({{1, "{}"}, {2, "{}"}});
    EXPECT_EQ(countWaiting(), 2);
    EXPECT_THAT(storage.onPausePersistAndRead({{3, "{}"}}), testing::SizeIs(3));
    {
        const FullEventLogDisk disk;
        storage.remove({1, 2});
        EXPECT_EQ(countWaiting(), 1);
    }
    // The next run could not know that they were uploaded, so they go as soon as there is room again.
    storage.remove({3});
    EXPECT_THAT(storedLines(), testing::IsEmpty());
}

TEST_F(OrvEventStorageTest, OnAFullDiskTheNewestRecordsStayInMemory) {
    OrvEventList events;
    for (uint32_t number = 1; number <= 402; number++)
        events.push_back({number, "{}"});
    {
        const FullEventLogDisk disk;
        EXPECT_THAT(persist(events), testing::ElementsAre(1, 2));
    }
    EXPECT_THAT(persist(events), testing::SizeIs(402));
    EXPECT_THAT(storedLines(), testing::SizeIs(400));
}

TEST_F(OrvEventStorageTest, UploadedRecordsAreNotStoredAgain) {
    storage.remove({1});
    storage.persist({{1, "{}"}, {2, "{}"}});
    EXPECT_EQ(countWaiting(), 1);
    // The next run could not know that the first was uploaded.
    EXPECT_THAT(storedLines(), testing::ElementsAre("2|{}"));
}

}  // namespace
}  // namespace orvlog
