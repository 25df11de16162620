#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/AdSource/AdSource.h"

namespace adsource {

/// What the maker's attribution service answers.
struct S2SReply {
    /// Reads any text.
    explicit S2SReply(const std::string& text);

    /// False if the service has failed, which is worth another try.
    bool isAccepted = false;
    /// False if the reply cannot be understood. Everything below is then empty.
    bool isComplete = false;
    /// Its channel is empty if no ad is known to have brought the player.
    AdSource source;
    // How Unity Ads knows the install, apart from the source's campaign id.
    std::string unityGamerId;
    std::string unityGameId;
    int installTime = 0;  ///< in seconds since 1970
};

}  // namespace adsource
