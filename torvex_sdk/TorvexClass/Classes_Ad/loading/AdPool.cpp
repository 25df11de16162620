/*
 * Builds the units of one pool from their configured keys and gives the same keys to the strategy
 * that chooses what to load. The loading itself is left to the preloader; this code decides
 * whether passes may start it, and can mark the pool's ads as unavailable or sort its units by
 * worth.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPool.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

// When passes start a pool. Any other word means always.
constexpr const char* manual = "Manual";
constexpr const char* specialBind = "ADMOB_SPECIAL_BIND";

}  // namespace

AdPool::AdPool(AdShowType showType, const std::string& name, const std::vector<std::string>& adKeys,
               const std::string& strategy, const std::string& timing)
    : preloader_(showType, name, createPreloadStrategy(strategy, showType, name, adKeys)), timing_(timing) {
    // An empty text counts as "Auto" and is not reported.
    if (!timing.empty() && timing != "Auto" && timing != manual && timing != specialBind)
        torvex::logErrorOnce("The ad pool \"{}\" ({}) is always loaded: \"{}\" is no preload_timing.", name,
                             getAdshowTypeString(showType), timing);
    for (const std::string& key : adKeys)
        units_.push_back(AdAdapterFactory::getInstance()->getOrCreateAdapter(showType, key, name));
}

bool AdPool::isStartedByPasses() const {
    // The flag is read on each call, so a change of it takes effect at the next pass.
    return timing_ == specialBind ? AdConfig::_useSpecialBind : timing_ != manual;
}

void AdPool::resestAdapterState() const {
    for (AdAdapter* const unit : units_) {
        unit->setUnavailable();
        unit->updateAdFlowState(AdFlowLogState::unavailable);
    }
}

void AdPool::init() {
    const AdWorthUtils* const worth = AdWorthUtils::getInstance();
    // The sort is stable: units worth 2, 1 and 2 end up as 1, 2, 2, with the two equal ones in
    // their former order.
    std::stable_sort(units_.begin(), units_.end(), [worth](const AdAdapter* a, const AdAdapter* b) {
        return worth->getEcpmForAdKey(a->getAdKey()) < worth->getEcpmForAdKey(b->getAdKey());
    });
}

}  // namespace ad
