#pragma once

#include <string>

#include "engine/scene/Layer.h"

namespace engine {

class SpriteFrame;

/// Whether a widget's image name refers to a file or a sprite frame. Scene files store these numbers.
enum class TextureSource { File = 0, SpriteFrame = 1 };

/// The base class of the ready-made controls. A widget's own images are protected children: they are not in
/// the ordinary child list, and are drawn below all ordinary children whose z order is 0 or more.
class Widget : public Layer {
public:
    static Widget* create();
    Widget();
    /// Initializes the widget with zero size and touches enabled.
    bool init() override;

    /// Sets the widget's look. A widget that is not bright shows its "disabled" images, but
    /// still takes touches.
    void setBright(bool bright);
    bool isBright() const { return bright_; }

    void addProtectedChild(Node* child, int localZOrder = 0);
    void removeProtectedChild(Node* child, bool cleanup = true);
    const RefVector<Node>& getProtectedChildren() const { return protectedChildren_; }

    void removeChild(Node* child, bool cleanup = true) override;
    void setContentSize(const Size& size) override;
    void updateDisplayedColor(Color3B parentColor) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void onEnter() override;
    void onExit() override;
    void cleanup() override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) override;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    ~Widget() override;

    // For subclasses.

    /// Updates the widget's appearance to match its current state.
    virtual void updateLook() {}
    /// Called when a touch ends inside the widget.
    virtual void onTap() {}

    /// Returns true while a touch that began on the widget is inside it.
    bool isPressed() const { return pressed_; }
    /// Returns true if the touch is inside the widget's touch area, which by default is
    /// the content rectangle.
    virtual bool isTouchInside(const Touch* touch) const;
    /// Returns the frame for an image name, or null if the name is empty or unknown. If several sprite sheets
    /// have a frame of that name, returns the one of `sheet`.
    static SpriteFrame* findPicture(const std::string& name, TextureSource source, const std::string& sheet);

private:
    void setPressed(bool pressed);

    RefVector<Node> protectedChildren_;
    bool bright_ = true;
    bool pressed_ = false;
};

}  // namespace engine
