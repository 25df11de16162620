#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategy.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

namespace ad {

/// Loads the units of an ad pool one after another, in runs. The pool's strategy chooses the units of a run.
/// Main thread only.
class AdPoolPreloader : public engine::Trackable, public AdPreloadListener {
public:
    /// Without a strategy, nothing is ever loaded.
    AdPoolPreloader(AdShowType showType, const std::string& poolName,
                    std::shared_ptr<PreloadStrategy> strategy);

    using FinishCallback = std::function<void(const std::vector<AdAdapter*>& loadedUnits)>;

    /// Starts a run. `price` is that of the best ad that is loaded already. `onFinish` runs a moment after
    /// the run has ended, with the units that it has loaded. `onUnitReady` runs for each unit that has an ad,
    /// be it a new one or not. Does nothing, and drops the callbacks, while a run is under way.
    void start(float price, FinishCallback onFinish, std::function<void()> onUnitReady = nullptr);
    bool isRunning() const { return running_; }

    /// Lets the strategy read its downloaded model again.
    void reloadModel() const;

private:
    void preloadCurrentAd();
    void addResult(bool success);
    void endLoad(AdAdapter* unit, bool success);
    void onWaitedTooLong(float);
    void finish(float);

    void onLoadSuccess(AdAdapter* unit) override { endLoad(unit, true); }
    void onLoadFail(AdAdapter* unit) override { endLoad(unit, false); }
    void onLoadTimeout(AdAdapter* unit) override { endLoad(unit, false); }

    const AdShowType showType_;
    const std::string poolName_;
    const std::shared_ptr<PreloadStrategy> strategy_;

    // The current run.
    bool running_ = false;
    /// The unit that is loading, or null. Reports about other units come too late, and are ignored.
    AdAdapter* current_ = nullptr;
    std::string results_;                  ///< "1" for each unit that has an ad, "0" for each that has none
    std::vector<AdAdapter*> loadedUnits_;  ///< by the current run
    FinishCallback onFinish_;
    std::function<void()> onUnitReady_;
};

}  // namespace ad
