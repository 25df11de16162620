#pragma once

#include <array>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// What an algorithm knows about the ad pool when it chooses the price levels of a run.
struct FloorInput {
    float price = 0;  ///< of the best ad that is loaded already
    int runsThisSession = 0;
    // These are counted over all sessions.
    int preloads = 0;
    int successes = 0;
    int failures = 0;
    int maxSuccessIndex = 0;  ///< the highest price level at which an ad has ever loaded
    int lastMaxFilled = -1;   ///< the highest one in the last run, or -1
};

/// Chooses the price levels at which the units of an ad pool are tried. Level i is the pool's i-th price in
/// ascending order.
class AlgoBase {
public:
    static constexpr int defaultRunType = 1;

    AlgoBase(AdShowType showType, const std::string& poolName);
    virtual ~AlgoBase() = default;

    /// Returns the levels in ascending order, or none if nothing is worth loading. Any thread may call this,
    /// but only one at a time.
    virtual std::vector<int> getPreloadFloors(const FloorInput& input) = 0;

    /// Return the position at which a run through `count` levels starts, and the one that follows `position`
    /// after a success or a failure. -1 ends the run.
    static int getStartIndex(int count) { return count / 2; }
    static int getNextIndexWithSuccess(int position, int count);
    static int getNextIndexWithFailure(int position, int count);

    /// Moves ascending levels into the range from `lowest` to `highest`, and makes them differ from each
    /// other. If the range has no more levels than that, they are all of it. There must be at least one.
    static void _genValidResult(std::vector<int>& floors, int lowest, int highest);

    /// Return what the last levels were computed from, for the reports.
    const std::vector<float>& getFeaturesVector() const { return features_; }
    int getRunType() const { return runType_; }

    virtual void reloadModel() {}

protected:
    /// Reports that the levels could not be computed, and returns those that are used instead.
    std::vector<int> reportError(const char* event, const std::string& error, float price) const;
    /// Returns what the models were trained with. The caller fills in the first value, which depends on the
    /// country, and the last one, the price level.
    static std::array<float, 11> describe(const FloorInput& input);

    const AdShowType showType_;
    const std::string poolName_;
    int runType_ = defaultRunType;
    std::vector<float> features_;
};

}  // namespace ad
