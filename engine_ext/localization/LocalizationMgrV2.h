#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/Value.h"
#include "engine/label/LabelLocalizer.h"
#include "engine/label/LocalizationRecords.h"

/// Texts and bitmap fonts from language tables, one file for each group of scenes. Main thread only.
///
/// A table is a property list with the map "localization" of key to language code to text. Where it is a list
/// of such maps with one key each, the file keeps its author's order and "lans" lists its languages.
class LocalizationMgrV2 {
public:
    using LocalizationModel = engine::LocalizationModel;
    using LocalizationModelV2 = engine::LocalizationModelV2;
    using LocalizationFonts = engine::LocalizationFonts;

    /// Made on first use, with the device's language, and never destroyed.
    static LocalizationMgrV2* getInstance();

    LocalizationMgrV2();
    /// Takes the device's language again, without telling anybody.
    bool init();

    std::string getCurrentLanguageCode() const { return currentCode_; }
    /// Tells all listeners, also when the language stays the same.
    void setCurrentLanguageCode(const std::string& code);

    /// Not owned. A listener may add and remove listeners while it is told.
    void addListener(engine::I18nListener* listener) { listeners_.insert(listener); }
    void removeListener(engine::I18nListener* listener) { listeners_.erase(listener); }

    /// The languages that are drawn with a label's FontOptConfig in place of a bitmap font.
    void setOptLans(std::set<std::string> codes) { optLans_ = std::move(codes); }
    /// Whether the current language is one of them and the label is localized at all.
    bool getIsUseOptiomizationFont(const LocalizationModelV2& modelV2, const LocalizationModel& model) const;

    /// The text of `key` in the current language or the nearest that there is; the key itself without one.
    std::string getString(const std::string& key, const LocalizationModelV2& model);
    std::string getString(const std::string& key, const std::string& lanFile);
    std::string getString(const LocalizationModelV2& model);

    /// Text and font that belong together: those of exactly the current language when it has both, else the
    /// English ones. `font` is "" when there is no English font. On false `text` is the key and `font` stays.
    bool getStringAndFont(const std::string& key, const LocalizationModelV2& modelV2,
                          const LocalizationModel& model, const LocalizationFonts& fonts, std::string* text,
                          std::string* font);
    /// The bitmap font of the current language; `defaultPath` for a label that is not localized and for a
    /// language without font.
    std::string getBMFontPath(const std::string& defaultPath, const LocalizationFonts& fonts,
                              const LocalizationModelV2& modelV2, const LocalizationModel& model) const;
    /// The current language's entry of a map by language code; a null value when nothing fits.
    static engine::Value getLocalizationContent(const engine::ValueMap& byLanguage);

    /// The keys and language codes of a table that keeps its order; none for any other.
    std::vector<std::string> getLocalizationKeys(const LocalizationModelV2& model);
    std::vector<std::string> getLanguageCodes(const LocalizationModelV2& model);
    /// Every text of a table in the current language, in no particular order.
    std::vector<std::string> getLocalizationValues(const LocalizationModelV2& model);

    /// Arabic text as bitmap fonts draw it: from left to right, each letter in the form for its place.
    std::string transormArabic(const std::string& text) const;

    /// Forgets the tables, so that changed files are read again.
    void clearAllCache() { tables_.clear(); }

private:
    void _notifyLanguageChanged();
    /// The table of a file, read on first use; empty when there is none.
    const engine::ValueMap& _getFileFromCache(const std::string& lanFile);
    /// The texts of a key by language; empty for an unknown key.
    const engine::ValueMap& findTexts(const std::string& key, const std::string& lanFile);
    std::vector<std::string> getList(const LocalizationModelV2& model, std::string_view name);

    std::string currentCode_;
    std::set<std::string> optLans_;
    std::unordered_set<engine::I18nListener*> listeners_;
    // By full path.
    std::unordered_map<std::string, engine::ValueMap> tables_;
};
