/*
 * Picks levels without a trained model. The constructor turns the pool's configured prices into
 * rows, and getPreloadFloors takes the row for the highest level that this player's ads have
 * reached. sharesBelow places each of the pool's prices in that row, and FloorSearch receives the
 * result together with the sets from ADSAIterator. Rows and set size stay as they are after
 * construction. Without rows, each call returns the levels of reportError.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoDataCollection.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/FloorSearch.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

constexpr float highestPrice = 100;
constexpr size_t distributionSize = 12;
constexpr int mostSets = 1000;
/// How far above the best level so far a run may reach.
constexpr int levelsAhead = 5;

/// Returns the first level whose price is not below `price`, or the last one.
int priceToFloor(const std::vector<float>& prices, float price) {
    // The search stops before the last price, so a price above all of them gives the last level:
    // among {1, 2, 5}, both 3 and 9 give level 2. The prices must be ascending, and there must be
    // at least one.
    const auto level = std::lower_bound(prices.begin(), prices.end() - 1, price);
    return static_cast<int>(level - prices.begin());
}

}  // namespace

AlgoDataCollection::AlgoDataCollection(AdShowType showType, const std::string& poolName)
    : AlgoBase(showType, poolName) {
    const Json& parameters = StrategyConfigUtils::getInstance()->getAlgoDCParas(poolName, showType);
    constexpr int mostLayers = 10;
    // The size is that of a full binary tree with so many layers: 3 layers give 7 levels. The
    // clamp keeps the shift valid and the size at 1023 or less.
    setSize_ = (1 << std::clamp(jsonInt(parameters, "Max_layer"), 0, mostLayers)) - 1;
    // A row is found by its position later, not by its name, so the order of the entries matters.
    for (const auto& [name, prices] : jsonObject(parameters, "Parameters")) {
        std::vector<double> row{0};
        for (const Json& price : jsonArray(prices))
            row.push_back(jsonDouble(price));
        constexpr double aboveAll = 2.5;
        // With the 0 in front and this value at the end, ten configured prices make the 12 that
        // sharesBelow requires. A highest price of 40 adds 100.
        row.push_back(row.back() * aboveAll);
        distributions_.push_back(std::move(row));
    }
    if (setSize_ == 0)
        distributions_.clear();  // A run would have no levels.
    if (distributions_.empty())
        torvex::logErrorOnce("\"config_dc.json\" has no parameters for the ad pool \"{}\" ({}).", poolName,
                             getAdshowTypeString(showType));
}

std::vector<int> AlgoDataCollection::getPreloadFloors(const FloorInput& input) {
    std::array<float, 11> features = describe(input);
    // The first and last features, the country's value and the price level, play no part here, so
    // the reports get -1 for them.
    features.front() = features.back() = -1;
    features_.assign(features.begin(), features.end());

    const std::vector<float>& prices = StrategyConfigUtils::getInstance()->getPriceVector(poolName_);
    const int reached = input.maxSuccessIndex;
    // This must come before priceToFloor, which needs a price, and before the row is looked up.
    if (prices.empty() || reached < 0 || reached >= static_cast<int>(distributions_.size()))
        return reportError("Algorithm_Error_DC", "no parameters for this pool", input.price);

    const int lowest = priceToFloor(prices, input.price);
    const int top = priceToFloor(prices, highestPrice);
    // If level 4 was reached, a run goes up to level 9 at most. If the loaded ad is already above
    // the reached level, that limit could leave no levels to try, so only the top counts.
    const int highest = lowest > reached ? top : std::min(top, reached + levelsAhead);
    std::vector<double> fill = sharesBelow(prices, distributions_[reached]);
    // The share of ads below a price grows with the level. With the sign changed, a larger figure
    // stands for a price that more ads reach.
    for (double& share : fill)
        share = -share;
    return FloorSearch(prices, std::move(fill), lowest, highest)
        .bestSet(ADSAIterator(lowest, highest, setSize_, mostSets, ADSAIterator::Neighbours::avoid));
}

std::vector<double> AlgoDataCollection::sharesBelow(const std::vector<float>& prices,
                                                    const std::vector<double>& row) {
    std::vector<double> shares(prices.size());
    // A row of another length has no known percentages, so all shares stay 0.
    if (row.size() != distributionSize)
        return shares;
    constexpr double step = 0.1;
    for (size_t level = 0; level < prices.size(); level++) {
        const double price = prices[level];
        // The price is above the entry before `next` and not above `next` itself, so the two
        // differ and the division below is valid, even if the row repeats a price.
        const auto next = std::lower_bound(row.begin(), row.end(), price);
        if (next == row.begin())
            continue;
        if (next == row.end()) {
            shares[level] = step * (distributionSize - 1);
            continue;
        }
        const double below = *(next - 1);
        // In a row that starts with 0, 1, 2, 4, a price of 3 lies halfway between the entries 2
        // and 3. Its position is 2.5 and its share 0.25.
        const double position =
            static_cast<double>(next - row.begin() - 1) + (price - below) / (*next - below);
        shares[level] = step * position;
    }
    return shares;
}

}  // namespace ad
