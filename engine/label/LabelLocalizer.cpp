/*
 * Gives labels one shared localizer, with a fallback that returns keys unchanged while none is
 * installed. Labels call current() at each use, so a newly installed localizer serves the next
 * lookup.
 */
#include "engine/label/LabelLocalizer.h"

namespace engine {

namespace {

class NoLanguages final : public LabelLocalizer {
public:
    std::string getString(const std::string& key, const LocalizationModelV2&) override { return key; }
    std::string getString(const std::string& key, const LocalizationModel&) override { return key; }
    bool getStringAndFont(const std::string& key, const LocalizationModelV2&, const LocalizationModel&,
                          const LocalizationFonts&, std::string* text, std::string*) override {
        *text = key;
        return false;
    }
    bool usesOptimizedFont(const LocalizationModelV2&, const LocalizationModel&) const override {
        return false;
    }
    std::string getLanguage() const override { return ""; }
    std::string prepareArabic(const std::string& text) override { return text; }
    // Listeners are dropped, so one added before install() is not passed on to the installed
    // localizer.
    void addListener(I18nListener*) override {}
    void removeListener(I18nListener*) override {}
};

// Not owned, so the object must outlive its installation; install(nullptr) brings the fallback
// back.
LabelLocalizer* installed = nullptr;

}  // namespace

void LabelLocalizer::install(LabelLocalizer* localizer) {
    installed = localizer;
}

LabelLocalizer& LabelLocalizer::current() {
    static NoLanguages noLanguages;
    return installed ? *installed : noLanguages;
}

}  // namespace engine
