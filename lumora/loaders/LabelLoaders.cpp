/*
 * Fills labels from stored scene properties, using tables that pair each property name with a
 * setter. The bitmap font and TrueType loaders first register one shared table and then their own.
 * The loader for LabelPlus instead wraps most label setters so that they reach every label of the
 * stack, and picks out single labels by the index in a property name. The helpers at the top
 * settle cases in which two properties affect the same thing, such as the two localization models,
 * or the font name and its size.
 */
#include "lumora/loaders/LabelLoaders.h"

#include <charconv>
#include <string_view>

#include "engine/files/FileUtils.h"
#include "lumora/actions/LabelPlusActions.h"
#include "lumora/loaders/PropertyTable.h"
#include "lumora/reader/ORVReader.h"

namespace lumora {
namespace {

using namespace kind;
using engine::Label;

/// Setters shared by all label classes.
template <typename T>
void localize(T& label, const engine::LocalizationModel& model) {
    // The older model is recorded even when it has no effect on the text. The key is applied only
    // while the V2 model is not enabled, so V2 decides the text no matter which of the two
    // properties comes first.
    label.setLocalizationModel(model);
    if (model.enabled && !label.getLocalizationModelV2().enabled)
        label.setLocalizationString(model.key);
}
template <typename T>
void localizeV2(T& label, const engine::LocalizationModelV2& model) {
    // No check of the older model is needed here, since an enabled V2 model replaces whatever text
    // that one has set.
    label.setLocalizationModelV2(model);
    if (model.enabled)
        label.setLocalizationString(model.lanKey);
}
template <typename T>
void setDimensions(T& label, const engine::Size& dimensions) {
    // The stored value is one Size, while the setter wants width and height separately.
    label.setDimensions(dimensions.width, dimensions.height);
}

void setFontName(Label& label, const std::string& font) {
    // A name that exists as a file selects a TrueType font, and any other name is taken as that of
    // a system font.
    if (engine::FileUtils::getInstance()->isFileExist(font)) {
        // Starts from the label's current configuration, so settings other than the path, and the
        // size where it is carried over, are preserved.
        engine::TTFConfig config = label.getTTFConfig();
        config.fontFilePath = font;
        // If the size was stored before the font name, it was applied to the system font, so carry it over.
        if (label.getLabelType() == Label::LabelType::SystemFont)
            config.fontSize = label.getSystemFontSize();
        label.setTTFConfig(config);
    } else {
        label.setSystemFontName(font);
    }
}

// Handles the size for either order of the two properties. If the font name came first and made
// this a TrueType label, the size goes into its configuration. If the size comes first, say 30, it
// is kept as the system font size, and setFontName() later copies the 30 into the configuration.
void setFontSize(Label& label, float fontSize) {
    if (label.getLabelType() == Label::LabelType::TTF) {
        engine::TTFConfig config = label.getTTFConfig();
        config.fontSize = fontSize;
        label.setTTFConfig(config);
    } else {
        label.setSystemFontSize(fontSize);
    }
}

// The table is a function-local static, so it is built on first use and the returned reference
// stays valid for the loaders that register it.
const PropertyTable& commonLabelProperties() {
    static const PropertiesOf<Label> properties{
        {text, "string", &Label::setLocalizationString},
        {localization, "localization", localize<Label>},
        {localizationV2, "localizationV2", localizeV2<Label>},
        {integerLabeled, "horizontalAlignment", &Label::setHorizontalAlignment},
        {integerLabeled, "verticalAlignment", &Label::setVerticalAlignment},
        {size, "dimensions", setDimensions<Label>},
        {check, "enableWrap", &Label::enableWrap},
        {blendFunc, "blendFunc", &Label::setBlendFunc},
    };
    return properties;
}

/// Returns a setter that applies `setter` to every label of a LabelPlus.
template <typename Setter>
auto toEach(Setter setter) {
    // The value reaches only the labels that the stack holds at the time of the call; one added
    // later does not receive it. std::invoke lets the same wrapper take member functions such as
    // &Label::enableWrap and free functions such as setDimensions.
    return [setter](LabelPlus& stack, const auto& value) {
        for (Label* const label : stack.getLabels())
            std::invoke(setter, *label, value);
    };
}

/// Returns the label that a property name such as "color_2" (`prefix` plus an index) refers to, or null.
Label* findLabel(engine::Node* node, std::string_view name, std::string_view prefix) {
    if (!name.starts_with(prefix))
        return nullptr;
    const std::string_view number = name.substr(prefix.size());
    // A string_view need not end in a null character, so the end of the number is passed
    // explicitly.
    const char* const end = number.data() + number.size();
    int index = 0;
    const auto parsed = std::from_chars(number.data(), end, index);
    // The whole rest of the name must be a number. With the prefix "color_", the name "color_2"
    // gives index 2, while "color_" has no digits, "color_2x" leaves a character over and
    // "color_99999999999" does not fit an int, so these three give null.
    return parsed.ec == std::errc() && parsed.ptr == end ? getStackedLabel(node, index) : nullptr;
}

}  // namespace

LabelBMFontLoader::LabelBMFontLoader() {
    // The entries marked as ignored are known properties whose values have no effect on the label.
    static const PropertiesOf<Label> properties{
        {fntFile, "fntFile", &Label::setDefaultFont},
        {fontI18n, "fontI18n", &Label::setLocalizationFonts},
        {fontOptConfig, "fontOptConfig", &Label::setFontOptConfig},
        {floatValue, "lineSpace", &Label::setLineSpacing},
        {separatorCheck, "isOptimized", ignored},
        {fontTTF, "optimizationFont", ignored},
        {floatScale, "fontSize", ignored},
        {color3, "fontColor", ignored},
        {byte, "fontOpacity", ignored},
    };
    use(commonLabelProperties());
    use(properties);
}

LabelTTFLoader::LabelTTFLoader() {
    static const PropertiesOf<Label> properties{
        {fontTTF, "fontName", setFontName},
        {floatScale, "fontSize", setFontSize},
    };
    use(commonLabelProperties());
    use(properties);
}

LabelPlusLoader::LabelPlusLoader() {
    // The shared label table works on a Label and cannot be used for a stack, so its properties
    // are listed again with setters for LabelPlus.
    static const PropertiesOf<LabelPlus> properties{
        {text, "string", &LabelPlus::setLocalizationString},
        {localization, "localization", localize<LabelPlus>},
        {localizationV2, "localizationV2", localizeV2<LabelPlus>},
        {labelConfig, "labelConfig", &LabelPlus::setLabelConfigs},
        {fntFile, "fntFile", toEach(&Label::setDefaultFont)},
        {fontI18n, "fontI18n", toEach(&Label::setLocalizationFonts)},
        {fontOptConfig, "fontOptConfig", &LabelPlus::setFontOptConfig},
        {integerLabeled, "horizontalAlignment",
         [](LabelPlus& stack, int alignment) {
             // The cast is needed because toEach() forwards the value with its own type, and an
             // int does not convert implicitly to the alignment enumeration.
             toEach (&Label::setHorizontalAlignment)(stack, static_cast<engine::TextHAlignment>(alignment));
         }},
        {integerLabeled, "verticalAlignment",
         [](LabelPlus& stack, int alignment) {
             toEach (&Label::setVerticalAlignment)(stack, static_cast<engine::TextVAlignment>(alignment));
         }},
        {size, "dimensions", toEach(setDimensions<Label>)},
        {check, "enableWrap", toEach(&Label::enableWrap)},
        {floatValue, "lineSpace", toEach(&Label::setLineSpacing)},
        {blendFunc, "blendFunc", toEach(&Label::setBlendFunc)},
    };
    use(properties);
}

void LabelPlusLoader::onHandlePropTypeColor3(engine::Node* node, engine::Node* parent,
                                             const std::string& name, engine::Color3B color,
                                             ORVReader* reader) {
    // A plain "color", or an index without a label, finds nothing here and goes to the base class
    // like any other colour property.
    if (Label* const label = findLabel(node, name, "color_")) {
        label->setColor(color);
    } else {
        LoaderOf::onHandlePropTypeColor3(node, parent, name, color, reader);
    }
}

void LabelPlusLoader::onHandlePropTypeByte(engine::Node* node, engine::Node* parent, const std::string& name,
                                           uint8_t opacity, ORVReader* reader) {
    // Works as for colours: "opacity_0" sets the label with index 0, and a name that matches no
    // label is left to the base class.
    if (Label* const label = findLabel(node, name, "opacity_")) {
        label->setOpacity(opacity);
    } else {
        LoaderOf::onHandlePropTypeByte(node, parent, name, opacity, reader);
    }
}

OrvLabelLoader::OrvLabelLoader() {
    // Front and back have separate fonts, colours and opacities, so this table also stands alone
    // instead of adding to the shared one.
    static const PropertiesOf<OrvLabel> properties{
        {text, "string", &OrvLabel::setLocalizationString},
        {localizationV2, "localizationV2", localizeV2<OrvLabel>},
        {fntFile, "frontBMFntFile", &OrvLabel::setFrontBMFontFilePath},
        {fntFile, "backBMFntFile", &OrvLabel::setBackBMFontFilePath},
        {fontI18n, "frontFontI18n", &OrvLabel::setFrontLocalizationFonts},
        {fontI18n, "backFontI18n", &OrvLabel::setBackLocalizationFonts},
        {color3, "frontColor", &OrvLabel::setFrontColor},
        {color3, "backColor", &OrvLabel::setBackColor},
        // An OrvLabel has only a front and a back colour.
        {color3, "color", [](OrvLabel&, engine::Color3B) { logUnexpected("color"); }},
        {byte, "frontOpacity", &OrvLabel::setFrontOpacity},
        {byte, "backOpacity", &OrvLabel::setBackOpacity},
        {integerLabeled, "horizontalAlignment", &OrvLabel::setHorizontalAlignment},
        {integerLabeled, "verticalAlignment", &OrvLabel::setVerticalAlignment},
        {size, "dimensions", setDimensions<OrvLabel>},
        {check, "enableWrap", &OrvLabel::enableWrap},
        {floatValue, "lineSpace", &OrvLabel::setLineSpacing},
        {blendFunc, "blendFunc", &OrvLabel::setBlendFunc},
    };
    use(properties);
}

}  // namespace lumora
