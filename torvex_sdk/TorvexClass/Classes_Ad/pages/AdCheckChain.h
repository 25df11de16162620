#pragma once

#include <cstdint>
#include <optional>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// The conditions under which a placement may show ads. One that the configuration leaves out always holds.
class AdCheckChain {
public:
    /// `ctrl` is what the configuration says about the placement. `showGap` is the least number of seconds
    /// between two interstitials at those placements that set none of their own.
    AdCheckChain(AdShowType showType, const nlohmann::json& ctrl, int showGap);

    /// Returns whether the player has come far enough and, for an interstitial, has seen none for a while.
    bool check() const;

private:
    std::optional<int> minLevel_;
    std::optional<int> minDay_;  ///< 1 is the day of the first launch
    std::optional<int64_t> minGapMs_;
};

}  // namespace ad
