#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/ui/TextEntry.h"
#include "engine/ui/Widget.h"

namespace engine {

class EditBox;
class Label;
class Scale9Sprite;
class ScrollArea;

/// Receives the editing events of an EditBox.
class EditBoxDelegate {
public:
    enum class EndAction { Other, Return };

    virtual ~EditBoxDelegate() = default;
    virtual void editBoxEditingDidBegin(EditBox* /*box*/) {}
    virtual void editBoxEditingDidEnd(EditBox* /*box*/) {}
    virtual void editBoxTextChanged(EditBox* /*box*/, const std::string& /*text*/) {}
    virtual void editBoxReturn(EditBox* /*box*/) = 0;
    virtual void editBoxEditingDidEndWithAction(EditBox* /*box*/, EndAction /*action*/) {}
};

/// A single-line text field. Tapping it opens the keyboard.
class EditBox : public Widget, private TextEntryClient {
public:
    static constexpr int passwordFlag = 0;

    /// Creates a box. The background is stretched to fill it, and may be null.
    static EditBox* create(const Size& size, Scale9Sprite* background = nullptr);
    EditBox();
    bool init() override;

    /// Sets the text, truncated to the maximum length, without notifying the delegate.
    void setText(const std::string& text);
    const std::string& getText() const { return request_.text; }
    /// Sets the text that is shown while the box is empty and not being edited.
    void setPlaceHolder(const std::string& text);
    const std::string& getPlaceHolder() const { return placeHolder_; }

    /// Sets the font, which is a font file or the name of a system font.
    void setFontName(const std::string& font);
    void setFontSize(int size);
    void setFontColor(const Color4B& color);

    /// Sets the maximum length in characters and truncates the text to it; 0 means no limit.
    void setMaxLength(int length);
    int getMaxLength() const { return request_.maxLength; }
    /// Selects the keyboard type: 0 accepts any text, and other values are defined by the platform.
    void setInputMode(int mode) { request_.inputMode = mode; }
    int getInputMode() const { return request_.inputMode; }
    void setInputFlag(int flag);
    int getInputFlag() const { return request_.inputFlag; }

    /// Sets the delegate without taking ownership.
    void setDelegate(EditBoxDelegate* delegate) { delegate_ = delegate; }
    /// Sets the delegate and owns it until the box is destroyed or this overload is called again.
    void setDelegate(std::unique_ptr<EditBoxDelegate> delegate);
    EditBoxDelegate* getDelegate() const { return delegate_; }

    void openKeyboard();
    void closeKeyboard();
    bool isEditing() const { return editing_; }

    void onExit() override;

protected:
    ~EditBox() override;
    void updateLook() override;
    void onTap() override;

    /// Replaces the background; null removes it.
    void setBackground(Scale9Sprite* background);
    Scale9Sprite* getBackground() const { return background_.get(); }

private:
    void onTextEntered(const std::string& text) override;
    void onTextEntryEnded(bool byReturn) override;
    void setFont();
    std::string getShownText() const;

    TextEntryRequest request_;
    std::string placeHolder_;
    std::string fontName_;
    int fontSize_ = 18;
    RefPtr<Scale9Sprite> background_;
    // Clips the text to the box.
    RefPtr<ScrollArea> textArea_;
    RefPtr<Label> label_;
    EditBoxDelegate* delegate_ = nullptr;
    std::unique_ptr<EditBoxDelegate> ownDelegate_;
    bool editing_ = false;
};

}  // namespace engine
