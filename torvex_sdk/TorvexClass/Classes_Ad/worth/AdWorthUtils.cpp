#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

#include <algorithm>
#include <limits>
#include <string_view>
#include <utility>

#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsReader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/WorthTable.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerRequest.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace ad {
namespace {

// Keys in the settings store.
constexpr char tableKey[] = "awu_2oi2_sc2";
constexpr char lastVersionKey[] = "AdWorthUtils_last_version";
/// The last answer of the country service, and two that serve while there is none. Nothing here writes those.
constexpr const char* countryKeys[] = {"awu_2oi2_ci1", "awu_2oi2_ci2", "awu_2oi2_ci3"};

/// Returns the country that a source names, or "" if its text is none. Many servers end their answers with a
/// line break, and older versions of the app have stored it.
std::string toCountry(std::string_view text) {
    constexpr size_t maxLength = 3;
    const std::string_view country = engine::trim(text);
    return country.size() <= maxLength ? std::string(country) : "";
}

/// Returns the country that the best source names, or "" if there is none.
std::string readKnownCountry() {
    std::string country = toCountry(adsource::AdSourceUtils::getInstance()->getCurrentCountry());
    for (const char* const key : countryKeys) {
        if (country.empty())
            country = toCountry(engine::SettingsStore::getInstance()->getStringForKey(key));
    }
    return country;
}

/// Returns what the app's own file says about values. A fault in it gives fewer values.
Json readAppFile() {
    const std::string name = AdConfig::_isDynamic
                                 ? StrategyConfigUtils::getInstance()->getConfigPath("ad_worth.json")
                                 : "ad_worth.json";
    const auto* const files = engine::FileUtils::getInstance();
    const bool exists = files->isFileExist(name);
    TXASSERT(exists, "adworth::广告价值配置文件不存在", AssertLevel::Fatal);
    Json file;
    if (exists && parseJsonText(files->getStringFromFile(name), &file))
        AdConfig::checkAdConfigPackageName(jsonString(file, "package"), name);
    return file;
}

}  // namespace

AdWorthUtils* AdWorthUtils::getInstance() {
    static AdWorthUtils* instance = nullptr;
    if (!instance) {
        // Whoever is told about the country may ask for the instance.
        instance = new AdWorthUtils();
        instance->_initAmazonCmp();
        instance->_init();
    }
    return instance;
}

// ---- The country

const std::string& AdWorthUtils::findCountry() {
    if (country_.empty())
        _readCountry();
    return country_;
}

std::string AdWorthUtils::getServiceCountry() {
    return toCountry(engine::SettingsStore::getInstance()->getStringForKey(countryKeys[0]));
}

void AdWorthUtils::getCountry(const std::function<void(const std::string&)>& callback) {
    if (!country_.empty()) {
        callback(country_);
        return;
    }
    countryCallback_ = callback;
    _readCountry();
}

void AdWorthUtils::_readCountry() {
    const std::string country = readKnownCountry();
    if (!country.empty() && country != country_)
        _onCountryReallyChanged(country);
    else
        _getCountryFromIp1();
}

void AdWorthUtils::_onCountryReallyChanged(const std::string& country) {
    country_ = country;
    AdWorthLogSender::getInstance()->onAdWorthCountryGot(country);
    orvAnalytics::OrvGoogleAnalytics::getInstance()->onAdWorthCountryGot(country);
    readEcpmFromServer();
    if (const auto callback = std::exchange(countryCallback_, nullptr))
        callback(country);
}

void AdWorthUtils::_getCountryFromIp1() {
    // Whoever needs the country asks for it again and again.
    if (std::exchange(countryRequested_, true))
        return;
    requestFromServer("country", "/adsaccount/www/getCountry.php", [this](const std::string* reply) {
        countryRequested_ = false;
        if (reply)
            onCountryReply(*reply);
    });
}

void AdWorthUtils::onCountryReply(const std::string& reply) {
    const std::string answer = toCountry(reply);
    if (answer.empty())
        return;
    engine::SettingsStore::getInstance()->setStringForKey(countryKeys[0], answer);
    // A better source may know another country. The answer then changes nothing.
    if (readKnownCountry() != country_)
        _init();
}

// ---- The tables

void AdWorthUtils::_initAmazonCmp() {
    constexpr const char* name = "ad_amazon_worth.json";
    const auto* const files = engine::FileUtils::getInstance();
    Json prices;
    if (files->isFileExist(name) && parseJsonText(files->getStringFromFile(name), &prices))
        amazonPrices_ = toWorthTable<float>(prices);
}

