#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"

namespace ad {

AdWorthDataUtils* AdWorthDataUtils::getInstance() {
    static auto* const instance = new AdWorthDataUtils();
    return instance;
}

AdWorthDataUtils::AdWorthDataUtils() = default;

void AdWorthDataUtils::addUserTotalAdWorthForAdType(const std::string& adKey, float worth) {
    worths_[adKey] += worth;
    shows_[adKey]++;
    totalWorth_ += worth;
    totalShows_++;
}

}  // namespace ad
