#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

#include <algorithm>
#include <cctype>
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
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace ad {
namespace {

// Keys in the settings store.
/// What servers have told, as a JSON object with one table, which has the name of its country.
constexpr char tableKey[] = "awu_2oi2_sc2";
constexpr char lastVersionKey[] = "AdWorthUtils_last_version";
/// The last answer of the country service, and two that serve while there is none. Nothing here writes those.
constexpr const char* countryKeys[] = {"awu_2oi2_ci1", "awu_2oi2_ci2", "awu_2oi2_ci3"};

constexpr const char* valuesFile = "ad_worth.json";
constexpr const char* amazonFile = "ad_amazon_worth.json";

/// Returns the country that a source names, in capital letters, or "" if its text is none. Many servers end
/// their answers with a line break or put them in quotation marks, and older versions of the app have stored
/// what they were told. Codes such as "A1" stand for players behind a proxy.
std::string toCountry(std::string_view text) {
    constexpr size_t maxLength = 3;
    std::string_view country = engine::trim(text);
    if (country.size() >= 2 && country.front() == '"' && country.back() == '"')
        country = engine::trim(country.substr(1, country.size() - 2));
    const auto isAlphanumeric = [](unsigned char character) { return std::isalnum(character) != 0; };
    if (country.empty() || country.size() > maxLength ||
        !std::all_of(country.begin(), country.end(), isAlphanumeric) || std::isdigit(country.front()) != 0)
        return "";
    std::string code;
    for (const char character : country)
        code += static_cast<char>(std::toupper(character));
    return code;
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

/// Returns what the app's own file says about values, or null if it is missing or damaged.
Json readAppFile() {
    std::vector<std::string> paths = {valuesFile};
    if (AdConfig::_isDynamic)
        paths = StrategyConfigUtils::getInstance()->getConfigPaths(valuesFile);
    const bool exists = !paths.empty() && engine::FileUtils::getInstance()->isFileExist(paths.front());
    TXASSERT(exists, "adworth::广告价值配置文件不存在", AssertLevel::Fatal);
    Json file;
    if (exists &&
        (AdConfig::_isDynamic ? readFirstSettingsFile(paths, &file) : readSettingsFile(valuesFile, &file)))
        AdConfig::checkAdConfigPackageName(jsonString(file, "package"), paths.front());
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
    if (!countryPause_.isOver() || std::exchange(countryRequested_, true))
        return;
    requestFromServer("country", "/adsaccount/www/getCountry.php", [this](const std::string* reply) {
        countryRequested_ = false;
        countryServiceFailed_ = !reply || !onCountryReply(*reply);
        if (countryServiceFailed_)
            countryPause_.onFailure();
        else
            countryPause_.onSuccess();
        // If a campaign has named a country, nobody else is told.
        AdConfig::decidePrivacyBanner();
    });
}

bool AdWorthUtils::onCountryReply(const std::string& reply) {
    const std::string answer = toCountry(reply);
    if (answer.empty()) {
        constexpr size_t shownLength = 100;
        torvex::logErrorOnce("The country service answers with \"{}\", which is no country.",
                             engine::trim(reply.substr(0, shownLength)));
        return false;
    }
    engine::SettingsStore::getInstance()->setStringForKey(countryKeys[0], answer);
    // A better source may know another country. The answer then changes nothing.
    if (readKnownCountry() != country_)
        _init();
    return true;
}

// ---- The tables

void AdWorthUtils::_initAmazonCmp() {
    Json prices;
    if (engine::FileUtils::getInstance()->isFileExist(amazonFile) && readSettingsFile(amazonFile, &prices))
        amazonPrices_ = toWorthTable<float>(prices);
}

void AdWorthUtils::_init() {
    if (!TorvexAppConfig::getInstance()->isUseAdSdk())
        return;
    _readCountry();
    if (getTableCountry().empty())
        return;

    Json stored;
    parseJsonText(engine::SettingsStore::getInstance()->getStringForKey(tableKey), &stored);
    serverEcpms_ = toWorthTable<float>(jsonAt(stored, getTableCountry()));

    const Json file = readAppFile();
    appEcpms_ = toWorthTable<float>(AdConfig::_isDynamic ? jsonAt(file, "prices")
                                                         : jsonAt(jsonAt(file, "countries"), country_));
    // Older versions of the app have stored the whole table, with the app's own values and without the
    // country. Nobody knows what of it a server has told, so it serves only units that have no other value.
    if (stored.is_object() && !stored.empty() && stored.front().is_number()) {
        appEcpms_.merge(toWorthTable<float>(stored));
        // They also had a value for units without a key, which others would share.
        appEcpms_.erase("");
    }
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
    if (!parseJsonText(reply, &groups)) {
        if (!reply.empty())
            torvex::logErrorOnce("The server \"ad_worth\" answers no prices of units, but something else.");
        return;
    }
    std::map<std::string, float> merged;
    for (const auto& [name, group] : jsonObject(groups)) {
        for (const auto& [adKey, ecpm] : toWorthTable<float>(group))
            merged[adKey] = ecpm;
    }
    if (!merged.empty() && merged.size() <= mostUnits)
        setEcpms(merged);
}

float AdWorthUtils::getEcpmForAdKey(const std::string& adKey) const {
    if (const AdBidder* const bidder = AdBidderFactory::getInstance()->getBidder(adKey))
        return bidder->getStatisticPrice();
    return findEcpm(adKey).value_or(0);
}

std::optional<float> AdWorthUtils::findEcpm(const std::string& adKey) const {
    // The tables may leave out the first part of a key.
    const size_t separator = adKey.find('_');
    const std::string rest = separator != std::string::npos ? adKey.substr(separator + 1) : adKey;
    for (const std::string& key : {adKey, rest}) {
        // What a server has told comes first.
        for (const auto* const table : {&serverEcpms_, &appEcpms_})
            if (const auto found = table->find(key); found != table->end())
                return found->second;
    }
    return std::nullopt;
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
    for (auto old = serverEcpms_.begin(); old != serverEcpms_.end() && table.size() < mostUnits; ++old)
        table.insert(*old);
    serverEcpms_ = std::move(table);
    Json stored;
    stored[getTableCountry()] = serverEcpms_;
    engine::SettingsStore::getInstance()->setStringForKey(tableKey, spacedJsonText(stored));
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
