/*
 * Turns a label's localization key, models and fonts into the text and font it shows. The
 * localization setters store their value and run updateStringAndFont(), which settles the font
 * first and then sets the text. A language change takes the same path and afterwards fills the
 * placeholders again from the stored template.
 */
#include <array>

#include "engine/files/FileUtils.h"
#include "engine/label/Label.h"
#include "engine/label/LabelLocalizer.h"
#include "engine/label/LabelState.h"

namespace engine {

void Label::setLocalizationString(const std::string& key) {
    state_->localizationString = key;
    updateStringAndFont();
}

const std::string& Label::getLocalizationKey() const {
    return state_->localizationString;
}

std::string Label::getLocalizationString(const std::string& key) const {
    LabelLocalizer& localizer = LabelLocalizer::current();
    // An enabled V2 model is asked first. A result equal to the key counts as no translation, so
    // the lookup then falls back to the other model.
    if (state_->localizationModelV2.enabled) {
        std::string text = localizer.getString(key, state_->localizationModelV2);
        if (text != key)
            return text;
    }
    return localizer.getString(key, state_->localizationModel);
}

void Label::setLocalizationModel(const LocalizationModel& model) {
    state_->localizationModel = model;
    updateStringAndFont();
}

const LocalizationModel& Label::getLocalizationModel() const {
    return state_->localizationModel;
}

void Label::setLocalizationModelV2(const LocalizationModelV2& model) {
    state_->localizationModelV2 = model;
    updateStringAndFont();
}

const LocalizationModelV2& Label::getLocalizationModelV2() const {
    return state_->localizationModelV2;
}

void Label::setLocalizationFonts(const LocalizationFonts& fonts) {
    state_->localizationFonts = fonts;
    state_->fontsMode = true;
    updateStringAndFont();
}

const LocalizationFonts& Label::getLocalizationFonts() const {
    return state_->localizationFonts;
}

void Label::setFontOptConfig(const FontOptConfig& config) {
    state_->fontOptConfig = config;
    updateStringAndFont();
}

const FontOptConfig& Label::getFontOptConfig() const {
    return state_->fontOptConfig;
}

void Label::setDefaultFont(const std::string& path) {
    state_->defaultFont = path;
    state_->fontsMode = true;
    updateStringAndFont();
}

// The font comes before the text in each branch because setString() depends on the font type: for
// example, it shapes Arabic only for a bitmap font.
void Label::updateStringAndFont() {
    State& s = *state_;
    LabelLocalizer& localizer = LabelLocalizer::current();
    const std::string& key = s.localizationString;
    if (!s.fontsMode) {
        setString(getLocalizationString(key));
    } else if (localizer.usesOptimizedFont(s.localizationModelV2, s.localizationModel)) {
        useOptimizedFont();
        setString(getLocalizationString(key));
    } else if (s.localizationModelV2.enabled && !s.localizationModelV2.lanFile.empty()) {
        std::string text, font;
        const bool isFound = localizer.getStringAndFont(key, s.localizationModelV2, s.localizationModel,
                                                        s.localizationFonts, &text, &font);
        // An empty font path means the default font. If no translation is found, the label keeps
        // its bitmap font.
        if (isFound)
            setBMFontFilePath(font.empty() ? s.defaultFont : font);
        else if (s.type != LabelType::BMFont)
            setBMFontFilePath(s.defaultFont);
        // Without a translation `text` holds the key, so the key is shown.
        setString(text);
    } else {
        // Reached if the V2 model is disabled or its `lanFile` is empty, so only the other model
        // is consulted.
        setBMFontFilePath(s.defaultFont);
        setString(localizer.getString(key, s.localizationModel));
    }
}

// The system font settings act as the fallback if `fontTTF` is not an existing file or cannot be
// loaded. The outline must be set before the last step, which reads its size back through
// getOutlineSize().
void Label::useOptimizedFont() {
    const FontOptConfig& config = state_->fontOptConfig;
    setSystemFontName(config.fontTTF);
    setSystemFontSize(config.fontSize);
    setTextColor(config.fontColor);
    enableOutline(config.outlineColor, config.outlineSize);
    if (FileUtils::getInstance()->isFileExist(config.fontTTF))
        setTTFConfig({config.fontTTF, config.fontSize, getOutlineSize()});
}

void Label::updatePlaceHolderContent(const std::string& first, const std::string& second,
                                     const std::string& third, const std::string& fourth) {
    state_->placeHolderContents = {first, second, third, fourth};
    fillPlaceHolders();
}

// Needs four entries in `placeHolderContents`. The template is copied, so its markers survive for
// the next call. For example, "#!1/#!2" with untranslated contents "3" and "5" gives "3/5";
// contents without a marker are ignored.
void Label::fillPlaceHolders() {
    static constexpr std::array<std::string_view, 4> markers = {"#!1", "#!2", "#!3", "#!4"};
    State& s = *state_;
    std::string text = s.placeHolderTemplate;
    for (size_t i = 0; i < markers.size(); ++i) {
        if (const size_t place = text.find(markers[i]); place != std::string::npos)
            text.replace(place, markers[i].size(), getLocalizationString(s.placeHolderContents[i]));
    }
    s.fillingPlaceHolders = true;
    setString(text);
}

void Label::onLanguageChanged() {
    const State& s = *state_;
    // With no model enabled, returning here keeps the current text from being replaced by a lookup
    // of the key.
    if (!s.localizationModelV2.enabled && !s.localizationModel.enabled)
        return;
    updateStringAndFont();
    // The contents are empty until placeholders are first used, and fillPlaceHolders() would then
    // index past the end.
    if (!s.placeHolderContents.empty())
        fillPlaceHolders();
}

}  // namespace engine
