#pragma once

#include <functional>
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

    /// Adds a condition, unless the function is empty. It is asked only if all those before it hold. Returns
    /// the chain.
    AdCheckChain& addChecker(const AdChecker& checker);

    /// Returns whether all conditions hold.
    bool check() const;

private:
    std::vector<AdChecker> checkers_;
};

}  // namespace ad
