#pragma once

#include <functional>
#include <string>

#include "engine/ui/EditBox.h"

/// The edit box of scene files. Its nine-slice background may be replaced at any time; without one the insets
/// are 0.
class ORVEditBox : public engine::EditBox {
public:
    using TextureSource = engine::TextureSource;

    static ORVEditBox* create();
    /// 100 x 30 points, without a background.
    bool init() override;
    /// An empty or unknown picture name gives no background.
    bool initWithSizeAndBackgroundSprite(const engine::Size& size, const std::string& name,
                                         TextureSource source);

    /// "" takes the picture away; an unknown one changes nothing.
    void loadBackgroundTexture(const std::string& name, TextureSource source);

    void setInsetLeft(float inset);
    void setInsetTop(float inset);
    void setInsetRight(float inset);
    void setInsetBottom(float inset);
    float getInsetLeft() const;
    float getInsetTop() const;
    float getInsetRight() const;
    float getInsetBottom() const;
};

/// Hands an edit box's news to two callbacks, each of which may be empty.
class ORVEditBoxDelegate : public engine::EditBoxDelegate {
public:
    using Callback = std::function<void(engine::RefCounted* box)>;

    void setTextChangeEvent(Callback callback) { textChanged_ = std::move(callback); }
    void setReturnEvent(Callback callback) { returned_ = std::move(callback); }

    void editBoxTextChanged(engine::EditBox* box, const std::string& text) override;
    void editBoxReturn(engine::EditBox* box) override;

private:
    Callback textChanged_;
    Callback returned_;
};
