/*
 * Predicts a likelihood for each level, smooths the curve and passes it to FloorSearch, which
 * chooses among the sets of ADSAIterator or makes splits, depending on the run type. create() only
 * queues the reading of the model, so a call that finds none, because it isn't read yet or could
 * not be used, returns the levels of reportError. predict() stores its inputs for the reports even
 * if it then fails.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoReleaseCandidate.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/files/FileUtils.h"
#include "engine/schedule/TaskPool.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/FloorSearch.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

constexpr const char* errorEvent = "Algorithm_Error_RC";
constexpr float highestPrice = 100;
constexpr int setSize = 7;
constexpr int mostSets = 1000;
constexpr int splitDepth = 3;

/// How the levels are searched for.
enum RunType { setsWithGaps = 1, allSets = 2 };

/// Smooths a prediction: a likelihood that is above that of the level before it is replaced by the line
/// between its neighbours.
std::vector<double> smooth(const std::vector<double>& likelihoods) {
    // There must be at least one likelihood, which getPreloadFloors checks before the call.
    std::vector<double> smoothed = likelihoods;
    size_t lastKept = 0;
    for (size_t level = 1; level < likelihoods.size(); level++) {
        // Levels that rise are left for later, until one that doesn't rise ends the line. In {0.9,
        // 0.5, 0.6, 0.3}, the 0.6 is skipped, and the line from 0.5 to 0.3 puts 0.4 in its place.
        if (likelihoods[level] > likelihoods[level - 1])
            continue;
        const double step =
            (likelihoods[level] - likelihoods[lastKept]) / static_cast<double>(level - lastKept);
        for (size_t i = lastKept + 1; i < level; i++)
            smoothed[i] = likelihoods[lastKept] + step * static_cast<double>(i - lastKept);
        lastKept = level;
    }
    // A rise at the end has no right neighbour to draw a line to, so it is flattened: {0.9, 0.5,
    // 0.6} ends with 0.5 twice.
    std::fill(smoothed.begin() + static_cast<ptrdiff_t>(lastKept), smoothed.end(), likelihoods[lastKept]);
    return smoothed;
}

}  // namespace

std::shared_ptr<AlgoReleaseCandidate> AlgoReleaseCandidate::create(AdShowType showType,
                                                                   const std::string& poolName) {
    // The reading starts here and not in the constructor, because shared_from_this() works only
    // once a shared_ptr owns the object. The constructor is private, which rules out
    // std::make_shared.
    const std::shared_ptr<AlgoReleaseCandidate> algorithm(new AlgoReleaseCandidate(showType, poolName));
    algorithm->reloadModel();
    return algorithm;
}

AlgoReleaseCandidate::AlgoReleaseCandidate(AdShowType showType, const std::string& poolName)
    : AlgoBase(showType, poolName) {
    const auto parameters = StrategyConfigUtils::getInstance()->getAlgoRCParas(poolName, showType);
    averageEcpm_ = parameters.averageEcpm;
    lowestPrice_ = parameters.lowestPrice;
    runType_ = AdConfig::_dyPricingAlgoRunType;
    // The reports get zeros until the first prediction.
    features_.resize(std::tuple_size_v<FloorModel::Features>);
}

void AlgoReleaseCandidate::reloadModel() {
    // Floors are computed on the same queue, so the model isn't replaced during a prediction.
    engine::TaskPool::getInstance()->enqueue(engine::TaskPool::Queue::Other,
                                             [self = shared_from_this()] { self->loadModel(); });
}

void AlgoReleaseCandidate::loadModel() {
    const std::string name = "xgb_" + getAdshowTypeString(showType_) + '_' + poolName_ + ".txt";
    const std::vector<std::string> paths = StrategyConfigUtils::getInstance()->getConfigPaths(name);
    if (paths.empty()) {
        modelError_ = "there is no model";
        torvex::logErrorOnce("The price model \"{}\" is missing.", name);
    }
    // The old model is dropped first, so it doesn't stay in use if none of the files can be read.
    model_ = nullptr;
    // The paths are tried in order, and the first model that can be read is used. If none can,
    // modelError_ keeps the last reason, which predict() gives for later failures.
    for (const std::string& path : paths) {
        model_ = FloorModel::read(engine::FileUtils::getInstance()->getStringFromFile(path), &modelError_);
        if (model_)
            return;
        torvex::logErrorOnce("The price model \"{}\" is not used: {}", path, modelError_);
    }
    reportError(errorEvent, modelError_, 0);
}

std::vector<int> AlgoReleaseCandidate::getPreloadFloors(const FloorInput& input) {
    const std::vector<float>& prices = StrategyConfigUtils::getInstance()->getPriceVector(poolName_);
    // The configured minimum is rounded down, so a minimum at 3.7 still allows level 3. The price
    // of the loaded ad goes to a near level instead, and the higher of the two counts.
    const int lowest = std::max(static_cast<int>(priceToLevel(prices, lowestPrice_)),
                                roundLevel(priceToLevel(prices, input.price)));
    const int highest = roundLevel(priceToLevel(prices, highestPrice));
    // This happens, for example, if the loaded ad's level is above that of highestPrice.
    if (highest < lowest)
        return reportError(errorEvent, "xMax less than xMin!", input.price);

    std::string error;
    const std::vector<double> likelihoods = predict(input, prices.size(), &error);
    if (likelihoods.empty())
        return reportError(errorEvent, error, input.price);

    const FloorSearch search(prices, smooth(likelihoods), lowest, highest);
    if (runType_ == setsWithGaps || runType_ == allSets) {
        // The sets of ADSAIterator are distinct and inside the range already. Only the splits,
        // which any other run type uses, have to go through _genValidResult.
        const auto neighbours =
            runType_ == allSets ? ADSAIterator::Neighbours::allow : ADSAIterator::Neighbours::avoid;
        return search.bestSet(ADSAIterator(lowest, highest, setSize, mostSets, neighbours));
    }
    std::vector<int> floors = search.bestSplits(splitDepth);
    _genValidResult(floors, lowest, highest);
    return floors;
}

std::vector<double> AlgoReleaseCandidate::predict(const FloorInput& input, size_t levels,
                                                  std::string* error) {
    FloorModel::Features features = describe(input);
    features.front() = std::log(averageEcpm_);
    std::vector<FloorModel::Features> rows;
    // The rows differ only in the last feature, the level, so one call of the model gives the
    // whole curve.
    for (size_t level = 0; level < levels; level++) {
        features.back() = static_cast<float>(level);
        rows.push_back(features);
    }
    // This comes before the checks, so that the reports show the current inputs even if there is
    // no model. The level in them is the highest one.
    features_.assign(features.begin(), features.end());
    // The reports also say whether the player allows tracking, which cannot be forbidden here.
    features_.push_back(1);

    // Two levels are the least, because the first takes its likelihood from the second below.
    if (!model_ || levels < 2) {
        *error = model_ ? "the pool has fewer than two prices" : modelError_;
        return {};
    }
    std::vector<double> likelihoods;
    if (!model_->predict(rows, &likelihoods, error))
        return {};
    const auto isFinite = [](double likelihood) { return std::isfinite(likelihood); };
    // A NaN compares as false with everything, so smooth() would keep it and spread it along its
    // lines.
    if (!std::all_of(likelihoods.begin(), likelihoods.end(), isFinite)) {
        *error = "the model predicts no numbers";
        return {};
    }
    // The models were not trained for the lowest level.
    likelihoods[0] = likelihoods[1];
    return likelihoods;
}

float AlgoReleaseCandidate::priceToLevel(const std::vector<float>& prices, float price) {
    // The two early returns make sure that the search below finds a price with another one before
    // it.
    if (prices.empty() || price <= prices.front())
        return 0;
    const auto last = static_cast<float>(prices.size() - 1);
    if (price >= prices.back())
        return last;
    const auto above = std::lower_bound(prices.begin(), prices.end(), price);
    const float below = *std::prev(above);
    // Among {1, 2, 4}, a price of 3 is halfway between levels 1 and 2, which gives 1.5. `below` is
    // less than the price and `*above` is not, so the divisor is positive even if prices repeat.
    return static_cast<float>(above - prices.begin() - 1) + (price - below) / (*above - below);
}

int AlgoReleaseCandidate::roundLevel(float level) {
    constexpr float nearMiddle = 0.1f;
    // Away from the middle the usual rounding applies: 3.3 gives 3 and 3.7 gives 4.
    if (std::abs(level - std::floor(level) - 0.5f) >= nearMiddle)
        return static_cast<int>(std::round(level));
    const int rounded = static_cast<int>(std::floor(level + 0.5f));
    return rounded % 2 == 0 ? rounded : static_cast<int>(level - 0.5f);
}

}  // namespace ad
