#pragma once

#include <random>
#include <vector>

namespace ad {

/// Goes through sets of price levels from `lowest` to `highest`. If there are no more than `maximumSets`, it
/// gives each one once, in lexicographic order. Otherwise it gives as many at random.
class ADSAIterator {
public:
    enum class Neighbours {
        avoid,  ///< leaves out sets with two adjacent levels, unless the range is too short for that
        allow
    };

    /// `setSize` is the number of levels in a set. A range with fewer levels gives one set with all of them.
    ADSAIterator(int lowest, int highest, int setSize, int maximumSets, Neighbours neighbours);

    bool hasNext() const { return remaining_ > 0; }
    /// Returns the next set, in ascending order. It is empty if there is none left.
    std::vector<int> getNextVector();

private:
    /// Moves positions_ to the next combination.
    void advance();

    const int setSize_;
    int remaining_ = 1;
    bool isRandom_ = false;
    int gap_ = 0;              ///< added to each level once more than to the one before it
    std::vector<int> values_;  ///< what the sets are taken from, before the gaps are added
    std::vector<int> positions_;
    std::minstd_rand random_{std::random_device()()};
};

}  // namespace ad
