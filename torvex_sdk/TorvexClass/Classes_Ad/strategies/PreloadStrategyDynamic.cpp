/*
 * Runs the dynamic strategy: an algorithm proposes price levels, which start() stores in floors_
 * as positions in adKeys_, and each reported result moves position_ among them. The counters carry
 * results from run to run and into the next launch, where the algorithm gets them as input.
 * saveDataBeforeStart() must come before start(), so that the current run is already counted.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyDynamic.h"

#include <algorithm>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoDataCollection.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoReleaseCandidate.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

// A run ends after this many results, even if more floors are left.
constexpr int mostResults = 3;

// Without an algorithm start() finds no floors, which is how the house pool loads nothing. Video
// pools collect data whatever pricing is configured.
std::shared_ptr<AlgoBase> chooseAlgorithm(AdShowType showType, const std::string& poolName) {
    if (poolName == PreloadStrategyDynamic::houseAdPool)
        return nullptr;
    if (showType != AdShowType::video && AdConfig::_dyPricingAlgorithm == AdConfig::modelPricing)
        return AlgoReleaseCandidate::create(showType, poolName);
    return std::make_shared<AlgoDataCollection>(showType, poolName);
}

/// Names the counters of a pool: "admob_1".
std::string counterSuffix(AdShowType showType, const std::string& poolName) {
    return poolName + '_' + std::to_string(static_cast<int>(showType));
}

}  // namespace

// The key joins both parts, as in "ps_preload_count_admob_1", so each pool and show type counts
// for itself. `missing` is the value to use when nothing is stored yet.
PreloadStrategyDynamic::Counter::Counter(const char* name, const std::string& pool, int missing)
    : key_(std::string(name) + '_' + pool),
      value_(engine::SettingsStore::getInstance()->getIntegerForKey(key_.c_str(), missing)) {}

void PreloadStrategyDynamic::Counter::set(int value) {
    value_ = value;
    engine::SettingsStore::getInstance()->setIntegerForKey(key_.c_str(), value);
}

PreloadStrategyDynamic::PreloadStrategyDynamic(AdShowType showType, const std::string& poolName,
                                               std::vector<std::string> adKeys)
    : showType_(showType),
      adKeys_(std::move(adKeys)),
      algorithm_(chooseAlgorithm(showType, poolName)),
      preloads_("ps_preload_count", counterSuffix(showType, poolName)),
      successes_("ps_preload_success_count", counterSuffix(showType, poolName)),
      failures_("ps_preload_fail_count", counterSuffix(showType, poolName)),
      maxSuccessIndex_("ps_max_preload_success_idx", counterSuffix(showType, poolName)),
      lastMaxFilled_("ps_last_max_filled_price_key", counterSuffix(showType, poolName), -1),
      lastMinUnfilled_("ps_last_min_unfilled_price_key", counterSuffix(showType, poolName), -1) {
    // Floors are price levels and also positions in adKeys_, so both lists should have the same
    // length. A difference is only logged; start() fits the floors to the units.
    const size_t prices = StrategyConfigUtils::getInstance()->getPriceVector(poolName).size();
    if (algorithm_ && prices != adKeys_.size())
        torvex::logErrorOnce("The ad pool \"{}\" ({}) has {} units, but there are {} prices for them.",
                             poolName, getAdshowTypeString(showType), adKeys_.size(), prices);
}

void PreloadStrategyDynamic::saveDataBeforeStart() {
    runsThisSession_++;
    preloads_.set(preloads_.get() + 1);
}

// The algorithm gets the best level of the previous run in lastMaxFilled, so the two counters of
// the last run may only be cleared after it has answered.
void PreloadStrategyDynamic::start(float price) {
    price_ = price;
    results_ = 0;
    tried_.clear();
    floors_.clear();
    if (algorithm_)
        floors_ = algorithm_->getPreloadFloors({.price = price,
                                                .runsThisSession = runsThisSession_,
                                                .preloads = preloads_.get(),
                                                .successes = successes_.get(),
                                                .failures = failures_.get(),
                                                .maxSuccessIndex = maxSuccessIndex_.get(),
                                                .lastMaxFilled = lastMaxFilled_.get()});
    // The pool may have fewer units than there are price levels.
    if (!floors_.empty())
        AlgoBase::_genValidResult(floors_, 0, static_cast<int>(adKeys_.size()) - 1);
    hasCurrentAdKey_ = !floors_.empty();
    if (!hasCurrentAdKey_)
        return;
    // This may run on a task thread, so the update is handed to the main thread. It captures
    // copies instead of `this`, and so does not depend on the strategy still being there. The last
    // floor is the highest, as they ascend.
    engine::performOnMainThread([showType = showType_, floor = floors_.back()] {
        StrategyConfigUtils::getInstance()->updateMaxFloor(showType, floor);
    });
    position_ = AlgoBase::getStartIndex(static_cast<int>(floors_.size()));
    // clear() leaves the stored values alone. If nothing loads in this run, the next launch still
    // reads the best level of an earlier one.
    lastMaxFilled_.clear(-1);
    lastMinUnfilled_.clear(-1);
}

std::string PreloadStrategyDynamic::getCurrentAdKey() {
    // Each call adds to the report, so asking twice for the same unit would list it twice.
    tried_.push_back(floors_[position_]);
    return adKeys_[floors_[position_]];
}

void PreloadStrategyDynamic::onAdPreloadSuccess() {
    const int index = floors_[position_];
    // After the clearing in start() the value is -1, so the first success is always stored, and
    // later ones only if they are higher. maxSuccessIndex_ is not cleared and keeps the highest
    // position over all runs.
    if (index > lastMaxFilled_.get())
        lastMaxFilled_.set(index);
    successes_.set(successes_.get() + 1);
    if (index > maxSuccessIndex_.get())
        maxSuccessIndex_.set(index);
    step(true);
}

void PreloadStrategyDynamic::onAdPreloadFailed() {
    const int index = floors_[position_];
    // Here -1 means that no unit has failed yet. It has to be tested by itself, because no index
    // is below it.
    if (lastMinUnfilled_.get() == -1 || index < lastMinUnfilled_.get())
        lastMinUnfilled_.set(index);
    failures_.set(failures_.get() + 1);
    step(false);
}

void PreloadStrategyDynamic::step(bool loaded) {
    const int count = static_cast<int>(floors_.size());
    results_++;
    // With two floors the run ends after two results, with five after three.
    hasCurrentAdKey_ = results_ < std::min(mostResults, count);
    if (!hasCurrentAdKey_)
        return;
    const int next = loaded ? AlgoBase::getNextIndexWithSuccess(position_, count)
                            : AlgoBase::getNextIndexWithFailure(position_, count);
    // Where there are few levels, the next one may be the same again.
    hasCurrentAdKey_ = next >= 0 && next != position_;
    // A negative `next` ends the run, but position_ stays a valid index.
    position_ = std::max(next, 0);
}

// `firstList` holds the floors that were proposed, `secondList` those whose units were really
// handed out, in that order.
void PreloadStrategyDynamic::makeRequestEndInfo(RequestInfo& info) const {
    info.price = price_;
    info.firstValue = lastMaxFilled_.get();
    info.firstList = floors_;
    info.secondList = tried_;
    info.secondValue = algorithm_ ? algorithm_->getRunType() : AlgoBase::defaultRunType;
    if (algorithm_)
        info.features = algorithm_->getFeaturesVector();
}

void PreloadStrategyDynamic::reloadModel() {
    if (algorithm_)
        algorithm_->reloadModel();
}

}  // namespace ad
