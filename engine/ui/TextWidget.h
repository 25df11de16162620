#pragma once

#include <string>

#include "engine/label/TextAlignment.h"
#include "engine/ui/Widget.h"

namespace engine {

class Label;

/// A widget that shows a string. Touches are disabled by default.
class TextWidget : public Widget {
public:
    /// `font` is a font file, or the name of a system font.
    static TextWidget* create(const std::string& text = {}, const std::string& font = {},
                              float fontSize = 12);
    bool init() override;

    void setString(const std::string& text);
    const std::string& getString() const;
    void setFont(const std::string& font, float size);
    void setTextColor(const Color4B& color);
    void enableOutline(const Color4B& color, int size);
    void enableShadow(const Color4B& color, const Size& offset);
    void setTextAlignment(TextHAlignment horizontal, TextVAlignment vertical);

protected:
    ~TextWidget() override;
    void updateLook() override;

private:
    void fitText();

    RefPtr<Label> label_;
};

}  // namespace engine
