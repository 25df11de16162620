#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace ad {

/// The place on the screen that an ad takes.
enum class AdShowType : int32_t {
    banner = 0,
    interstitial = 1,
    video = 2,  ///< the player watches it for a reward
    unknown = 999,
};

/// The kind of an ad unit: its network and the form in which it is shown. The Java side, the configuration
/// files and the reports use the numbers. "Bid" stands for units that take part in server-side bidding.
enum AdType : int32_t {
    AdType_Interstitial_Admob = 100,
    AdType_Interstitial_Chartboost_Bid = 102,
    AdType_Interstitial_Applovin = 103,
    AdType_Interstitial_Vungle = 104,
    AdType_Interstitial_Unity = 105,
    AdType_Interstitial_IronSource = 107,
    AdType_Interstitial_Facebook_Bid = 109,
    AdType_Interstitial_Pangle = 111,
    AdType_Interstitial_Pangle_Bid = 112,
    AdType_Interstitial_Amazon_Bid = 113,
    AdType_Interstitial_Admob_Bid = 114,
    AdType_Interstitial_Inmobi_Bid = 115,
    AdType_Interstitial_Fyber = 116,
    AdType_Interstitial_Verve = 117,
    AdType_Interstitial_Bigo_Bid = 118,
    AdType_Interstitial_Admob_bidding_bind = 119,
    AdType_Interstitial_Applovin_Bid = 120,

    /// The maker's own ads for its other games.
    AdType_Native_Torvex = 206,

    AdType_Video_Admob = 300,
    AdType_Video_Chartboost_Bid = 302,
    AdType_Video_Vungle = 304,
    AdType_Video_Unity = 305,
    AdType_Video_IronSource = 307,
    AdType_Video_Facebook_Bid = 309,
    AdType_Video_Pangle = 310,
    AdType_Video_Pangle_Bid = 311,
    AdType_Video_Admob_Bid = 314,
    AdType_Video_Inmobi_Bid = 315,
    AdType_Video_Fyber = 316,
    AdType_Video_Verve = 317,
    AdType_Video_Bigo_Bid = 318,
    AdType_Video_Admob_bidding_bind = 319,
    AdType_Video_Applovin_Bid = 320,

    AdType_Banner_Admob = 400,
    AdType_Banner_Chartboost_Bid = 402,
    AdType_Banner_Facebook_Bid = 403,
    AdType_Banner_Smaato = 405,
    AdType_Banner_Pangle = 407,
    AdType_Banner_Pangle_Bid = 408,
    AdType_Banner_Amazon_Bid = 413,
    AdType_Banner_Admob_Bid = 414,
    AdType_Banner_Inmobi_Bid = 415,
    AdType_Banner_Fyber = 416,
    AdType_Banner_Verve = 417,
    AdType_Banner_Bigo_Bid = 418,
    AdType_Banner_Admob_bidding_bind = 419,
    AdType_Banner_Applovin_Bid = 420,

    /// Shown while the app opens.
    AdType_AppOpenAds_Admob = 500,

    AdType_Unknown = 999,
};

// Any function here may be given a number that has no name above. Such a type counts as unknown.

/// Returns the type that configuration files call by this name, such as "AdType_Video_Admob". Returns nullopt
/// if there is none; AdType_Unknown has a name of its own. The types of AppLovin's bidding have no name.
std::optional<AdType> findAdType(std::string_view name);
/// Returns the name that findAdType() knows, or "".
std::string getAdTypeName(AdType type);

/// Returns the show type that configuration files call by this name: "BANNER", "INTERSTITIAL", "VIDEO" or
/// "Unknown". Returns nullopt for any other text.
std::optional<AdShowType> findAdShowType(std::string_view name);
/// Returns the word for logs and reports: "banner", "inter", "video" or "unknown".
std::string getAdshowTypeString(AdShowType showType);

AdShowType getAdShowTypeByAdType(AdType type);
/// Returns the number that the reports use for the type's network, or 999 if it has none.
int getAdPlatform(AdType type);
/// Return whether the type's network is AdMob or Facebook.
bool isAdTypeAdmobAd(AdType type);
bool isAdTypeFacebookAd(AdType type);
/// Returns whether the type's show type is that of banners.
bool isAdTypeBannerAd(AdType type);
/// Returns whether units of this type bid for each ad.
bool isAdBidder(AdType type);

bool isAdTypePangleAd(AdType type);
bool isAdTypeVideoAd(AdType type);
/// Returns false for Unity's interstitials and for the ads that are shown while the app opens, although their
/// show type is the same.
bool isAdTypeIntersitialAd(AdType type);
/// Returns the word for the type's show type.
std::string getAdshowTypeString(AdType type);

}  // namespace ad
