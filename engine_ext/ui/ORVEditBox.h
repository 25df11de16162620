#pragma once

#include <functional>
#include <string>

#include "engine/ui/EditBox.h"

/// The edit box type of scene files. Its nine-slice background can be replaced at any time. Without a
/// background, the insets are 0.
class ORVEditBox : public engine::EditBox {
public:
    using TextureSource = engine::TextureSource;

    static ORVEditBox* create();
    /// Initializes a box of 100 x 30 points without a background.
    bool init() override;
    /// Initializes the box. It has no background if `name` is empty or the image cannot be found.
    bool initWithSizeAndBackgroundSprite(const engine::Size& size, const std::string& name,
                                         TextureSource source);

    /// Replaces the background image. An empty name removes the image, and an unknown name changes nothing.
    /// If several sprite sheets have a frame of that name, the one of `sheet` is shown.
    void loadBackgroundTexture(const std::string& name, TextureSource source, const std::string& sheet = "");

    void setInsetLeft(float inset);
    void setInsetTop(float inset);
    void setInsetRight(float inset);
    void setInsetBottom(float inset);
    float getInsetLeft() const;
    float getInsetTop() const;
    float getInsetRight() const;
    float getInsetBottom() const;
};

/// A delegate that forwards an edit box's events to two optional callbacks.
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
