#pragma once

#include <memory>

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoBase.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/FloorModel.h"

namespace ad {

/// Chooses the price levels with a downloaded model, which predicts how likely an ad loads at each level for
/// this player.
class AlgoReleaseCandidate : public AlgoBase, public std::enable_shared_from_this<AlgoReleaseCandidate> {
public:
    /// Starts to read the model on a task thread.
    static std::shared_ptr<AlgoReleaseCandidate> create(AdShowType showType, const std::string& poolName);

    std::vector<int> getPreloadFloors(const FloorInput& input) override;
    void reloadModel() override;

    /// Returns the position of `price` among `prices`, which may lie between two levels. It is 0 or the last
    /// level for a price outside, and 0 if there are no prices.
    static float priceToLevel(const std::vector<float>& prices, float price);
    /// Rounds to the nearest level, but to an even one from near the middle between two.
    static int roundLevel(float level);

private:
    AlgoReleaseCandidate(AdShowType showType, const std::string& poolName);

    void loadModel();
    /// Returns how likely an ad loads at each price level. Returns none and stores the reason in `error` if
    /// the prediction fails.
    std::vector<double> predict(const FloorInput& input, size_t levels, std::string* error);

    float averageEcpm_ = 0;
    float lowestPrice_ = 0;  ///< below this no ad is worth loading
    // Used on the task thread only.
    std::unique_ptr<FloorModel> model_;
    std::string modelError_;
};

}  // namespace ad
