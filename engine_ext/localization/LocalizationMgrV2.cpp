/*
 * Serves texts and fonts from table files that are loaded on demand and cached by full path.
 * Ordered tables are unfolded as they are loaded, so every lookup sees the same shape: key, then
 * language code, then text. The lookups share the current language and leave the choice of the
 * nearest entry to the functions of LanguageMatch.h. Changing the language touches no table; it
 * only stores the code and tells the listeners, who can then ask again.
 */
#include "engine_ext/localization/LocalizationMgrV2.h"

#include <algorithm>

#include "engine/files/FileUtils.h"
#include "engine_ext/localization/CArabicTransformer.h"
#include "engine_ext/localization/DeviceLanguage.h"
#include "engine_ext/localization/LanguageMatch.h"

using engine::Value;
using engine::ValueMap;
using engine::ValueVector;

namespace {

// Stands in for a missing table or key, so that functions returning a reference never refer to a
// temporary.
const ValueMap none;

const Value* find(const ValueMap& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

/// Merges an ordered table's single-key maps into one map, and saves the key order as "localizationKeys".
void unfoldOrderedTable(ValueMap* table) {
    // Without "lans", the table is taken to be a map already. An ordered list with one map for "b"
    // and one for "a" becomes a map of both, with "b", "a" as its saved keys.
    if (!find(*table, "localization") || !find(*table, "lans"))
        return;
    ValueMap texts;
    ValueVector keys;
    for (const Value& element : table->at("localization").asValueVector()) {
        for (const auto& [key, byLanguage] : element.asValueMap()) {
            keys.emplace_back(key);
            // If a key occurs twice, the later texts win, but the key is listed twice.
            texts.insert_or_assign(key, byLanguage);
        }
    }
    // Replacing the entry destroys the list that the loop reads, so it has to wait until the loop
    // is done.
    table->insert_or_assign("localization", Value(std::move(texts)));
    table->insert_or_assign("localizationKeys", Value(std::move(keys)));
}

/// Returns a key's translations by language code, or an empty map if the table does not have the key.
const ValueMap& textsIn(const ValueMap& table, std::string_view key) {
    const Value* const texts = find(table, "localization");
    const Value* const byLanguage = texts ? find(texts->asValueMap(), key) : nullptr;
    return byLanguage ? byLanguage->asValueMap() : none;
}

// A V2 model counts only if it names a file, whereas an enabled LocalizationModel is enough by
// itself.
bool isLocalized(const engine::LocalizationModelV2& modelV2, const engine::LocalizationModel& model) {
    return model.enabled || (modelV2.enabled && !modelV2.lanFile.empty());
}

}  // namespace

LocalizationMgrV2* LocalizationMgrV2::getInstance() {
    static LocalizationMgrV2& instance = *new LocalizationMgrV2;
    return &instance;
}

LocalizationMgrV2::LocalizationMgrV2() {
    // If the Application does not exist yet, the code is "" and stays so until init() or
    // setCurrentLanguageCode() is called. Lookups then fall back to English.
    init();
}

bool LocalizationMgrV2::init() {
    currentCode_ = getDeviceLanguageCode();
    return true;
}

void LocalizationMgrV2::setCurrentLanguageCode(const std::string& code) {
    currentCode_ = code;
    _notifyLanguageChanged();
}

void LocalizationMgrV2::_notifyLanguageChanged() {
    // A callback may set the language again or change the set of listeners. The copied code keeps
    // the argument stable, and the copied list keeps the loop's iterators valid.
    const std::string code = currentCode_;
    const std::vector<engine::I18nListener*> told(listeners_.begin(), listeners_.end());
    for (engine::I18nListener* listener : told) {
        // An earlier callback may have removed this listener, and it may no longer exist.
        // Listeners added during the round are not told.
        if (listeners_.contains(listener))
            listener->onLanguageChanged(code);
    }
}

bool LocalizationMgrV2::getIsUseOptiomizationFont(const LocalizationModelV2& modelV2,
                                                  const LocalizationModel& model) const {
    return isLocalized(modelV2, model) &&
           std::any_of(optLans_.begin(), optLans_.end(), [this](const std::string& code) {
               // For "zh-Hant-TW", both "zh" and "zh-TW" pass, but "zh-CN" ranks as OtherRegion
               // and does not.
               return rankLanguage(currentCode_, code) > OtherRegion;
           });
}

const ValueMap& LocalizationMgrV2::_getFileFromCache(const std::string& lanFile) {
    engine::FileUtils& files = *engine::FileUtils::getInstance();
    const std::string path = lanFile.empty() ? "" : files.fullPathForFilename(lanFile);
    if (path.empty())
        return none;
    // Names that resolve to the same path share one table. The returned reference is valid until
    // clearAllCache(). A missing file leaves no entry, so it is looked for again next time.
    const auto [entry, isNew] = tables_.try_emplace(path);
    if (isNew) {
        entry->second = files.getValueMapFromFile(path);
        unfoldOrderedTable(&entry->second);
    }
    return entry->second;
}

const ValueMap& LocalizationMgrV2::findTexts(const std::string& key, const std::string& lanFile) {
    return textsIn(_getFileFromCache(lanFile), key);
}

std::string LocalizationMgrV2::getString(const std::string& key, const LocalizationModelV2& model) {
    if (!model.enabled)
        return key;
    const Value* const text = findForLanguage(findTexts(key, model.lanFile), currentCode_);
    // A null entry for the chosen language counts as no translation.
    return text && !text->isNull() ? text->asString() : key;
}

std::string LocalizationMgrV2::getString(const std::string& key, const std::string& lanFile) {
    return getString(key, LocalizationModelV2(true, lanFile, key));
}

std::string LocalizationMgrV2::getString(const LocalizationModelV2& model) {
    return getString(model.lanKey, model);
}

bool LocalizationMgrV2::getStringAndFont(const std::string& key, const LocalizationModelV2& modelV2,
                                         const LocalizationModel& model, const LocalizationFonts& fonts,
                                         std::string* text, std::string* font) {
    *text = key;
    if (!modelV2.enabled && !model.enabled)
        return false;
    // Fonts are looked up by the exact code of a translation, with no nearest match, so that text
    // and font belong to the same entry.
    const auto fontOf = [&fonts](const std::string& code) {
        const auto found = fonts.fontByLanguage.find(code);
        return found == fonts.fontByLanguage.end() ? "" : found->second;
    };
    const ValueMap& byLanguage = findTexts(key, modelV2.lanFile);
    // A translation without a font is passed over. With texts for "pt" and "en" but a font only
    // for "en", a "pt-BR" player gets the English text in its font.
    auto found = findNearestLanguage(byLanguage, currentCode_,
                                     [&](const std::string& code) { return !fontOf(code).empty(); });
    if (found == byLanguage.end())
        found = byLanguage.find("en");
    if (found == byLanguage.end())
        return false;
    *text = found->second.asString();
    *font = fontOf(found->first);
    return true;
}

std::string LocalizationMgrV2::getBMFontPath(const std::string& defaultPath, const LocalizationFonts& fonts,
                                             const LocalizationModelV2& modelV2,
                                             const LocalizationModel& model) const {
    if (!isLocalized(modelV2, model))
        return defaultPath;
    // This looks only at the fonts and does not check that a translation exists for the same
    // language.
    const std::string* const font = findForLanguage(fonts.fontByLanguage, currentCode_);
    return font ? *font : defaultPath;
}

Value LocalizationMgrV2::getLocalizationContent(const ValueMap& byLanguage) {
    // Being static, this uses the singleton's language even if other instances exist.
    const Value* const content = findForLanguage(byLanguage, getInstance()->currentCode_);
    return content ? *content : Value();
}

std::vector<std::string> LocalizationMgrV2::getList(const LocalizationModelV2& model, std::string_view name) {
    std::vector<std::string> texts;
    if (const Value* const list = find(_getFileFromCache(model.lanFile), name)) {
        for (const Value& element : list->asValueVector())
            texts.push_back(element.asString());
    }
    return texts;
}

std::vector<std::string> LocalizationMgrV2::getLocalizationKeys(const LocalizationModelV2& model) {
    // unfoldOrderedTable() creates this entry on loading.
    return getList(model, "localizationKeys");
}

std::vector<std::string> LocalizationMgrV2::getLanguageCodes(const LocalizationModelV2& model) {
    return getList(model, "lans");
}

std::vector<std::string> LocalizationMgrV2::getLocalizationValues(const LocalizationModelV2& model) {
    std::vector<std::string> texts;
    if (const Value* const localization = find(_getFileFromCache(model.lanFile), "localization")) {
        for (const auto& [key, byLanguage] : localization->asValueMap()) {
            const Value* const text = findForLanguage(byLanguage.asValueMap(), currentCode_);
            // A key without a usable translation adds "", so the list has one element for each key
            // of the table.
            texts.push_back(text ? text->asString() : "");
        }
    }
    return texts;
}

std::string LocalizationMgrV2::getTextInAllLanguages(const std::string& key) const {
    std::string all;
    for (const auto& [path, table] : tables_) {
        // Texts are appended without separators, and repeated ones are kept. "Yes" and "Oui" may
        // give "YesOui".
        for (const auto& [code, text] : textsIn(table, key))
            all += text.asString();
    }
    return all;
}

std::string LocalizationMgrV2::transormArabic(const std::string& text) const {
    // The current language is not checked, so text in any language is processed.
    return CArabicTransformer::TransformToString(text);
}
