/*
 * Runs the same checks on prop and purchase records: numbering, the way to JSON text and back, and
 * reading of damaged texts.
 */
#include <gtest/gtest.h>

#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataProp.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataPurchase.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using gtuser2::GTDataProp;
using gtuser2::GTDataPurchase;

namespace {

/// Each kind has its own numbers from 1 on, and a record that is read takes none of them.
template <typename Record, typename Amount>
void testRecord(Amount amount) {
    // The second round expects 2, so the reading in the first round must not have used up a
    // number.
    for (int index = 1; index <= 2; index++) {
        const Record* const record = Record::create(1, 2, amount, {3, 4}, 5, 6, 7, 8, 119, 9);
        EXPECT_EQ(record->ai, index);
        // The 119 seconds are kept as whole minutes.
        EXPECT_EQ(record->ptm, 1);
        const std::string text = compactJsonText(record->toJson());
        EXPECT_EQ(compactJsonText(Record::create(text)->toJson()), text);
    }
    // A member of the wrong type gets its empty value and the others are kept, while a text that
    // is no JSON gives no record.
    const Record* const damaged = Record::create(R"({"pid":"2","gais":3,"lsl":7})");
    EXPECT_EQ(damaged->pid, 0);
    EXPECT_EQ(damaged->lsl, 7);
    EXPECT_TRUE(damaged->gais.empty());
    EXPECT_EQ(Record::create("{"), nullptr);
}

TEST(GTDataRecordTest, ARecordCanBeReadBack) {
    const MemorySettings settings;
    const FakeJavaSide java;
    const FakeClock clock;
    testRecord<GTDataProp>(-3);
    testRecord<GTDataPurchase>(1.99F);
}

}  // namespace
