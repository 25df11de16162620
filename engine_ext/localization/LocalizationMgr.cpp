/*
 * Resolves a key in three steps: the file name to a full path, the path to a cached table, and the
 * key's entry to the text nearest to the current language. A failure at any step gives back the
 * key, so callers always have something to show.
 */
#include "engine_ext/localization/LocalizationMgr.h"

#include "engine/files/FileUtils.h"
#include "engine_ext/localization/DeviceLanguage.h"
#include "engine_ext/localization/LanguageMatch.h"

using engine::ValueMap;

LocalizationMgr* LocalizationMgr::getInstance() {
    static LocalizationMgr& instance = *new LocalizationMgr;
    return &instance;
}

LocalizationMgr::LocalizationMgr() {
    init();
}

bool LocalizationMgr::init() {
    currentCode_ = getDeviceLanguageCode();
    return true;
}

void LocalizationMgr::setCurrentLanguageCode(const std::string& code) {
    // "zh-Hans" has no region, so it would rank "zh-cn" and "zh-tw" equally as other regions. The
    // converted code matches its entry exactly.
    currentCode_ = code == "zh-Hans" ? "zh-cn" : code == "zh-Hant" ? "zh-tw" : code;
}

const ValueMap& LocalizationMgr::_getFileFromCache(const std::string& fullPath) {
    const auto [entry, isNew] = tables_.try_emplace(fullPath);
    // Only the first request for a path reads the file. References to entries survive later
    // insertions into an unordered_map.
    if (isNew)
        entry->second = engine::FileUtils::getInstance()->getValueMapFromFile(fullPath);
    return entry->second;
}

std::string LocalizationMgr::getString(const std::string& key, const std::string& file) {
    const std::string path = file.empty() ? "" : engine::FileUtils::getInstance()->fullPathForFilename(file);
    if (path.empty())
        return key;
    const ValueMap& table = _getFileFromCache(path);
    const auto entry = table.find(key);
    if (entry == table.end())
        return key;
    const engine::Value* const text = findForLanguage(entry->second.asValueMap(), currentCode_);
    return text ? text->asString() : key;
}

std::string LocalizationMgr::getString(const std::string& key, const LocalizationModel& model) {
    if (!model.enabled)
        return key;
    return getString(key, model.useCustomFile ? model.customFilePath : "OrvLocalization.plist");
}

std::string LocalizationMgr::getString(const LocalizationModel& model) {
    return getString(model.key, model);
}
