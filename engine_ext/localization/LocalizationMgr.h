#pragma once

#include <string>
#include <unordered_map>

#include "engine/base/Value.h"
#include "engine/label/LocalizationRecords.h"

/// Texts from string tables: property lists of key to language code to text. Its language is its own, apart
/// from LocalizationMgrV2's. Main thread only.
class LocalizationMgr {
public:
    using LocalizationModel = engine::LocalizationModel;

    /// Made on first use, with the device's language, and never destroyed.
    static LocalizationMgr* getInstance();

    LocalizationMgr();
    /// Takes the device's language again.
    bool init();

    std::string getCurrentLanguageCode() const { return currentCode_; }
    /// "zh-Hans" and "zh-Hant" become "zh-cn" and "zh-tw", as the tables have them.
    void setCurrentLanguageCode(const std::string& code);

    /// The text of `key` in the current language, by its first two letters when the full code has none, or in
    /// English; the key itself when there is no text.
    std::string getString(const std::string& key, const std::string& file);
    std::string getString(const std::string& key, const LocalizationModel& model);
    std::string getString(const LocalizationModel& model);

private:
    const engine::ValueMap& _getFileFromCache(const std::string& fullPath);

    std::string currentCode_;
    std::unordered_map<std::string, engine::ValueMap> tables_;
};
