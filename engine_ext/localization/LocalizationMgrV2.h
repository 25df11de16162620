#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/Value.h"
#include "engine/label/LabelLocalizer.h"
#include "engine/label/LocalizationRecords.h"

/// Looks up translations and bitmap fonts by language. Each group of scenes has its own table file.
/// Main thread only.
///
/// A table is a property list whose "localization" entry maps a key and then a language code to a string. In
/// an ordered table, "localization" is instead a list of such maps with one key each, which preserves the
/// author's key order, and "lans" lists the table's languages.
class LocalizationMgrV2 {
public:
    using LocalizationModel = engine::LocalizationModel;
    using LocalizationModelV2 = engine::LocalizationModelV2;
    using LocalizationFonts = engine::LocalizationFonts;

    /// Returns the singleton, which starts with the device's language and is never destroyed.
    static LocalizationMgrV2* getInstance();

    LocalizationMgrV2();
    /// Resets the current language to the device's language, without notifying the listeners.
    bool init();

    std::string getCurrentLanguageCode() const { return currentCode_; }
    /// Sets the current language and notifies all listeners, even if the language has not changed.
    void setCurrentLanguageCode(const std::string& code);

    /// Adds a listener without taking ownership. A listener may add and remove listeners from its callback.
    void addListener(engine::I18nListener* listener) { listeners_.insert(listener); }
    void removeListener(engine::I18nListener* listener) { listeners_.erase(listener); }

    /// Sets the languages that are drawn with a label's FontOptConfig instead of a bitmap font.
    void setOptLans(std::set<std::string> codes) { optLans_ = std::move(codes); }
    /// Returns true if the label is localized and the current language was passed to setOptLans(), with
    /// its region or without any. The fonts for another region may lack its letters.
    bool getIsUseOptiomizationFont(const LocalizationModelV2& modelV2, const LocalizationModel& model) const;

    /// Returns the translation of `key` in the current language or its closest match (see findForLanguage()),
    /// or the key itself if there is none.
    std::string getString(const std::string& key, const LocalizationModelV2& model);
    std::string getString(const std::string& key, const std::string& lanFile);
    std::string getString(const LocalizationModelV2& model);

    /// Looks up a translation together with its font. Uses the closest match of the current language that has
    /// both, and English otherwise; `font` is set to "" if English has no font. Returns false if the label is
    /// not localized or no translation is found; `text` is then set to the key and `font` is left unchanged.
    bool getStringAndFont(const std::string& key, const LocalizationModelV2& modelV2,
                          const LocalizationModel& model, const LocalizationFonts& fonts, std::string* text,
                          std::string* font);
    /// Returns the bitmap font for the current language or its closest match. Returns `defaultPath` if the
    /// label is not localized or no font matches.
    std::string getBMFontPath(const std::string& defaultPath, const LocalizationFonts& fonts,
                              const LocalizationModelV2& modelV2, const LocalizationModel& model) const;
    /// Returns the best entry for the current language in a map keyed by language code, or a null Value
    /// if none matches.
    static engine::Value getLocalizationContent(const engine::ValueMap& byLanguage);

    /// These return the keys and the language codes of an ordered table, and an empty list for other tables.
    std::vector<std::string> getLocalizationKeys(const LocalizationModelV2& model);
    std::vector<std::string> getLanguageCodes(const LocalizationModelV2& model);
    /// Returns all of a table's strings in the current language, in no particular order.
    std::vector<std::string> getLocalizationValues(const LocalizationModelV2& model);
    /// Returns the translations of `key` into all languages, from the tables that are cached, as one string.
    std::string getTextInAllLanguages(const std::string& key) const;

    /// Prepares Arabic text for bitmap fonts: puts it in left-to-right order and replaces each letter with
    /// its contextual form.
    std::string transormArabic(const std::string& text) const;

    /// Clears the cached tables, so that changed files are read again.
    void clearAllCache() { tables_.clear(); }

private:
    void _notifyLanguageChanged();
    /// Returns a file's table, loading it on first use, or an empty map if the file is missing.
    const engine::ValueMap& _getFileFromCache(const std::string& lanFile);
    /// Returns a key's translations by language code, or an empty map if the key is unknown.
    const engine::ValueMap& findTexts(const std::string& key, const std::string& lanFile);
    std::vector<std::string> getList(const LocalizationModelV2& model, std::string_view name);

    std::string currentCode_;
    std::set<std::string> optLans_;
    std::unordered_set<engine::I18nListener*> listeners_;
    // The cached tables, keyed by full path.
    std::unordered_map<std::string, engine::ValueMap> tables_;
};
