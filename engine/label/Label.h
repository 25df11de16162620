#pragma once

#include <memory>
#include <string>

#include "engine/scene/Node.h"

namespace engine {

enum class TextHAlignment { Left, Center, Right };
enum class TextVAlignment { Top, Center, Bottom };

/// How a font file is drawn.
struct TTFConfig {
    std::string fontFilePath;
    float fontSize = 12;
    /// Points around each letter; 0 for none.
    int outlineSize = 0;
};

/// One text, from a bitmap font, a font file or the system's fonts; the kind can be switched at any time. The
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

    /// Setting the current text again does nothing.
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
    /// The size that a bitmap font is scaled from.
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
    void setAdditionalKerning(float points);
    float getAdditionalKerning() const;
    int getStringNumLines() const;
    int getStringLength() const;

    /// The letters' own colour, multiplied with the node's.
    void setTextColor(const Color4B& color);
    const Color4B& getTextColor() const;
    void enableOutline(const Color4B& color, int size);
    void enableShadow(const Color4B& color, const Size& offset);
    void disableEffect();
    int getOutlineSize() const;

    void setBlendFunc(BlendFunc blend);
    BlendFunc getBlendFunc() const;

    const Size& getContentSize() const override;
    Rect getBoundingBox() const override;
    void updateDisplayedColor(Color3B parentColor) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~Label() override;

private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
