/*
 * Shows one line of text, or a placeholder, and has TextEntry edit it. A tap leads to
 * openKeyboard(), typed text arrives in onTextEntered(), and the session ends in
 * onTextEntryEnded(), which closeKeyboard() also calls itself. request_ holds both the current
 * text and the settings that are handed to TextEntry. Changes to the text, font, flag or
 * background end in updateLook(), which derives the label's string, opacity and position from the
 * stored values.
 */
#include "engine/ui/EditBox.h"

#include <algorithm>
#include <utility>

#include "engine/base/Utf8.h"
#include "engine/label/Label.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/ui/LabelFont.h"
#include "engine/ui/ScrollArea.h"

namespace engine {
namespace {

// The gap between the text and the left and right edges of the box.
constexpr float margin = 5;
constexpr uint8_t placeHolderOpacity = 128;

// Returns the first `length` characters, or all of them if `length` is 0. Returns "" for malformed UTF-8.
std::string cut(const std::string& text, int length) {
    // The limit counts code points, because a cut between bytes could split a character: "né!" cut
    // to 2 gives "né", which is 3 bytes.
    std::u32string characters;
    utf8ToUtf32(text, &characters);
    if (length > 0 && characters.size() > static_cast<size_t>(length))
        characters.resize(static_cast<size_t>(length));
    std::string result;
    utf32ToUtf8(characters, &result);
    return result;
}

}  // namespace

EditBox* EditBox::create(const Size& size, Scale9Sprite* background) {
    EditBox* const box = engine::create<EditBox>();
    if (box) {
        box->setBackground(background);
        box->setContentSize(size);
    }
    return box;
}

EditBox::EditBox() = default;

EditBox::~EditBox() {
    // TextEntry was given this box as its client, so the session must end before the box is gone.
    TextEntry::stop(this);
}

bool EditBox::init() {
    // The area and the label are made before Widget::init(), because updateLook() is virtual and
    // dereferences both.
    textArea_ = adopt(new ScrollArea());
    label_ = Label::create();
    label_->setAnchorPoint({0, 0.5f});
    if (!textArea_->init() || !Widget::init())
        return false;
    // The area is there to clip; touches are left to the box, whose onTap() opens the keyboard.
    textArea_->setTouchEnabled(false);
    // Opacity has to cascade through the area and its container to reach the label, which
    // addChild() puts inside that container.
    textArea_->setCascadeOpacityEnabled(true);
    textArea_->getContainer()->setCascadeOpacityEnabled(true);
    textArea_->addChild(label_.get());
    addProtectedChild(textArea_.get(), 1);
    setFont();
    return true;
}

void EditBox::setBackground(Scale9Sprite* background) {
    // The caller may pass the current background, which is detached below before it is added
    // again.
    const RefPtr<Scale9Sprite> holder(background);
    removeProtectedChild(background_.get());
    background_ = background;
    if (background)
        addProtectedChild(background);
    updateLook();
}

// ---- Text

void EditBox::setText(const std::string& text) {
    request_.text = cut(text, request_.maxLength);
    updateLook();
}

void EditBox::setPlaceHolder(const std::string& text) {
    placeHolder_ = text;
    updateLook();
}

void EditBox::setFontName(const std::string& font) {
    fontName_ = font;
    setFont();
}

void EditBox::setFontSize(int size) {
    fontSize_ = size;
    setFont();
}

void EditBox::setFont() {
    setLabelFont(label_.get(), fontName_, static_cast<float>(fontSize_));
    updateLook();
}

void EditBox::setFontColor(const Color4B& color) {
    label_->setTextColor(color);
}

void EditBox::setMaxLength(int length) {
    request_.maxLength = std::max(length, 0);
    // Lowering the limit from 10 to 4 cuts "password" to "pass", and raising it later restores
    // nothing.
    setText(request_.text);
}

void EditBox::setInputFlag(int flag) {
    request_.inputFlag = flag;
    updateLook();
}

void EditBox::setDelegate(std::unique_ptr<EditBoxDelegate> delegate) {
    // The pointer is switched first, so that it already refers to the new delegate when the old
    // one is destroyed.
    delegate_ = delegate.get();
    ownDelegate_ = std::move(delegate);
}

std::string EditBox::getShownText() const {
    const std::string caret = editing_ ? "|" : "";
    if (request_.text.empty())
        return editing_ ? caret : placeHolder_;
    if (request_.inputFlag != passwordFlag)
        return request_.text + caret;
    // One asterisk stands for each character and not for each byte.
    std::u32string characters;
    utf8ToUtf32(request_.text, &characters);
    return std::string(characters.size(), '*') + caret;
}

void EditBox::updateLook() {
    const Size& size = getContentSize();
    if (background_) {
        background_->setPosition(size.width / 2, size.height / 2);
        background_->setContentSize(size);
    }
    label_->setString(getShownText());
    label_->setOpacity(request_.text.empty() && !editing_ ? placeHolderOpacity : 255);

    // A box narrower than both margins gets an empty area instead of a negative width.
    const Size area(std::max(size.width - 2 * margin, 0.0f), size.height);
    textArea_->setPosition(margin, 0);
    textArea_->setViewSize(area);
    // While editing, scroll a long text so that its end, where the user types, stays visible.
    const float overhang = std::max(label_->getContentSize().width - area.width, 0.0f);
    // In a box 110 wide the area is 100; a text of 130 is then placed at -30, so that its end
    // meets the right edge.
    label_->setPosition(editing_ ? -overhang : 0, size.height / 2);
}

// ---- Typing

void EditBox::onTap() {
    openKeyboard();
}

void EditBox::openKeyboard() {
    // If TextEntry refuses to start, the box stays as it was and the delegate hears nothing.
    if (editing_ || !TextEntry::start(this, request_))
        return;
    editing_ = true;
    updateLook();
    if (delegate_)
        delegate_->editBoxEditingDidBegin(this);
}

void EditBox::closeKeyboard() {
    if (!editing_)
        return;
    TextEntry::stop(this);
    onTextEntryEnded(false);
}

void EditBox::onExit() {
    closeKeyboard();
    Widget::onExit();
}

void EditBox::onTextEntered(const std::string& text) {
    // The cut may undo the change: with a limit of 3, typing "abcd" over "abc" does not notify the
    // delegate.
    const std::string old = request_.text;
    setText(text);
    // The delegate may release the last reference to this box.
    const RefPtr<EditBox> holder(this);
    if (request_.text != old && delegate_)
        delegate_->editBoxTextChanged(this, getText());
}

void EditBox::onTextEntryEnded(bool byReturn) {
    // Cleared before the delegate is called, so that the delegate can open the keyboard again.
    editing_ = false;
    updateLook();
    const RefPtr<EditBox> holder(this);
    if (delegate_)
        delegate_->editBoxEditingDidEnd(this);
    // Each call may replace or clear the delegate, so the pointer is tested anew every time.
    if (delegate_)
        delegate_->editBoxEditingDidEndWithAction(
            this, byReturn ? EditBoxDelegate::EndAction::Return : EditBoxDelegate::EndAction::Other);
    if (delegate_ && byReturn)
        delegate_->editBoxReturn(this);
}

}  // namespace engine
