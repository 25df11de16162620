/*
 * Connects the engine's labels to the two localization managers through one stateless adapter.
 * Requests go to LocalizationMgrV2, except for the string lookup that takes only a
 * LocalizationModel, which goes to LocalizationMgr. installLocalizationHooks() registers the
 * adapter with the engine.
 */
#include "engine_ext/localization/LocalizationHooks.h"

#include "engine/label/LabelLocalizer.h"
#include "engine_ext/localization/LocalizationMgr.h"
#include "engine_ext/localization/LocalizationMgrV2.h"

namespace {

using engine::LocalizationFonts;
using engine::LocalizationModel;
using engine::LocalizationModelV2;

class ManagedLanguages final : public engine::LabelLocalizer {
public:
    std::string getString(const std::string& key, const LocalizationModelV2& model) override {
        return manager().getString(key, model);
    }
    // LocalizationMgr has its own current language, so this result can be in another language than
    // getLanguage() reports unless both managers are set.
    std::string getString(const std::string& key, const LocalizationModel& model) override {
        return LocalizationMgr::getInstance()->getString(key, model);
    }
    bool getStringAndFont(const std::string& key, const LocalizationModelV2& modelV2,
                          const LocalizationModel& model, const LocalizationFonts& fonts, std::string* text,
                          std::string* font) override {
        return manager().getStringAndFont(key, modelV2, model, fonts, text, font);
    }
    bool usesOptimizedFont(const LocalizationModelV2& modelV2,
                           const LocalizationModel& model) const override {
        return manager().getIsUseOptiomizationFont(modelV2, model);
    }
    std::string getLanguage() const override { return manager().getCurrentLanguageCode(); }
    std::string prepareArabic(const std::string& text) override { return manager().transormArabic(text); }
    void addListener(engine::I18nListener* listener) override { manager().addListener(listener); }
    void removeListener(engine::I18nListener* listener) override { manager().removeListener(listener); }

private:
    static LocalizationMgrV2& manager() { return *LocalizationMgrV2::getInstance(); }
};

}  // namespace

void installLocalizationHooks() {
    // The adapter is created on the first call and never destroyed, so the installed pointer stays
    // valid until the process ends. Further calls install the same object.
    static ManagedLanguages& languages = *new ManagedLanguages;
    engine::LabelLocalizer::install(&languages);
}
