/*
 * Checks the lookups that lead from an ad type's code to its name, show type and network, and from
 * names back to types. A name that is not found gives an empty optional, not the unknown type.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

#include <gtest/gtest.h>

namespace ad {
namespace {

TEST(AdTypeTest, EveryNamedTypeIsFoundByItsName) {
    int count = 0;
    for (int code = 0; code < 1000; code++) {
        const auto type = static_cast<AdType>(code);
        if (const std::string name = getAdTypeName(type); !name.empty()) {
            EXPECT_EQ(findAdType(name), type) << name;
            count++;
        }
    }
    // Fails when a named type is added or loses its name, which the round trip above would let
    // pass.
    EXPECT_EQ(count, 46);
    EXPECT_EQ(findAdType("AdType_Unknown"), AdType_Unknown);
    for (const char* const name :
         {"", "AdType_video_Admob", "AdType_Video_Applovin_Bid", "AdType_Banner_Unity"})
        EXPECT_EQ(findAdType(name), std::nullopt) << name;
}

TEST(AdTypeTest, TypesAreClassified) {
    struct Expected {
        int type;
        const char* word;
        int network;
        bool isBidder = false;
    };
    // The network does not follow from the code's last digits: 109 and 403 share network 9, and
    // 119 belongs to 0 while 120 belongs to 20.
    for (const Expected& expected : {
             Expected{100, "inter", 0},
             {109, "inter", 9, true},
             {119, "inter", 0},
             {120, "inter", 20, true},
             {206, "inter", 999},
             {310, "video", 12},
             {403, "banner", 9, true},
             {500, "inter", 0},
             // These lie between types, but are none.
             {101, "unknown", 999},
             {409, "unknown", 999},
         }) {
        const auto type = static_cast<AdType>(expected.type);
        EXPECT_EQ(getAdshowTypeString(type), expected.word) << expected.type;
        EXPECT_EQ(getAdPlatform(type), expected.network) << expected.type;
        EXPECT_EQ(isAdBidder(type), expected.isBidder) << expected.type;
    }
    EXPECT_TRUE(isAdTypeIntersitialAd(AdType_Interstitial_Admob));
    // False does not mean that the type is no interstitial.
    EXPECT_FALSE(isAdTypeIntersitialAd(AdType_Interstitial_Unity));
}

TEST(AdTypeTest, ConfigurationFilesNameShowTypesInCapitals) {
    EXPECT_EQ(findAdShowType("VIDEO"), AdShowType::video);
    EXPECT_EQ(findAdShowType("Unknown"), AdShowType::unknown);
    // The lookup is exact, so the lower-case word that getAdshowTypeString gives for a type does
    // not work here.
    EXPECT_EQ(findAdShowType("banner"), std::nullopt);
}

}  // namespace
}  // namespace ad
