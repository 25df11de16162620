/*
 * Checks how long a refused download has to wait, across runs and after a second refusal. The
 * records are a JSON object from the MD5 of a name to the time of its refusal, stored here before
 * the first getInstance.
 */
#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"

#include <gtest/gtest.h>

#include "engine/base/Md5.h"
#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeJavaSide.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

using namespace std::chrono_literals;

TEST(RefusedDownloadsTest, ThoseOfAnEarlierBuildStillWait) {
    constexpr int hour = 3600;
    FakeClock clock;
    const FakeJavaSide java;
    const std::string name = "https://a.example/b.zip";
    TorvexPlatform::setStringForKey("refused_downloads", "{\"" + engine::md5(name.data(), name.size()) +
                                                             "\":" + std::to_string(getTime()) + "}");
    RefusedDownloads* const refused = RefusedDownloads::getInstance();
    EXPECT_TRUE(refused->contains(name, hour));
    clock.advance(1h);
    EXPECT_FALSE(refused->contains(name, hour));
    EXPECT_TRUE(refused->contains(name));

    // The second refusal of the name outweighs the hour asked for: it still waits after 23 hours
    // and is free after 24.
    refused->add("another one");
    refused->add(name);
    clock.advance(23h);
    EXPECT_TRUE(refused->contains(name, hour)) << "for the second time";
    EXPECT_FALSE(refused->contains("another one", hour));
    clock.advance(1h);
    EXPECT_FALSE(refused->contains(name));
}
