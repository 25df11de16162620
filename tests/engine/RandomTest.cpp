/*
 * Tests that randomInRange draws from both bounds inclusive, and that seedRandom makes its
 * sequence repeatable.
 */
#include "engine/math/Random.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <set>
#include <vector>

namespace engine {
namespace {

TEST(RandomTest, DrawsBothBoundsAndNothingBeyond) {
    std::set<int32_t> drawn;
    for (int i = 0; i < 1000; i++)
        drawn.insert(randomInRange(-1, 2));
    EXPECT_EQ(drawn, (std::set<int32_t>{-1, 0, 1, 2}));
    // The bounds may be equal, and at the top of int32_t a range computed as max + 1 would
    // overflow.
    EXPECT_EQ(randomInRange(INT32_MAX, INT32_MAX), INT32_MAX);
}

TEST(RandomTest, RepeatsAfterTheSameSeed) {
    const auto draw = [] {
        seedRandom(42);
        std::vector<int32_t> numbers;
        for (int i = 0; i < 10; i++)
            numbers.push_back(randomInRange(0, 1000000));
        return numbers;
    };
    EXPECT_EQ(draw(), draw());
}

}  // namespace
}  // namespace engine
