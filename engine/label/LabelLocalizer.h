#pragma once

#include <string>

#include "engine/label/LocalizationRecords.h"

namespace engine {

/// A listener that is notified when the current language changes.
class I18nListener {
public:
    virtual ~I18nListener() = default;
    virtual void onLanguageChanged(const std::string& code) = 0;
};

/// Interface through which labels reach the localization layer. If none is installed, every key
/// translates to itself.
class LabelLocalizer {
public:
    virtual ~LabelLocalizer() = default;

    /// Returns the translation of `key` in the current language, or the key itself if there is none.
    virtual std::string getString(const std::string& key, const LocalizationModelV2& model) = 0;
    virtual std::string getString(const std::string& key, const LocalizationModel& model) = 0;

    /// Looks up both the translation of `key` and its bitmap font. If there is no translation, returns false,
    /// sets `text` to the key and leaves `font` unchanged.
    virtual bool getStringAndFont(const std::string& key, const LocalizationModelV2& modelV2,
                                  const LocalizationModel& model, const LocalizationFonts& fonts,
                                  std::string* text, std::string* font) = 0;

    /// Returns true if the current language uses the font of a FontOptConfig instead of bitmap fonts.
    virtual bool usesOptimizedFont(const LocalizationModelV2& modelV2,
                                   const LocalizationModel& model) const = 0;

    /// Returns the code of the current language, such as "pt-BR", or "" if it is unknown.
    virtual std::string getLanguage() const = 0;

    /// Returns Arabic text shaped and reordered for drawing from left to right.
    virtual std::string prepareArabic(const std::string& text) = 0;

    virtual void addListener(I18nListener* listener) = 0;
    virtual void removeListener(I18nListener* listener) = 0;

    /// Installs `localizer` without taking ownership. Null uninstalls it.
    static void install(LabelLocalizer* localizer);
    /// Returns the installed localizer, or a default one that translates nothing.
    static LabelLocalizer& current();
};

}  // namespace engine
