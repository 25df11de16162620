#pragma once

#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/ADSAIterator.h"

namespace ad {

/// Searches for the price levels that promise the highest revenue when they are tried from the highest to the
/// lowest.
class FloorSearch {
public:
    /// `prices` and `fill` have one value for each level: its price, and how likely an ad loads at it. The
    /// levels from `lowest` to `highest` must exist in both.
    FloorSearch(const std::vector<float>& prices, std::vector<double> fill, int lowest, int highest);

    /// Returns the best of the sets. Returns none if there are no levels to choose from.
    std::vector<int> bestSet(ADSAIterator sets) const;
    /// Splits the range at its best level, and both halves again, `depth` times. Returns the levels in
    /// ascending order; they may repeat.
    std::vector<int> bestSplits(int depth) const;

private:
    double revenue(const std::vector<int>& levels, int lowest, int highest) const;
    void split(int lowest, int highest, int depth, std::vector<int>* levels) const;

    const std::vector<float>& prices_;
    const std::vector<double> fill_;
    const int lowest_;
    const int highest_;
};

}  // namespace ad
