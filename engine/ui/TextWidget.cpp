#include "engine/ui/TextWidget.h"

#include "engine/label/Label.h"
#include "engine/ui/LabelFont.h"

namespace engine {

TextWidget* TextWidget::create(const std::string& text, const std::string& font, float fontSize) {
    TextWidget* const widget = engine::create<TextWidget>();
    if (widget) {
        widget->setFont(font, fontSize);
        widget->setString(text);
    }
    return widget;
}

TextWidget::~TextWidget() = default;

bool TextWidget::init() {
    label_ = Label::create();
    if (!Widget::init())
        return false;
    setTouchEnabled(false);
    addProtectedChild(label_.get());
    return true;
}

void TextWidget::setString(const std::string& text) {
    label_->setString(text);
    fitText();
}

const std::string& TextWidget::getString() const {
    return label_->getString();
}

void TextWidget::setFont(const std::string& font, float size) {
    setLabelFont(label_.get(), font, size);
    fitText();
}

void TextWidget::setTextColor(const Color4B& color) {
    label_->setTextColor(color);
}

void TextWidget::enableOutline(const Color4B& color, int size) {
    label_->enableOutline(color, size);
    fitText();
}

void TextWidget::enableShadow(const Color4B& color, const Size& offset) {
    label_->enableShadow(color, offset);
}

void TextWidget::setTextAlignment(TextHAlignment horizontal, TextVAlignment vertical) {
    label_->setAlignment(horizontal, vertical);
}

void TextWidget::fitText() {
    setContentSize(label_->getContentSize());
}

void TextWidget::updateLook() {
    label_->setPosition(contentSize_.width / 2, contentSize_.height / 2);
}

}  // namespace engine
