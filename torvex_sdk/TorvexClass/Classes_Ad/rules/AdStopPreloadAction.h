#pragma once

#include <set>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

class SettingsNode;

namespace ad {

/// Keeps single ad units, ad types or show types from being loaded.
class AdStopPreloadAction {
public:
    explicit AdStopPreloadAction(const SettingsNode& config);

    bool isStopPreload(AdShowType showType, AdType adType, const std::string& adId) const;

private:
    std::set<std::string> adIds_;
    std::set<AdType> adTypes_;
    std::set<AdShowType> showTypes_;
};

}  // namespace ad
