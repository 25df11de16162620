/*
 * Gives sets of levels one at a time, either by stepping through all combinations or by drawing
 * samples. The constructor counts the sets and picks the mode, and getNextVector counts remaining_
 * down to 0. Both modes choose from values_, and the gaps are added only at the end.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/ADSAIterator.h"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <numeric>

namespace ad {
namespace {

/// Returns how many sets of `chosen` elements `count` elements have, or `limit` if there are more.
int countSets(int count, int chosen, int limit) {
    int64_t sets = 1;
    const int steps = std::min(chosen, count - chosen);
    // Each division is exact, because sets is a binomial coefficient after each step: 3 of 5 takes
    // two steps, 4 and then 4 * 5 / 2 = 10. Stopping at the limit keeps the product small.
    for (int i = 1; i <= steps && sets < limit; i++)
        sets = sets * (count - steps + i) / i;
    return static_cast<int>(std::min<int64_t>(sets, limit));
}

}  // namespace

ADSAIterator::ADSAIterator(int lowest, int highest, int setSize, int maximumSets, Neighbours neighbours)
    : setSize_(std::min(setSize, std::max(highest - lowest + 1, 0))) {
    const int levels = highest - lowest + 1;
    gap_ = neighbours == Neighbours::avoid && levels >= 2 * setSize - 1 ? 1 : 0;
    // A shorter range makes room for the gaps. Three of the levels 0 to 4 are taken from 0 to 2,
    // and {0, 1, 2} becomes {0, 2, 4}.
    const int highestValue = highest - gap_ * (setSize - 1);
    values_.resize(std::max(highestValue - lowest + 1, 0));
    std::iota(values_.begin(), values_.end(), lowest);
    if (levels > setSize)
        remaining_ = countSets(static_cast<int>(values_.size()), setSize, maximumSets);
    isRandom_ = remaining_ == maximumSets;
    // Random sets leave out the highest level, unless they have gaps.
    if (isRandom_ && gap_ == 0 && levels > setSize)
        values_.pop_back();
    positions_.resize(setSize_);
    std::iota(positions_.begin(), positions_.end(), 0);
}

std::vector<int> ADSAIterator::getNextVector() {
    std::vector<int> levels;
    if (!hasNext())
        return levels;
    remaining_--;
    if (isRandom_) {
        // std::sample keeps the order of the values here, so the set is ascending. The same set
        // may come up again.
        std::sample(values_.begin(), values_.end(), std::back_inserter(levels), setSize_, random_);
    } else {
        for (const int position : positions_)
            levels.push_back(values_[position]);
        if (remaining_ > 0)
            advance();
    }
    for (int i = 0; i < setSize_; i++)
        levels[i] += i * gap_;
    return levels;
}

void ADSAIterator::advance() {
    const int count = static_cast<int>(values_.size());
    int i = setSize_ - 1;
    // Skips the positions that are as far right as they can be. With 5 values, {0, 3, 4} becomes
    // {1, 2, 3}. The last combination has no successor, so the caller checks remaining_ first.
    while (positions_[i] == count - setSize_ + i)
        i--;
    std::iota(positions_.begin() + i, positions_.end(), positions_[i] + 1);
}

}  // namespace ad
