/*
 * Checks that texts are encoded for a URL and come back unchanged.
 */
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

#include <gtest/gtest.h>

TEST(UrlEncodeHelperTest, EncodesWhatAUrlCannotHold) {
    // The é has two bytes in UTF-8, hence two escapes. A space becomes a plus.
    EXPECT_EQ(UrlEncodeHelper::url_encode("a Z9-._~&=/é*\n"), "a+Z9-._~%26%3D%2F%C3%A9%2A%0A");
}

TEST(UrlEncodeHelperTest, DecodesEveryByteAndSurvivesACutText) {
    std::string bytes;
    for (int byte = 0; byte < 256; byte++)
        bytes += static_cast<char>(byte);
    EXPECT_EQ(UrlEncodeHelper::url_decode(UrlEncodeHelper::url_encode(bytes)), bytes);

    EXPECT_EQ(UrlEncodeHelper::url_decode("1%2f2+3"), "1/2 3");
    // Escapes that were cut off stay as they are.
    EXPECT_EQ(UrlEncodeHelper::url_decode("a%4"), "a%4");
    EXPECT_EQ(UrlEncodeHelper::url_decode("a%"), "a%");
}
