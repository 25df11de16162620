#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/AdSource/AdSource.h"

namespace adsource {

// These read the referrers of Google Play and Facebook: the text of the link that led to the install. Anybody
// can write such a link, so it may hold any bytes.

/// How a deep link of a Facebook ad begins.
inline constexpr const char* facebookDeepLinkPrefix = "orvgame://fb.com";

/// Returns what stands between the first "`name`=" and the next "&". The name may be the end of a longer one.
/// Nothing is decoded.
std::string readUrlParam(const std::string& text, const std::string& name);

/// Returns the channel that a referrer of Google Play names, or "" if it names none.
std::string parseGoogleReferrerBoradcast(const std::string& referrer);

/// Reads a deep link of a Facebook ad into `source`. Any other referrer changes nothing.
void parseFacebookApiReferrer(const std::string& referrer, AdSource* source);

}  // namespace adsource