void AdWorthUtils::_init() {
    if (!TorvexAppConfig::getInstance()->isUseAdSdk())
        return;
    _readCountry();
    if (getTableCountry().empty())
        return;

    const Json file = readAppFile();
    ecpms_ = readWorthTable<float>(tableKey);
    // Older versions of the app have stored a value for units without a key, which others would share.
    ecpms_.erase("");
    // What the server has told comes first.
    ecpms_.merge(toWorthTable<float>(AdConfig::_isDynamic ? jsonAt(file, "prices")
                                                          : jsonAt(jsonAt(file, "countries"), country_)));
    if (!country_.empty())
        bidderDefaults_ = toWorthTable<float>(jsonAt(jsonAt(file, "bidder_default"), country_));
}

std::string AdWorthUtils::getTableCountry() const {
    return AdConfig::_isDynamic ? "ALL" : country_;
}

void AdWorthUtils::readEcpmFromServer() {
    const std::string country = getTableCountry();
    if (country.empty())
        return;
    const std::string path =
        "/pelmarit/getecpm.php?packagename=" + UrlEncodeHelper::url_encode(TorvexPlatform::getPackageName()) +
        "&country=" + UrlEncodeHelper::url_encode(country);
    requestFromServer("ad_worth", path, [this, country](const std::string* reply) {
        // The table is of no use if another country was found meanwhile.
        if (reply && country == getTableCountry())
            onEcpmReply(*reply);
    });
}

void AdWorthUtils::onEcpmReply(const std::string& reply) {
    Json groups;
    if (!parseJsonText(reply, &groups))
        return;
    std::map<std::string, float> merged;
    for (const auto& [name, group] : jsonObject(groups)) {
        for (const auto& [adKey, ecpm] : toWorthTable<float>(group))
            merged[adKey] = ecpm;
    }
    if (merged.size() <= mostUnits)
        setEcpms(merged);
}

float AdWorthUtils::getEcpmForAdKey(const std::string& adKey) const {
    if (const AdBidder* const bidder = AdBidderFactory::getInstance()->getBidder(adKey))
        return bidder->getStatisticPrice();
    return findEcpm(adKey).value_or(0);
}

std::optional<float> AdWorthUtils::findEcpm(const std::string& adKey) const {
    auto found = ecpms_.find(adKey);
    // The tables may leave out the first part of a key.
    if (const size_t separator = adKey.find('_'); found == ecpms_.end() && separator != std::string::npos)
        found = ecpms_.find(adKey.substr(separator + 1));
    return found != ecpms_.end() ? std::optional(found->second) : std::nullopt;
}

std::string AdWorthUtils::getAdKeyPriceLessThanBidder(const std::string& adKey) const {
    const AdBidder* const bidder = AdBidderFactory::getInstance()->getBidder(adKey);
    if (!bidder || !isAdTypeFacebookAd(bidder->getAdAdapter()->getAdType()))
        return adKey;
    std::string nearest = adKey;
    float smallestGap = std::numeric_limits<float>::max();
    for (const AdPoolItem& unit : getUnits(bidder->getAdAdapter()->getAdShowType())) {
        const std::optional<float> ecpm = findEcpm(unit.adKey);
        const float gap = ecpm ? bidder->getConvertedPrice() - *ecpm : 0;
        if (gap > 0 && gap < smallestGap) {
            nearest = unit.adKey;
            smallestGap = gap;
        }
    }
    return nearest;
}

bool AdWorthUtils::_isAppVersonUpdate() {
    auto* const settings = engine::SettingsStore::getInstance();
    const int last = settings->getIntegerForKey(lastVersionKey, -1);
    const int current = TorvexPlatform::getAppVersion();
    settings->setIntegerForKey(lastVersionKey, current);
    return last < current;
}

void AdWorthUtils::setEcpms(const std::map<std::string, float>& ecpms) {
    std::map<std::string, float> table = ecpms;
    // Units that no server names any longer stay while there is room.
    for (auto old = ecpms_.begin(); old != ecpms_.end() && table.size() < mostUnits; ++old)
        table.insert(*old);
    ecpms_ = std::move(table);
    storeWorthTable(tableKey, ecpms_);
}

float AdWorthUtils::getBidderDefaultEcpm(const std::string& adKey) const {
    const auto found = bidderDefaults_.find(adKey);
    return found != bidderDefaults_.end() && AdBidderFactory::getInstance()->getBidder(adKey) ? found->second
                                                                                              : 0;
}

float AdWorthUtils::getFacebookBoundPrice(AdType type, AdShowType showType, const std::string& adKey) const {
    return std::max(getBidderDefaultEcpm(adKey), AdRule::getInstance()->getBoundPrice(showType, type, adKey));
}

float AdWorthUtils::getAmazonPrice(const std::string& encryptedCpm) const {
    const auto found = amazonPrices_.find(encryptedCpm);
    return found != amazonPrices_.end() ? found->second : -1;
}

}  // namespace ad
