#pragma once

#include <memory>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/RequestInfo.h"

namespace ad {

/// Chooses which units of an ad pool are tried in one load run, and in which order. For each run the pool
/// calls saveDataBeforeStart() and start(). Then, while hasCurrentAdKey() returns true, it loads the unit
/// getCurrentAdKey() and reports the result.
///
/// Main thread only, except for start().
class PreloadStrategy {
public:
    virtual ~PreloadStrategy() = default;

    virtual void saveDataBeforeStart() {}
    /// `price` is that of the best ad that is loaded already. If isNeedSubThread() returns true, this takes
    /// long and should be called on a task thread, with no other call until it has returned.
    virtual void start(float price) = 0;
    virtual bool isNeedSubThread() const { return false; }

    bool hasCurrentAdKey() const { return hasCurrentAdKey_; }
    /// Must be called once for each unit, and only while there is one.
    virtual std::string getCurrentAdKey() = 0;
    virtual void onAdPreloadSuccess() = 0;
    virtual void onAdPreloadFailed() = 0;

    /// Adds what the run was based on to the pool's report.
    virtual void makeRequestEndInfo(RequestInfo& /*info*/) const {}
    /// Reads the downloaded model again.
    virtual void reloadModel() {}

protected:
    bool hasCurrentAdKey_ = false;
};

/// Makes the strategy that the ad configuration calls "Static", "Binary" or "Dynamic", for a pool whose units
/// have these keys. A dynamic pool without prices gets the strategy "Static". Logs any other name, and
/// returns null.
std::shared_ptr<PreloadStrategy> createPreloadStrategy(const std::string& name, AdShowType showType,
                                                       const std::string& poolName,
                                                       const std::vector<std::string>& adKeys);

}  // namespace ad
