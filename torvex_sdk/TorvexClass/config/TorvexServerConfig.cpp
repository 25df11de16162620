/*
 * Loads the ad configuration and keeps it in two forms: the whole JSON document, and a flat map of
 * text parameters taken from its "parameters" entry. Both init() and updateJsonParameters() fill
 * the map through takeParameters() and then check whether it demands an update of the app. The
 * other decisions read the map through getParametersForKey() or getNumber(), so until init() has
 * run they see "" and 0.
 */
#include "torvex_sdk/TorvexClass/config/TorvexServerConfig.h"

#include <cstdlib>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"

namespace {

/// A sampling ratio counts thousandths of the players.
constexpr int wholeRatio = 1000;
constexpr int undecided = -1;

// The draw includes both ends, 1 and 1000. A ratio of 250 is met by the draws 1 to 250, a quarter
// of the players; 1000 takes everyone, and 0, which a missing parameter gives, takes nobody.
bool isSampled(int ratio) {
    return ratio >= TorvexTool::getInstance()->randomInt(1, wholeRatio);
}

}  // namespace

TorvexServerConfig* TorvexServerConfig::getInstance() {
    static TorvexServerConfig* const instance = new TorvexServerConfig();
    return instance;
}

// Json("") makes a JSON string and parses nothing, so the pointer is never null and
// getJsonServerConfig() can dereference it before init().
TorvexServerConfig::TorvexServerConfig() : jsonServerConfig_(std::make_unique<Json>("")) {}

// Defined here because the header only declares the JSON type, and the unique_ptr needs the full
// type to delete it.
TorvexServerConfig::~TorvexServerConfig() = default;

void TorvexServerConfig::init(int abTestValue) {
    abTestValue_ = abTestValue;

    const std::string fileName = ad::AdConfig::getAdConfigFileName();
    // Reading into a local keeps a failed read from damaging the document that is in use.
    Json config;
    const bool parsed = readSettingsFile(fileName, &config);
    TXASSERT(parsed, "配置文件读取错误(ad.json)", AssertLevel::Fatal);
    if (parsed) {
        *jsonServerConfig_ = std::move(config);
        ad::AdConfig::checkAdConfigPackageName(jsonString(*jsonServerConfig_, "package"), fileName);
    }
    // This must come before the draws below, which take their ratios from the new parameters.
    // After a failed read it takes those of the kept document again.
    takeParameters(*jsonServerConfig_, fileName);

    TorvexFile* const file = TorvexFile::getInstance();
    // A draw that was made earlier stays, even if the ratio has changed since.
    if (file->getLevelStatisticsUserState() == undecided)
        file->setLevelStatisticsUser(isSampled(getNumber("LSR")));
    if (file->getGTStatisticsUserState() == undecided)
        file->setGTStatisticsUser(isSampled(getNumber("GTSR")));

    forceUpdateIfDemanded();
}

void TorvexServerConfig::reloadConfig() {
    init(abTestValue_);
}

std::string TorvexServerConfig::getParametersForKey(const std::string& key) const {
    const auto found = parameters_.find(key);
    return found == parameters_.end() ? "" : found->second;
}

void TorvexServerConfig::updateJsonParameters(const std::string& text) {
    Json config;
    if (!parseJsonText(text, &config))
        return;
    takeParameters(config, "sdk_config");
    forceUpdateIfDemanded();
}

/// Replaces the parameters with those of `config`, where they are the text of a JSON object that has only
/// texts. Does nothing if there is no such text. The log calls `config` by its name.
void TorvexServerConfig::takeParameters(const Json& config, const std::string& name) {
    constexpr const char* mistake = R"(this must be a text, as in "{\"LSR\": \"1000\"}")";
    const SettingsNode text = SettingsNode(config, name).at("parameters");
    Json content;
    const bool isParsed = parseJsonText(jsonString(text.json()), &content);
    if (!text.json().is_null() && !content.is_object())
        text.reject(mistake);
    if (!isParsed)
        return;

    // Cleared only once the new text has parsed. The new set replaces the old one as a whole: a
    // key that it lacks reads as "" again.
    parameters_.clear();
    const SettingsNode parameters(content, text.place());
    for (const auto& [key, value] : jsonObject(content)) {
        parameters_[key] = jsonString(value);
        if (!value.is_string())
            parameters.at(key).reject(mistake);
    }
}

// Only the exact text "1" counts as a demand, and without a package name nothing happens.
void TorvexServerConfig::forceUpdateIfDemanded() const {
    const std::string package = getParametersForKey("FUTPN");
    if (getParametersForKey("IFU") == "1" && !package.empty())
        TorvexPlatform::forceUpdateGame(package);
}

int TorvexServerConfig::getNumber(const std::string& key) const {
    // A missing parameter gives 0, and "12abc" gives 12, as atoi stops at the first character that
    // is no digit.
    return std::atoi(getParametersForKey(key).c_str());
}

// This only stores the text. The parameters in use change through updateJsonParameters().
void TorvexServerConfig::setServerConfig(const std::string& text) {
    TorvexFile::getInstance()->setServerConfig(text);
}

std::string TorvexServerConfig::getServerConfig() const {
    return TorvexFile::getInstance()->getServerConfig();
}

bool TorvexServerConfig::isGameUpdatePrompt() const {
    // With "GV" at "13", version 12 is asked to update and version 13 is not. The network is
    // checked only if the version is older.
    return TorvexPlatform::getAppVersion() < getNumber("GV") && TorvexPlatform::isNetworkAvailable();
}

void TorvexServerConfig::gameUpdateToStore() const {
    const std::string package = getParametersForKey("GVPN");
    TorvexPlatform::showUpdateGameDialog(package.empty() ? TorvexPlatform::getPackageName() : package, true);
}
