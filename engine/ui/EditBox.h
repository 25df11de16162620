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

/// Hears of what happens to a box.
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

/// A field of one line that the player types into after a tap on it.
class EditBox : public Widget, private TextEntryClient {
public:
    static constexpr int passwordFlag = 0;

    /// The background, stretched to the box, may be null.
    static EditBox* create(const Size& size, Scale9Sprite* background = nullptr);
    EditBox();
    bool init() override;

    /// Tells the delegate nothing. Text beyond the longest length is cut off.
    void setText(const std::string& text);
    const std::string& getText() const { return request_.text; }
    /// Shown while there is no text.
    void setPlaceHolder(const std::string& text);
    const std::string& getPlaceHolder() const { return placeHolder_; }

    /// A font file, or the name of a system font.
    void setFontName(const std::string& font);
    void setFontSize(int size);
    void setFontColor(const Color4B& color);

    /// In characters; 0 for any length.
    void setMaxLength(int length);
    int getMaxLength() const { return request_.maxLength; }
    /// 0 for any text; further numbers are keyboards that the platform knows.
    void setInputMode(int mode) { request_.inputMode = mode; }
    int getInputMode() const { return request_.inputMode; }
    void setInputFlag(int flag);
    int getInputFlag() const { return request_.inputFlag; }

    /// Not retained.
    void setDelegate(EditBoxDelegate* delegate) { delegate_ = delegate; }
    /// The box keeps this one until it dies, or until it is given another to keep.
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

    /// Null for none.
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
    // Cuts the text to the box.
    RefPtr<ScrollArea> textArea_;
    RefPtr<Label> label_;
    EditBoxDelegate* delegate_ = nullptr;
    std::unique_ptr<EditBoxDelegate> ownDelegate_;
    bool editing_ = false;
};

}  // namespace engine
