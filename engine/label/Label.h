#pragma once

#include <memory>
#include <string>

#include "engine/label/LocalizationRecords.h"
#include "engine/label/TextAlignment.h"
#include "engine/scene/Node.h"

namespace engine {

class FontAtlas;

/// The settings for drawing text with a font file.
struct TTFConfig {
    std::string fontFilePath;
    float fontSize = 12;
    /// The outline width in points; 0 means no outline.
    int outlineSize = 0;
};

/// A node that draws a string with a bitmap font, a font file or a system font. Setting a font switches the
/// label to that font type. The content size is up to date immediately after every setter.
class Label : public Node {
public:
    enum class LabelType { TTF, BMFont, SystemFont };

    static Label* create();
    /// Creates a label. This function and createWithTTF() return null if the font cannot be loaded.
    static Label* createWithBMFont(const std::string& bmFontPath, const std::string& text,
                                   TextHAlignment alignment = TextHAlignment::Left, int maxLineWidth = 0);
    static Label* createWithTTF(const TTFConfig& config, const std::string& text,
                                TextHAlignment alignment = TextHAlignment::Left, int maxLineWidth = 0);
    static Label* createWithTTF(const std::string& text, const std::string& fontFile, float fontSize);
    static Label* createWithSystemFont(const std::string& text, const std::string& font, float fontSize);

    Label();
    bool init() override;

    LabelType getLabelType() const;

    /// Sets the text. Does nothing if it is unchanged. With a bitmap font, Arabic text is stored in its
    /// shaped display form, which getString() then returns. Chinese, Japanese, Korean, Arabic or Cyrillic
    /// text switches a label that uses a font file to the system font.
    virtual void setString(const std::string& text);
    const std::string& getString() const;

    /// Switches to a bitmap font. Returns false and keeps the old font if the path is empty or cannot be
    /// loaded. A `fontSize` of 0 uses the font's native size.
    bool setBMFontFilePath(const std::string& path, Vec2 imageOffset = {}, float fontSize = 0);
    /// Returns the bitmap font in use, which may be the one that the label's merge area has for this text.
    const std::string& getBMFontFilePath() const;
    /// Returns the bitmap font that was asked for, which has all characters.
    const std::string& getBMFontSource() const;
    /// Chooses again between the bitmap font and the one that its merge area has for this text. Call this
    /// after textures have been merged.
    void updateLabelWithBatchEnd();
    /// Switches to a font file. Returns false and keeps the old font if it cannot be loaded.
    bool setTTFConfig(const TTFConfig& config);
    const TTFConfig& getTTFConfig() const;
    void setSystemFontName(const std::string& name);
    const std::string& getSystemFontName() const;
    void setSystemFontSize(float size);
    float getSystemFontSize() const;
    /// Sets the size that a bitmap font is drawn at; 0 uses the font's native size.
    void setBMFontSize(float size);
    float getBMFontSize() const;

    /// Sets the size of the text box. A width or height of 0 fits the text; with width 0, lines wrap only at
    /// the `maxLineWidth` that the label was created with, if any.
    void setDimensions(float width, float height);
    const Size& getDimensions() const;
    void setAlignment(TextHAlignment horizontal, TextVAlignment vertical);
    void setHorizontalAlignment(TextHAlignment alignment);
    TextHAlignment getHorizontalAlignment() const;
    void setVerticalAlignment(TextVAlignment alignment);
    TextVAlignment getVerticalAlignment() const;
    /// Chooses what happens to lines that are wider than the text box: they wrap, which is the default, or
    /// the whole text is drawn smaller.
    void enableWrap(bool enable);
    bool isWrapEnabled() const;
    void setLineSpacing(float points);
    float getLineSpacing() const;
    int getStringNumLines() const;
    int getStringLength() const;

    // ---- Localization

    /// Shows the translation of `key`, or the key itself if the label's localization models provide none.
    void setLocalizationString(const std::string& key);
    const std::string& getLocalizationKey() const;
    /// Returns the translation of `key` in the current language, using this label's localization models.
    std::string getLocalizationString(const std::string& key) const;
    void setLocalizationModel(const LocalizationModel& model);
    const LocalizationModel& getLocalizationModel() const;
    void setLocalizationModelV2(const LocalizationModelV2& model);
    const LocalizationModelV2& getLocalizationModelV2() const;
    void setLocalizationFonts(const LocalizationFonts& fonts);
    const LocalizationFonts& getLocalizationFonts() const;
    void setFontOptConfig(const FontOptConfig& config);
    const FontOptConfig& getFontOptConfig() const;
    /// Sets the bitmap font for languages that have no font of their own.
    void setDefaultFont(const std::string& path);
    /// Reloads the text and the font for the current language. Every localization setter above calls this.
    void updateStringAndFont();
    /// Replaces the first occurrence of each of "#!1" to "#!4" with the translation of the matching argument.
    /// Each call starts again from the text with its placeholders intact.
    void updatePlaceHolderContent(const std::string& first, const std::string& second,
                                  const std::string& third, const std::string& fourth);

    // ---- Appearance

    /// Sets the text colour, which is multiplied by the node's colour. Bitmap fonts ignore it.
    void setTextColor(const Color4B& color);
    const Color4B& getTextColor() const;
    /// Sets the outline; a size of 0 removes it. Has no effect on bitmap fonts, whose outline is part
    /// of the image.
    void enableOutline(const Color4B& color, int size);
    void enableShadow(const Color4B& color, const Size& offset);
    /// Removes the outline and the shadow.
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
