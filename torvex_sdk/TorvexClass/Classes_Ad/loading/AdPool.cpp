#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPool.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

namespace ad {

AdPool::AdPool(AdShowType showType, const std::string& name, const std::vector<std::string>& adKeys,
               const std::string& strategy, const std::string& timing)
    : preloader_(showType, name, createPreloadStrategy(strategy, showType, name, adKeys)), timing_(timing) {
    for (const std::string& key : adKeys)
        units_.push_back(AdAdapterFactory::getInstance()->getOrCreateAdapter(showType, key, name));
}

bool AdPool::isStartedByPasses() const {
    return timing_ == "ADMOB_SPECIAL_BIND" ? AdConfig::_useSpecialBind : timing_ != "Manual";
}

void AdPool::resestAdapterState() const {
    for (AdAdapter* const unit : units_) {
        unit->setUnavailable();
        unit->updateAdFlowState(AdFlowLogState::unavailable);
    }
}

void AdPool::init() {
    const AdWorthUtils* const worth = AdWorthUtils::getInstance();
    std::stable_sort(units_.begin(), units_.end(), [worth](const AdAdapter* a, const AdAdapter* b) {
        return worth->getEcpmForAdKey(a->getAdKey()) < worth->getEcpmForAdKey(b->getAdKey());
    });
}

}  // namespace ad
