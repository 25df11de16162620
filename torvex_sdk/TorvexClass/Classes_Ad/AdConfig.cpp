#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"

#include <fmt/format.h>

#include <array>
#include <optional>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"

namespace ad {
namespace {

// What the next choice takes from the settings.
constexpr const char* algorithmKey = "OrvDypricingAlgoType";
constexpr const char* runTypeKey = "OrvDypricingAlgoRunType";

constexpr const char* defaultFileName = "ad.json";
std::string adFileName = defaultFileName;
/// Nothing changes the choice any more.
bool isStaticForever = false;

int storedAlgorithm() {
    return engine::SettingsStore::getInstance()->getIntegerForKey(algorithmKey, AdConfig::modelPricing);
}

void storeAlgorithm(int algorithm) {
    engine::SettingsStore::getInstance()->setIntegerForKey(algorithmKey, algorithm);
}

int storedRunType() {
    return engine::SettingsStore::getInstance()->getIntegerForKey(runTypeKey);
}

void storeRunType(int runType) {
    engine::SettingsStore::getInstance()->setIntegerForKey(runTypeKey, runType);
}

// ---- The choice of the configuration

struct Choice {
    std::string mediation;
    std::string fileName;
    bool isDynamic = false;
};

/// Returns whether this content of a file about ads is for this app. Otherwise its use ends the game, so no
/// mistake of a server, nor in a file for a few players, may lead to it.
bool isOfThisApp(const Json& config, const std::string& fileName) {
    const std::string package = jsonString(config, "package");
    if (package == TorvexPlatform::getPackageName())
        return true;
    torvex::logErrorOnce("The ad configuration \"{}\" is not chosen: It is for the app \"{}\".", fileName,
                         package);
    return false;
}

/// Returns whether the file can be chosen as ad configuration, which is then read in the same way.
bool isUsable(const std::string& fileName) {
    Json config;
    return readSettingsFile(fileName, &config) && isOfThisApp(config, fileName);
}

/// Returns whether there is a file with the values of ads that computed prices need.
bool hasDynamicWorth() {
    constexpr const char* name = "ad_worth.json";
    Json config;
    return StrategyConfigUtils::getInstance()->readConfigFile(name, &config) && isOfThisApp(config, name);
}

/// Returns what the remote configuration chooses for this player's test group, if anything.
std::optional<Choice> readRemoteChoice() {
    Json groups;
    orvgoogle::OrvGoogleRemoteConfig::getInstance()->getJson("MediationType", &groups);
    const Json& choice = jsonAt(groups, std::to_string(GameContext::getInstance().abTestValue));
    Choice result{jsonString(choice, "mediation"), jsonString(choice, "file_path"),
                  jsonBool(choice, "use_dy_pricing")};
    const bool isComplete =
        !result.mediation.empty() && !result.fileName.empty() && !jsonAt(choice, "use_dy_pricing").is_null();
    const bool hasFiles = isComplete && isUsable(result.fileName) && (!result.isDynamic || hasDynamicWorth());
    return hasFiles ? std::optional(result) : std::nullopt;
}

std::string findAppSection() {
    const TorvexAppConfig* const config = TorvexAppConfig::getInstance();
    const int group = GameContext::getInstance().abTestValue;
    const bool isTested =
        config->getConfigBoolValue("ab_test", "open") && config->getAdTestGroup().contains(group);
    return isTested ? fmt::format("ab_test_{}", group) : "ad_init";
}

/// Devices with little memory get configurations with fewer ads.
const char* fileKeyForMemory() {
    constexpr int noAdsMemory = 1500;
    constexpr int lowMemory = 2000;
    const int memory = TorvexPlatform::getTotalMemory();
    if (memory <= 0 || memory > lowMemory)  // 0 means unknown
        return "file_path";
    return memory <= noAdsMemory ? "file_path_no_ads" : "file_path_low_memory";
}

/// There may be a configuration for the players whom a certain network has brought.
std::string fileKeyForChannel() {
    constexpr std::array channels = {
        "facebook", "google",   "push",      "unity",        "ironsource", "chartboost", "vungle",
        "tapjoy",   "applovin", "mintegral", "apple_search", "tiktok",     "other",      "unknown",
    };
    const int channel = adsource::AdSourceData::getInstance()->getMaxPrioritySource().getChannelPlatform();
    return fmt::format("file_path_{}", channels.at(channel));
}

void chooseFromAppConfig() {
    const std::string section = findAppSection();
    const auto read = [&](const std::string& key, const std::string& fallback) {
        const std::string name =
            TorvexAppConfig::getInstance()->getConfigStringValue(section.c_str(), key.c_str());
        return name.empty() ? fallback : name;
    };
    AdConfig::_isDynamic = TorvexAppConfig::getInstance()->getConfigBoolValue(
        section.c_str(), "use_dy_pricing", AdConfig::_isDynamic);
    const std::string name = read(fileKeyForChannel(), read(fileKeyForMemory(), read("file_path", "")));
    // Otherwise the file of an earlier choice stays, and with it the mediation that it was made for.
    if (!name.empty() && isUsable(name)) {
        adFileName = name;
        AdConfig::_mediation = AdConfig::ownMediation;
    }
}

void chooseAlgorithm() {
    AdConfig::_dyPricingAlgorithm = AdConfig::_readAdPreloadAlgorithm();
    AdConfig::_dyPricingAlgoRunType = AdConfig::_readAdPreloadAlgorithmRuntype();
    const char* const algorithm = AdConfig::_dyPricingAlgorithm == AdConfig::modelPricing ? "rc" : "dc";
    AdConfig::_nowAdStrategyStr =
        AdConfig::_isDynamic ? fmt::format("dynamic_{}_{}", algorithm, AdConfig::_dyPricingAlgoRunType)
                             : "static";
}

// ---- What the end of a fetch changes. The run goes on with its choice until reloadAdConfig().

void sendUpdate(const EventProperties& changes) {
    if (!changes.empty() && !isStaticForever)
        orvAnalytics::OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent("Remote_Updated", changes);
}

void reportChoice() {
    const std::optional<Choice> next = readRemoteChoice();
    if (!next)
        return;
    EventProperties changes;
    if (next->mediation != AdConfig::_mediation) {
        changes["b_mediation"] = AdConfig::_mediation;
        changes["a_mediation"] = next->mediation;
    }
    if (next->fileName != adFileName) {
        changes["b_filePath"] = adFileName;
        changes["a_filePath"] = next->fileName;
        changes["b_isDynamic"] = AdConfig::_isDynamic;
        changes["a_isDynamic"] = next->isDynamic;
    }
    sendUpdate(changes);
}

void finishUpdate() {
    EventProperties changes;
    const auto addChange = [&](const std::string& name, int before, int after) {
        if (before == after)
            return;
        changes["b_" + name] = before;
        changes["a_" + name] = after;
    };
    const StrategyConfigUtils* const strategy = StrategyConfigUtils::getInstance();
    addChange("algo", AdConfig::_dyPricingAlgorithm, storedAlgorithm());
    addChange("runtype", AdConfig::_dyPricingAlgoRunType, storedRunType());
    addChange("model_ver", strategy->getModelCurVersion(), strategy->getModelConfigVersion());
    sendUpdate(changes);
    AdUtils::shared()->remoteConfigUpdateCompleted();
}

void onModelDownloaded(int version, bool success) {
    if (success) {
        storeAlgorithm(AdConfig::modelPricing);
        StrategyConfigUtils::getInstance()->setModelConfigVersion(version);
    }
    finishUpdate();
}

/// Stores that the next choice is the algorithm that needs a model, or the other one while none is installed.
/// Downloads the model that `files` names if it is newer. Returns whether a download was started.
bool prepareModel(const Json& files) {
    StrategyConfigUtils* const strategy = StrategyConfigUtils::getInstance();
    storeAlgorithm(strategy->isAlgoRCAvailable() ? AdConfig::modelPricing : AdConfig::dataCollectionPricing);
    const std::string url = jsonString(files, "url");
    const std::string md5 = jsonString(files, "md5");
    const int version = jsonInt(files, "ver");
    if (url.empty() || md5.empty() || strategy->getModelCurVersion() >= version)
        return false;
    strategy->startDownloadRCConfigFile(url, md5,
                                        [version](bool success) { onModelDownloaded(version, success); });
    return true;
}

/// Stores which algorithm the remote configuration chooses for this player. Returns whether its model is
/// being downloaded, after which onModelDownloaded() goes on.
bool updateAlgorithm() {
    Json config;
    orvgoogle::OrvGoogleRemoteConfig::getInstance()->getJson("DyPricingConfig", &config);
    const Json& choice = jsonAt(config, std::to_string(GameContext::getInstance().userGroup));
    if (const Json& runType = jsonAt(choice, "runType"); runType.is_number())
        storeRunType(jsonInt(runType));

    const Json& strategy = jsonAt(choice, "strategy");
    if (!strategy.is_string())
        return false;
    if (jsonString(strategy) != "dc")
        return prepareModel(jsonAt(config, "RCFiles"));
    storeAlgorithm(AdConfig::dataCollectionPricing);
    return false;
}

void onFetchFinished() {
    if (isStaticForever)
        return;
    reportChoice();
    if (!updateAlgorithm())
        finishUpdate();
}

}  // namespace

void AdConfig::initAdConfig() {
    const int draw = TorvexTool::getInstance()->getABTestRandomInt("Orv_Ad_Admob_Bid_Special_Bind", 1, 100);
    _useSpecialBind = TorvexAppConfig::getInstance()->getBindSpecialWaterfallRatio() >= draw;
    reloadAdConfig();
    orvgoogle::OrvGoogleRemoteConfig::getInstance()->registeFetchCallBack(onFetchFinished);
}

void AdConfig::reloadAdConfig() {
    if (isStaticForever)
        return;
    if (const std::optional<Choice> choice = readRemoteChoice()) {
        _mediation = choice->mediation;
        _isDynamic = choice->isDynamic;
        adFileName = choice->fileName;
    } else {
        chooseFromAppConfig();
    }
    chooseAlgorithm();
}

int AdConfig::_readAdPreloadAlgorithm() {
    if (storedAlgorithm() == modelPricing && !StrategyConfigUtils::getInstance()->isAlgoRCAvailable())
        storeAlgorithm(dataCollectionPricing);
    return storedAlgorithm();
}

int AdConfig::_readAdPreloadAlgorithmRuntype() {
    if (storedRunType() == 0)
        storeRunType(TorvexTool::getInstance()->randomInt(2, 3));
    return storedRunType();
}

void AdConfig::_checkIsStaticForever() {
    isStaticForever = TorvexTool::getInstance()->getABTestRandomInt("Orv_Ad_Static_forever", 1, 20) == 1;
    if (!isStaticForever)
        return;
    _isDynamic = false;
    adFileName = defaultFileName;
    _nowAdStrategyStr = "static_forever";
}

void AdConfig::setDebugMode(bool on) {
    AdPlatformUtils::setDebugMode(on);
}

std::string AdConfig::getAdConfigFileName() {
    return adFileName;
}

void AdConfig::checkAdConfigPackageName(const std::string& packageInFile, const std::string& fileName) {
    const std::string package = TorvexPlatform::getPackageName();
    TXASSERT(packageInFile == package,
             fmt::format("包名不匹配({}) 期待：{} 得到：{}", fileName, package, packageInFile),
             AssertLevel::Fatal);
}

}  // namespace ad
