/*
 * Works through the ad keys that a strategy offers, loading one unit at a time. start() prepares
 * the strategy, on a task queue if it needs one, and preloadCurrentAd() then skips units until it
 * finds one to load. The unit's report or the time limit leads to endLoad(), which records the
 * result and goes on to the next key. When no key is left, finish() reports the run and calls
 * back.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPoolPreloader.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/WeakPtr.h"
#include "engine/schedule/Scheduler.h"
#include "engine/schedule/TaskPool.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"

namespace ad {
namespace {

// Because of this delay a run that has nothing to load also ends through the scheduler, after
// start() has returned, and counts as running until then.
constexpr float finishDelay = 0.1F;
/// A unit that stands in two pools reports only to the one that has asked last, and a network may ask for
/// more time and then never answer. The pool goes on after this time.
constexpr float longestLoad = 300;

}  // namespace

AdPoolPreloader::AdPoolPreloader(AdShowType showType, const std::string& poolName,
                                 std::shared_ptr<PreloadStrategy> strategy)
    : showType_(showType), poolName_(poolName), strategy_(std::move(strategy)) {}

void AdPoolPreloader::start(float price, FinishCallback onFinish, std::function<void()> onUnitReady) {
    if (running_ || !strategy_)
        return;
    // This is set before the strategy starts, so a second start() is refused even while the
    // strategy is still working on the task queue.
    running_ = true;
    results_.clear();
    onFinish_ = std::move(onFinish);
    onUnitReady_ = std::move(onUnitReady);
    strategy_->saveDataBeforeStart();
    if (!strategy_->isNeedSubThread()) {
        strategy_->start(price);
        preloadCurrentAd();
        return;
    }
    // The task holds its own reference to the strategy, which thus outlives the preloader if need
    // be. The preloader itself is only touched back on the main thread, if it still exists.
    engine::TaskPool::getInstance()->enqueue(
        engine::TaskPool::Queue::Other, [strategy = strategy_, price] { strategy->start(price); },
        [self = engine::WeakPtr(this)] {
            if (self)
                self->preloadCurrentAd();
        });
}

void AdPoolPreloader::preloadCurrentAd() {
    while (strategy_->hasCurrentAdKey()) {
        AdAdapter* const unit = AdAdapterFactory::getInstance()->getOrCreateAdapter(
            showType_, strategy_->getCurrentAdKey(), poolName_);
        const bool isStopped =
            AdRule::getInstance()->stopPreload(showType_, unit->getAdType(), unit->getAdKey());
        const bool canLoad = unit->isCanLoad() && !isStopped;
        // A unit that already has an ad counts as a success without a new load. One that is
        // stopped by a rule counts as a failure, even if it has an ad.
        if (canLoad && !unit->isReady()) {
            // This must come before preload(), since endLoad() drops the report of a unit that is
            // not the current one.
            current_ = unit;
            engine::mainScheduler().schedule(&AdPoolPreloader::onWaitedTooLong, this, 0, 0, longestLoad);
            unit->preload(this);
            return;
        }
        addResult(canLoad);
    }
    engine::mainScheduler().schedule(&AdPoolPreloader::finish, this, 0, 0, finishDelay);
}

void AdPoolPreloader::addResult(bool success) {
    // A loaded unit, a failed one and one that was ready before give "101". The strategy hears of
    // each result, and the loop in preloadCurrentAd() then asks it for the next key.
    results_ += success ? '1' : '0';
    if (success && onUnitReady_)
        onUnitReady_();
    if (success)
        strategy_->onAdPreloadSuccess();
    else
        strategy_->onAdPreloadFailed();
}

void AdPoolPreloader::endLoad(AdAdapter* unit, bool success) {
    // After a time limit, current_ is null or another unit, so a late or repeated report cannot
    // end the wrong load.
    if (unit != current_)
        return;
    current_ = nullptr;
    engine::mainScheduler().unschedule(&AdPoolPreloader::onWaitedTooLong, this);
    AdFlowLogHandle::share(showType_)->addPoolRequestTime(unit->getPlatform(), unit->getAdKey(),
                                                          unit->getRequestTime(), success);
    if (success)
        loadedUnits_.push_back(unit);
    addResult(success);
    preloadCurrentAd();
}

void AdPoolPreloader::onWaitedTooLong(float) {
    endLoad(current_, false);
}

void AdPoolPreloader::finish(float) {
    // This must be cleared before the callback runs. Otherwise start() would refuse the next run,
    // and AdPreloader would still count this pool as busy.
    running_ = false;
    RequestInfo info;
    info.strategy = results_;
    strategy_->makeRequestEndInfo(info);
    AdFlowLogHandle::share(showType_)->addAdPoolRequestStrategy(poolName_, std::move(info));

    // Whoever is called may start the next run.
    onUnitReady_ = nullptr;
    const std::vector<AdAdapter*> loadedUnits = std::exchange(loadedUnits_, {});
    // The callback is moved out of the member first, so a run that it starts can store its own
    // there.
    if (const auto onFinish = std::exchange(onFinish_, nullptr))
        onFinish(loadedUnits);
}

void AdPoolPreloader::reloadModel() const {
    if (strategy_)
        strategy_->reloadModel();
}

}  // namespace ad
