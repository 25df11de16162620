#pragma once

#include <string>

#include "engine/label/LocalizationRecords.h"

namespace engine {

/// Wants to know when the current language changes.
class I18nListener {
public:
    virtual ~I18nListener() = default;
    virtual void onLanguageChanged(const std::string& code) = 0;
};

/// What labels ask of the layer that knows the languages. Without one every text is its own key.
class LabelLocalizer {
public:
    virtual ~LabelLocalizer() = default;

    /// The text of `key` in the current language; the key itself when there is none.
    virtual std::string getString(const std::string& key, const LocalizationModelV2& model) = 0;
    virtual std::string getString(const std::string& key, const LocalizationModel& model) = 0;

    /// Text and bitmap font of `key` together. On false `text` is the key and `font` stays.
    virtual bool getStringAndFont(const std::string& key, const LocalizationModelV2& modelV2,
                                  const LocalizationModel& model, const LocalizationFonts& fonts,
                                  std::string* text, std::string* font) = 0;

    /// Whether the current language is drawn with the font of a FontOptConfig in place of bitmap fonts.
    virtual bool usesOptimizedFont(const LocalizationModelV2& modelV2,
                                   const LocalizationModel& model) const = 0;

    /// Arabic text in the order and the letter forms in which it is drawn from left to right.
    virtual std::string prepareArabic(const std::string& text) = 0;

    virtual void addListener(I18nListener* listener) = 0;
    virtual void removeListener(I18nListener* listener) = 0;

    /// Not owned; null removes it.
    static void install(LabelLocalizer* localizer);
    /// The installed one, or one that knows no language.
    static LabelLocalizer& current();
};

}  // namespace engine
