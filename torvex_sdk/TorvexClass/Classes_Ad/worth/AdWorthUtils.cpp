#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

#include <algorithm>
#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"

namespace ad {

AdWorthUtils* AdWorthUtils::getInstance() {
    static auto* const instance = new AdWorthUtils();
    return instance;
}

const std::string& AdWorthUtils::findCountry() {
    if (country_.empty())
        _readCountry();
    return country_;
}

void AdWorthUtils::getCountry(const std::function<void(const std::string&)>& callback) {
    countryCallback_ = callback;
    if (!country_.empty())
        _onCountryReallyChanged(country_);
}

void AdWorthUtils::_readCountry() {}

void AdWorthUtils::_onCountryReallyChanged(const std::string& country) {
    country_ = country;
    if (const auto callback = std::exchange(countryCallback_, nullptr))
        callback(country);
}

void AdWorthUtils::_init() {}

void AdWorthUtils::readEcpmFromServer() {}

float AdWorthUtils::getEcpmForAdKey(const std::string& adKey) const {
    const auto found = ecpms_.find(adKey);
    return found != ecpms_.end() ? found->second : 0;
}

void AdWorthUtils::setEcpmForAdKey(const std::string& adKey, float ecpm) {
    ecpms_[adKey] = ecpm;
}

float AdWorthUtils::getBidderDefaultEcpm(const std::string& /*adKey*/) const {
    return 0;
}

float AdWorthUtils::getFacebookBoundPrice(AdType type, AdShowType showType, const std::string& adKey) const {
    return std::max(getBidderDefaultEcpm(adKey), AdRule::getInstance()->getBoundPrice(showType, type, adKey));
}

float AdWorthUtils::getAmazonPrice(const std::string& /*encryptedCpm*/) const {
    return -1;
}

void AdWorthUtils::hasDisplayPlacement(const std::string& /*adKey*/, AdType /*type*/) {}

void AdWorthUtils::hasDisplayPlacementWithPrice(const std::string& /*adKey*/, AdType /*type*/,
                                                float /*ecpm*/) {}

}  // namespace ad
