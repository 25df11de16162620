#pragma once

#include <memory>
#include <string>

#include "engine/label/LocalizationRecords.h"
#include "engine/label/TextAlignment.h"
#include "engine/scene/Node.h"

namespace engine {

class FontAtlas;

/// How a font file is drawn.
struct TTFConfig {
    std::string fontFilePath;
    float fontSize = 12;
    /// Points around each letter; 0 for none.
    int outlineSize = 0;
};

/// One text, from a bitmap font, a font file or the system's fonts; setting a font switches the kind. The
/// content size is right immediately after every setter.
class Label : public Node {
public:
    enum class LabelType { TTF, BMFont, SystemFont };

    static Label* create();
    /// Null when the font cannot be loaded.
    static Label* createWithBMFont(const std::string& bmFontPath, const std::string& text,
                                   TextHAlignment alignment = TextHAlignment::Left, int maxLineWidth = 0);
    static Label* createWithTTF(const TTFConfig& config, const std::string& text,
                                TextHAlignment alignment = TextHAlignment::Left, int maxLineWidth = 0);
    static Label* createWithTTF(const std::string& text, const std::string& fontFile, float fontSize);
    static Label* createWithSystemFont(const std::string& text, const std::string& font, float fontSize);

    Label();
    bool init() override;

    LabelType getLabelType() const;

    /// Setting the current text again does nothing. Arabic text becomes the current text in the form in which
    /// a bitmap font draws it; Chinese, Japanese, Korean, Arabic and Cyrillic text takes a label without a
    /// bitmap font to the system's fonts.
    virtual void setString(const std::string& text);
    const std::string& getString() const;

    /// A path that cannot be loaded, "" included, returns false and keeps the old font. Size 0 is the font's
    /// own.
    bool setBMFontFilePath(const std::string& path, Vec2 imageOffset = {}, float fontSize = 0);
    const std::string& getBMFontFilePath() const;
    bool setTTFConfig(const TTFConfig& config);
    const TTFConfig& getTTFConfig() const;
    void setSystemFontName(const std::string& name);
    const std::string& getSystemFontName() const;
    void setSystemFontSize(float size);
    float getSystemFontSize() const;
    /// The size that a bitmap font is drawn at; 0 is the font's own.
    void setBMFontSize(float size);
    float getBMFontSize() const;

    /// Width 0 never wraps; height 0 grows with the text.
    void setDimensions(float width, float height);
    const Size& getDimensions() const;
    void setAlignment(TextHAlignment horizontal, TextVAlignment vertical);
    void setHorizontalAlignment(TextHAlignment alignment);
    TextHAlignment getHorizontalAlignment() const;
    void setVerticalAlignment(TextVAlignment alignment);
    TextVAlignment getVerticalAlignment() const;
    void enableWrap(bool enable);
    bool isWrapEnabled() const;
    void setLineSpacing(float points);
    float getLineSpacing() const;
    int getStringNumLines() const;
    int getStringLength() const;

    // ---- Localization

    /// Shows the text of `key`, which is the key itself unless a localization record below knows better.
    void setLocalizationString(const std::string& key);
    const std::string& getLocalizationKey() const;
    /// The text of `key` in the current language, by the records of this label.
    std::string getLocalizationString(const std::string& key) const;
    void setLocalizationModel(const LocalizationModel& model);
    const LocalizationModel& getLocalizationModel() const;
    void setLocalizationModelV2(const LocalizationModelV2& model);
    const LocalizationModelV2& getLocalizationModelV2() const;
    void setLocalizationFonts(const LocalizationFonts& fonts);
    const LocalizationFonts& getLocalizationFonts() const;
    void setFontOptConfig(const FontOptConfig& config);
    const FontOptConfig& getFontOptConfig() const;
    /// The bitmap font for languages without one of their own.
    void setDefaultFont(const std::string& path);
    /// Reads text and font again for the current language. Every setter above does.
    void updateStringAndFont();
    /// Fills "#!1" to "#!4", the first of each, with the localized texts of the arguments. The next fill
    /// starts from the unfilled text again.
    void updatePlaceHolderContent(const std::string& first, const std::string& second,
                                  const std::string& third, const std::string& fourth);

    // ---- Looks

    /// The letters' own colour, multiplied with the node's. Bitmap fonts bring their own and ignore it.
    void setTextColor(const Color4B& color);
    const Color4B& getTextColor() const;
    /// Size 0 switches it off. Bitmap fonts have no outline but the one in their pictures.
    void enableOutline(const Color4B& color, int size);
    void enableShadow(const Color4B& color, const Size& offset);
    /// Neither outline nor shadow.
    void disableEffect();
    int getOutlineSize() const;

    void setBlendFunc(BlendFunc blend);
    BlendFunc getBlendFunc() const;

    const Size& getContentSize() const override;
    Rect getBoundingBox() const override;
    const Mat4& getNodeToParentTransform() const override;
    void updateDisplayedColor(Color3B parentColor) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~Label() override;

private:
    struct State;

    void setFontKind(LabelType type);
    void adaptTextToFont();
    void updateContent() const;
    FontAtlas* findFontAtlas() const;
    void updateQuads();
    void addLayer(int layer);
    void updateQuadColors();

    void useOptimizedFont();
    void fillPlaceHolders();
    void onLanguageChanged();

    std::unique_ptr<State> state_;
};

}  // namespace engine
