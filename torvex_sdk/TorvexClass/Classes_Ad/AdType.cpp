/*
 * Answers questions about ad types and show types from two constant tables, so that a type's name,
 * show type, network and bidding are set in one place. The find functions go from a name to a type
 * and return nullopt if there is none. The others go from a type to its row through rowOf(), which
 * falls back on the last row, and the isAdType functions compare what that row holds.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

#include <algorithm>
#include <iterator>

namespace ad {
namespace {

// The networks that the functions below ask for have names here; the table gives the others as
// plain numbers.
constexpr int admob = 0;
constexpr int facebook = 9;
constexpr int pangle = 12;
// Rows of real ad types have this number too, so it does not prove that a type is unknown.
constexpr int noNetwork = 999;

// Each row should give its network: a row that ended before it would get 0, which is the number of
// admob.
struct AdTypeRow {
    AdType type;
    std::string_view name;  ///< empty if configuration files cannot name the type
    AdShowType showType;
    int network;
    bool isBidder = false;
};

constexpr AdShowType banner = AdShowType::banner;
constexpr AdShowType interstitial = AdShowType::interstitial;
constexpr AdShowType video = AdShowType::video;
constexpr bool bids = true;

// Yields two initializers, the enumerator and its spelling as text. Renaming an enumerator
// therefore also changes the name that findAdType() accepts.
#define NAMED(type) type, #type

// AdType_Unknown must stay the last row, because rowOf() takes that one for types it does not
// find. If a type had two rows, the first would win. Rows without a name are written without
// NAMED, and rows that leave out the last field are no bidders.
constexpr AdTypeRow adTypes[] = {
    {NAMED(AdType_Interstitial_Admob), interstitial, admob},
    {NAMED(AdType_Interstitial_Chartboost_Bid), interstitial, 2, bids},
    {NAMED(AdType_Interstitial_Applovin), interstitial, noNetwork},
    {NAMED(AdType_Interstitial_Vungle), interstitial, noNetwork},
    {NAMED(AdType_Interstitial_Unity), interstitial, 5},
    {NAMED(AdType_Interstitial_IronSource), interstitial, 7},
    {NAMED(AdType_Interstitial_Facebook_Bid), interstitial, facebook, bids},
    {NAMED(AdType_Interstitial_Pangle), interstitial, pangle},
    {NAMED(AdType_Interstitial_Pangle_Bid), interstitial, pangle, bids},
    {NAMED(AdType_Interstitial_Amazon_Bid), interstitial, 13, bids},
    {NAMED(AdType_Interstitial_Admob_Bid), interstitial, admob, bids},
    {NAMED(AdType_Interstitial_Inmobi_Bid), interstitial, 15, bids},
    {NAMED(AdType_Interstitial_Fyber), interstitial, 16},
    {NAMED(AdType_Interstitial_Verve), interstitial, 17},
    {NAMED(AdType_Interstitial_Bigo_Bid), interstitial, 18, bids},
    {NAMED(AdType_Interstitial_Admob_bidding_bind), interstitial, admob},
    {AdType_Interstitial_Applovin_Bid, "", interstitial, 20, bids},

    {NAMED(AdType_Native_Torvex), interstitial, noNetwork},

    {NAMED(AdType_Video_Admob), video, admob},
    {NAMED(AdType_Video_Chartboost_Bid), video, 2, bids},
    {NAMED(AdType_Video_Vungle), video, noNetwork},
    {NAMED(AdType_Video_Unity), video, 5},
    {NAMED(AdType_Video_IronSource), video, 7},
    {NAMED(AdType_Video_Facebook_Bid), video, facebook, bids},
    {NAMED(AdType_Video_Pangle), video, pangle},
    {NAMED(AdType_Video_Pangle_Bid), video, pangle, bids},
    {NAMED(AdType_Video_Admob_Bid), video, admob, bids},
    {NAMED(AdType_Video_Inmobi_Bid), video, 15, bids},
    {NAMED(AdType_Video_Fyber), video, 16},
    {NAMED(AdType_Video_Verve), video, 17},
    {NAMED(AdType_Video_Bigo_Bid), video, 18, bids},
    {NAMED(AdType_Video_Admob_bidding_bind), video, admob},
    {AdType_Video_Applovin_Bid, "", video, 20, bids},

    {NAMED(AdType_Banner_Admob), banner, admob},
    {NAMED(AdType_Banner_Chartboost_Bid), banner, 2, bids},
    {NAMED(AdType_Banner_Facebook_Bid), banner, facebook, bids},
    {NAMED(AdType_Banner_Smaato), banner, 11},
    {NAMED(AdType_Banner_Pangle), banner, pangle},
    {NAMED(AdType_Banner_Pangle_Bid), banner, pangle, bids},
    {NAMED(AdType_Banner_Amazon_Bid), banner, 13, bids},
    {NAMED(AdType_Banner_Admob_Bid), banner, admob, bids},
    {NAMED(AdType_Banner_Inmobi_Bid), banner, 15, bids},
    {NAMED(AdType_Banner_Fyber), banner, 16},
    {NAMED(AdType_Banner_Verve), banner, 17},
    {NAMED(AdType_Banner_Bigo_Bid), banner, 18, bids},
    {NAMED(AdType_Banner_Admob_bidding_bind), banner, admob},
    {AdType_Banner_Applovin_Bid, "", banner, 20, bids},

    {NAMED(AdType_AppOpenAds_Admob), interstitial, admob},
    {NAMED(AdType_Unknown), AdShowType::unknown, noNetwork},
};

#undef NAMED

/// The row of AdType_Unknown stands for every type that has none.
const AdTypeRow& rowOf(AdType type) {
    const auto* const row = std::find_if(std::begin(adTypes), std::end(adTypes),
                                         [&](const AdTypeRow& r) { return r.type == type; });
    // Thanks to this fallback, a type without a row has the unknown show type, the network 999 and
    // no bidding, and callers need no check of their own.
    return row != std::end(adTypes) ? *row : *std::prev(std::end(adTypes));
}

// The name is what findAdShowType() looks for, and the word is what getAdshowTypeString() returns.
// They differ, as in "INTERSTITIAL" and "inter", so the word cannot be used to find the type
// again.
struct AdShowTypeRow {
    AdShowType type;
    std::string_view name;
    const char* word;
};

constexpr AdShowTypeRow adShowTypes[] = {
    {AdShowType::banner, "BANNER", "banner"},
    {AdShowType::interstitial, "INTERSTITIAL", "inter"},
    {AdShowType::video, "VIDEO", "video"},
    {AdShowType::unknown, "Unknown", "unknown"},
};

}  // namespace

std::optional<AdType> findAdType(std::string_view name) {
    for (const AdTypeRow& row : adTypes) {
        // Without the check for an empty name, an empty text would match the first row that has no
        // name, AdType_Interstitial_Applovin_Bid.
        if (!name.empty() && row.name == name)
            return row.type;
    }
    return std::nullopt;
}

std::string getAdTypeName(AdType type) {
    const AdTypeRow& row = rowOf(type);
    // The row may be the fallback, so its type is compared first; otherwise a type without a row
    // would be called "AdType_Unknown". The result is empty for such a type and for a row without
    // a name.
    return row.type == type ? std::string(row.name) : std::string();
}

// Capitals matter: "BANNER" is found and "banner" is not. "Unknown" is a valid name and gives
// AdShowType::unknown, not nullopt.
std::optional<AdShowType> findAdShowType(std::string_view name) {
    for (const AdShowTypeRow& row : adShowTypes) {
        if (row.name == name)
            return row.type;
    }
    return std::nullopt;
}

std::string getAdshowTypeString(AdShowType showType) {
    for (const AdShowTypeRow& row : adShowTypes) {
        if (row.type == showType)
            return row.word;
    }
    return "unknown";
}

AdShowType getAdShowTypeByAdType(AdType type) {
    return rowOf(type).showType;
}

// Types of different show types share a number if they belong to one network: the Pangle banner,
// interstitial and video all give 12, with bidding or without.
int getAdPlatform(AdType type) {
    return rowOf(type).network;
}

bool isAdTypeAdmobAd(AdType type) {
    return getAdPlatform(type) == admob;
}

bool isAdTypeFacebookAd(AdType type) {
    return getAdPlatform(type) == facebook;
}

bool isAdTypeBannerAd(AdType type) {
    return getAdShowTypeByAdType(type) == AdShowType::banner;
}

bool isAdTypePangleAd(AdType type) {
    return getAdPlatform(type) == pangle;
}

bool isAdTypeVideoAd(AdType type) {
    return getAdShowTypeByAdType(type) == AdShowType::video;
}

// Narrower than a comparison of show types: Unity interstitials and AdMob app open ads are shown
// as interstitials, and getAdshowTypeString() calls them "inter", but here they give false.
bool isAdTypeIntersitialAd(AdType type) {
    return getAdShowTypeByAdType(type) == AdShowType::interstitial && type != AdType_Interstitial_Unity &&
           type != AdType_AppOpenAds_Admob;
}

// The table decides, not the name: the types that end in "_bidding_bind" are no bidders.
bool isAdBidder(AdType type) {
    return rowOf(type).isBidder;
}

std::string getAdshowTypeString(AdType type) {
    return getAdshowTypeString(getAdShowTypeByAdType(type));
}

}  // namespace ad
