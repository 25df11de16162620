#pragma once

#include <string>
#include <unordered_map>

#include "engine/base/Value.h"
#include "engine/label/LocalizationRecords.h"

/// Looks up translations in string tables, which are property lists that map a key and then a language code
/// to a string. Its current language is independent of LocalizationMgrV2's. Main thread only.
class LocalizationMgr {
public:
    using LocalizationModel = engine::LocalizationModel;

    /// Returns the singleton, which starts with the device's language and is never destroyed.
    static LocalizationMgr* getInstance();

    LocalizationMgr();
    /// Resets the current language to the device's language.
    bool init();

    std::string getCurrentLanguageCode() const { return currentCode_; }
    /// Sets the current language. "zh-Hans" and "zh-Hant" are converted to "zh-cn" and "zh-tw", the codes
    /// that the tables use.
    void setCurrentLanguageCode(const std::string& code);

    /// Returns the translation of `key` in the current language or its closest match (see findForLanguage()),
    /// or the key itself if there is none.
    std::string getString(const std::string& key, const std::string& file);
    std::string getString(const std::string& key, const LocalizationModel& model);
    std::string getString(const LocalizationModel& model);

private:
    const engine::ValueMap& _getFileFromCache(const std::string& fullPath);

    std::string currentCode_;
    std::unordered_map<std::string, engine::ValueMap> tables_;
};
