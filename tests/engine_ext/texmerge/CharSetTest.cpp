/*
 * Checks that a text fills a set without duplicates and that the set comes back in ascending code
 * point order.
 */
#include "engine_ext/texmerge/CharSet.h"

#include <gtest/gtest.h>

namespace mtp {
namespace {

TEST(CharSetTest, HoldsTheCharactersOfATextOnce) {
    CharSet set;
    stringInsertToUtf32CodePoint("中AAé", &set);
    EXPECT_EQ("Aé中", codePointSetToUtf8String(set));
    EXPECT_TRUE(isInCharSet("é中é", set));
    EXPECT_TRUE(isInCharSet("", {}));
    EXPECT_FALSE(isInCharSet("Aa", set));
}

TEST(CharSetTest, TakesOnlyAsciiFromAMalformedText) {
    CharSet set = {0xD800, U'z'};
    // \xC3 starts a two-byte sequence that b does not continue, so even the valid 中 is dropped.
    stringInsertToUtf32CodePoint(
        "a\xC3"
        "b中",
        &set);
    EXPECT_EQ("abz", codePointSetToUtf8String(set)) << "a surrogate is no character";
}

}  // namespace
}  // namespace mtp
