#pragma once

#include <functional>
#include <string>

#include "engine/scene/Layer.h"

namespace engine {

class SpriteFrame;

/// Where a widget finds a picture. Scene files store these numbers.
enum class TextureSource { File = 0, SpriteFrame = 1 };

/// Base of the ready-made controls. A widget's own pictures are protected children: they are drawn below the
/// ordinary children and are not among them.
class Widget : public Layer {
public:
    enum class TouchEvent { Began, Moved, Ended, Cancelled };
    using TouchListener = std::function<void(RefCounted* sender, TouchEvent event)>;

    static Widget* create();
    Widget();
    /// Without size; touches are on.
    bool init() override;

    /// A dim widget shows its pictures for "disabled".
    void setBright(bool bright);
    bool isBright() const { return bright_; }

    /// Hears of each touch that the widget takes. There is one listener.
    void setTouchListener(TouchListener listener) { touchListener_ = std::move(listener); }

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

    /// Shows what the current state asks for.
    virtual void updateLook() {}
    /// A finger was lifted on the widget.
    virtual void onTap() {}

    /// A finger holds the widget down and is on it.
    bool isPressed() const { return pressed_; }
    /// Whether the finger is where the widget takes touches: on its content rectangle.
    virtual bool isTouchInside(const Touch* touch) const;
    /// Null for an unknown name, and for "".
    static SpriteFrame* findPicture(const std::string& name, TextureSource source);

private:
    void setPressed(bool pressed);
    void tell(TouchEvent event);

    RefVector<Node> protectedChildren_;
    TouchListener touchListener_;
    bool bright_ = true;
    bool pressed_ = false;
};

}  // namespace engine
