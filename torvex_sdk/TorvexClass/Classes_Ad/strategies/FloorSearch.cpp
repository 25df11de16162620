/*
 * Picks the price levels to try by the revenue they promise, either among given sets or by
 * splitting the range again and again. Both ways rate candidates with revenue(), and the first of
 * equal candidates wins.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/FloorSearch.h"

#include <limits>
#include <utility>

namespace ad {

FloorSearch::FloorSearch(const std::vector<float>& prices, std::vector<double> fill, int lowest, int highest)
    : prices_(prices), fill_(std::move(fill)), lowest_(lowest), highest_(highest) {}

// Each price counts for the share of ads that load at its level but not at the next, so `levels`
// must ascend. With prices 1, 2, 4 and fill 0.9, 0.5, 0.2, the set {1} in the range 0 to 2 gives 1
// * 0.4 + 2 * 0.3 = 1.0.
double FloorSearch::revenue(const std::vector<int>& levels, int lowest, int highest) const {
    double sum = 0;
    int below = lowest;
    for (const int level : levels) {
        sum += prices_[below] * (fill_[below] - fill_[level]);
        below = level;
    }
    return sum + prices_[below] * (fill_[below] - fill_[highest]);
}

std::vector<int> FloorSearch::bestSet(ADSAIterator sets) const {
    std::vector<int> best;
    double bestRevenue = -std::numeric_limits<double>::max();
    while (sets.hasNext()) {
        const std::vector<int> levels = sets.getNextVector();
        // An empty set would still get a revenue and could win, though it names no level to try.
        if (levels.empty())
            continue;
        const double promised = revenue(levels, lowest_, highest_);
        if (promised > bestRevenue) {
            bestRevenue = promised;
            best = levels;
        }
    }
    return best;
}

std::vector<int> FloorSearch::bestSplits(int depth) const {
    std::vector<int> levels;
    split(lowest_, highest_, depth, &levels);
    return levels;
}

void FloorSearch::split(int lowest, int highest, int depth, std::vector<int>* levels) const {
    if (depth == 0)
        return;
    int best = lowest;
    double bestRevenue = -std::numeric_limits<double>::max();
    for (int level = lowest; level <= highest; level++) {
        const double promised = revenue({level}, lowest, highest);
        if (promised > bestRevenue) {
            bestRevenue = promised;
            best = level;
        }
    }
    // Both parts keep `best` as a bound, so it may be chosen again. Adding it between the two
    // calls keeps the list ascending; depth 2 gives 1 + 2 = 3 levels.
    split(lowest, best, depth - 1, levels);
    levels->push_back(best);
    split(best, highest, depth - 1, levels);
}

}  // namespace ad
