#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoBase.h"

namespace ad {

/// Chooses the price levels by the prices that ads have reached elsewhere. "config_dc.json" has a
/// distribution for each level that a player's ads may have reached so far.
class AlgoDataCollection : public AlgoBase {
public:
    AlgoDataCollection(AdShowType showType, const std::string& poolName);

    std::vector<int> getPreloadFloors(const FloorInput& input) override;

private:
    /// Returns the share of ads below each level's price, by the distribution `row`.
    static std::vector<double> sharesBelow(const std::vector<float>& prices, const std::vector<double>& row);

    int setSize_ = 0;  ///< how many levels a run has
    /// Prices at 0%, 10% and so on. The last one, at 110%, is above all prices that were seen.
    std::vector<std::vector<double>> distributions_;
};

}  // namespace ad
