#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"

namespace ad {

AdWorthStatistic* AdWorthStatistic::getInstance() {
    static auto* const instance = new AdWorthStatistic();
    return instance;
}

const AdIdInfo* AdWorthStatistic::getAdIdInfo(const std::string& adKey) const {
    const auto found = units_.find(adKey);
    return found != units_.end() ? &found->second : nullptr;
}

int AdWorthStatistic::getPriority(const std::string& adKey) const {
    const AdIdInfo* const unit = getAdIdInfo(adKey);
    return unit ? unit->priority : -1;
}

AdShowType AdWorthStatistic::adInterstitialAdWorthType(const std::string& adKey) const {
    const AdIdInfo* const unit = getAdIdInfo(adKey);
    return unit ? unit->showType : AdShowType::unknown;
}

int AdWorthStatistic::adShow_All() const {
    return AdWorthDataUtils::getInstance()->getUserTotalAdShow();
}

float AdWorthStatistic::adWorth_All() const {
    return AdWorthDataUtils::getInstance()->getUserTotalAdWorth();
}

int AdWorthStatistic::adShow(AdShowType /*showType*/) const {
    return 0;
}

int AdWorthStatistic::adShow(const std::string& /*network*/) const {
    return 0;
}

int AdWorthStatistic::adShow(AdShowType /*showType*/, const std::string& /*network*/) const {
    return 0;
}

float AdWorthStatistic::adWorth(AdShowType /*showType*/) const {
    return 0;
}

float AdWorthStatistic::adWorth(const std::string& /*network*/) const {
    return 0;
}

float AdWorthStatistic::adWorth(AdShowType /*showType*/, const std::string& /*network*/) const {
    return 0;
}

int AdWorthStatistic::adShowExceptTorvex(AdShowType /*showType*/) const {
    return 0;
}

int AdWorthStatistic::adShow_Max(AdShowType /*showType*/, const std::string& /*network*/) const {
    return 0;
}

int AdWorthStatistic::adInterstitialShowNum(AdWorthLevel /*level*/) const {
    return 0;
}

std::map<int, int> AdWorthStatistic::statisticMap() const {
    return {};
}

}  // namespace ad
