#pragma once

#include <functional>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// Returns whether a condition for showing ads holds now.
using AdChecker = std::function<bool()>;

/// The conditions under which a placement may show ads.
class AdCheckChain {
public:
    /// Makes a chain without conditions, which always holds.
    AdCheckChain() = default;
    /// Makes the chain that the configuration describes: the player must have come far enough and, for an
    /// interstitial, have seen none for a while. `ctrl` is what it says about the placement. `showGap` is the
    /// least number of seconds between two interstitials at those placements that set none of their own.
    AdCheckChain(AdShowType showType, const nlohmann::json& ctrl, int showGap);

    /// Adds a condition, unless the function is empty. It is asked only if all those before it hold. `name`
    /// stands for it in the log. Returns the chain.
    AdCheckChain& addChecker(const AdChecker& checker, const std::string& name = "of the game");

    /// Returns whether all conditions hold.
    bool check() const { return !findUnmet(); }
    /// Returns the name of the first condition that does not hold, such as "level": 5, or null if all hold.
    /// It lives as long as the chain.
    const std::string* findUnmet() const;

private:
    struct Condition {
        AdChecker holds;
        std::string name;
    };

    std::vector<Condition> conditions_;
};

}  // namespace ad
