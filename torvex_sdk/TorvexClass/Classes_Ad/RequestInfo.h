#pragma once

#include <string>
#include <vector>

namespace ad {

/// How one run of loading an ad pool has gone. The load strategy fills it; one that has no prices of its own
/// fills only `strategy`.
struct RequestInfo {
    float price = 0;              ///< the price from which the floors were computed
    int firstValue = 0;           ///< the index of the best unit that was loaded
    int secondValue = 0;          ///< the number of the algorithm that chose the floors
    std::string strategy;         ///< the result of each load in order: "1" for success, "0" for failure
    std::vector<int> firstList;   ///< the floors
    std::vector<int> secondList;  ///< the indexes of the units that were tried
    std::vector<float> features;  ///< the algorithm's input

    /// Returns all fields but the features as one text for reports: "1.5000;[1,2];[];11;3;4".
    std::string formatInfo2String() const;
};

/// Return the numbers as "[1,2]". Fractions have up to six significant digits.
std::string vector2String(const std::vector<int>& list);
std::string vector2String(const std::vector<float>& list);

}  // namespace ad
