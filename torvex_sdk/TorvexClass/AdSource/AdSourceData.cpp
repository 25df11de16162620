#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"

#include <fmt/format.h>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace adsource {
namespace {

constexpr const char* maxPriorityKey = "asd213_z1";
constexpr const char* ignoreSentKey = "asd213_a1";
constexpr const char* logKey = "adsource_logs2";
constexpr const char* logSynchedKey = "asd213_d1";

engine::SettingsStore* settings() {
    return engine::SettingsStore::getInstance();
}

std::string recordKey(AdSourceFromType fromType) {
    return fmt::format("asd213_b1_{}", static_cast<int>(fromType));
}

std::string finishedKey(AdSourceFromType fromType) {
    return fmt::format("asd213_c1_{}", static_cast<int>(fromType));
}

AdSource readRecord(const std::string& key) {
    Json object;
    parseJsonText(settings()->getStringForKey(key.c_str()), &object);
    AdSource source;
    source.initWithJsonObject(object);
    return source;
}

void writeRecord(const std::string& key, const AdSource& source) {
    settings()->setStringForKey(key.c_str(), spacedJsonText(source.toJson()));
}

}  // namespace

AdSourceData* AdSourceData::getInstance() {
    static auto* const instance = new AdSourceData();
    return instance;
}

bool AdSourceData::isInstallAttributed() {
    return TorvexFile::getInstance()->getFirstVersionCode() >=
           TorvexAppConfig::getInstance()->getAdSourceStartAppVersion();
}

AdSource AdSourceData::getSource(AdSourceFromType fromType) const {
    return readRecord(recordKey(fromType));
}

AdSource AdSourceData::getMaxPrioritySource() const {
    return readRecord(maxPriorityKey);
}

void AdSourceData::saveAdSource(const AdSource& source) {
    writeRecord(recordKey(source.fromType), source);
}

void AdSourceData::saveMaxPrioritySource(const AdSource& source) {
    writeRecord(maxPriorityKey, source);
}

bool AdSourceData::isSourceRequestFinished(AdSourceFromType fromType) const {
    return settings()->getBoolForKey(finishedKey(fromType).c_str());
}

void AdSourceData::setSourceReuestFinished(AdSourceFromType fromType) {
    settings()->setBoolForKey(finishedKey(fromType).c_str(), true);
}

bool AdSourceData::isIgnoreS2SRequestSent() const {
    return settings()->getBoolForKey(ignoreSentKey);
}

void AdSourceData::onIgnoreS2SRequestSent() {
    settings()->setBoolForKey(ignoreSentKey, true);
}

std::string AdSourceData::getSourceLogString() const {
    return settings()->getStringForKey(logKey);
}

void AdSourceData::addAndSaveLog(const std::string& entry) {
    constexpr size_t longestLog = 1999;
    const std::string log = getSourceLogString();
    if (log.size() > longestLog)
        return;
    settings()->setStringForKey(logKey, log + "@@_@@" + entry);
    setLogSynched(false);
}

void AdSourceData::addAndSaveLog(const std::string& tag, const std::string& detail) {
    constexpr size_t longestEntry = 500;
    std::string entry = tag + "@_@" + detail;
    if (entry.size() > longestEntry) {
        entry.resize(longestEntry - 1);
        entry += "_cutted";
    }
    addAndSaveLog(entry);
}

bool AdSourceData::isLogSynched() const {
    return settings()->getBoolForKey(logSynchedKey, true);
}

void AdSourceData::setLogSynched(bool synched) {
    if (!synched)
        logChanges_++;
    settings()->setBoolForKey(logSynchedKey, synched);
}

}  // namespace adsource
