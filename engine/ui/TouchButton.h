#pragma once

#include "engine/ui/Control.h"

namespace engine {

/// A control that can be pressed, dragged off and released, and that scales up while pressed. It draws
/// nothing itself; its children provide its appearance.
class TouchButton : public Control {
public:
    bool init() override;

    /// Sets the size of the touch area, which is also the content size.
    virtual void setPreferredSize(const Size& size);
    virtual Size getPreferredSize() const { return preferredSize_; }
    virtual void setZoomOnTouchDown(bool zoom) { zoomOnTouchDown_ = zoom; }
    virtual bool getZoomOnTouchDown() const { return zoomOnTouchDown_; }
    /// Sets how many times its own size the button has while it is highlighted.
    virtual void setScaleRatio(float ratio) { scaleRatio_ = ratio; }
    virtual float getScaleRatio() const { return scaleRatio_; }

    /// Set the button's own scale, which a press multiplies until the next of these calls. The getters return
    /// the product.
    void setScale(float scale) override;
    void setScale(float scaleX, float scaleY) override;
    void setScaleX(float scaleX) override { setScale(scaleX, ownScale_.y); }
    void setScaleY(float scaleY) override { setScale(ownScale_.x, scaleY); }

    /// Only stores the flag, because the button draws nothing itself. The default is true.
    void setOpacityModifyRGB(bool modify) override { opacityModifyRGB_ = modify; }
    bool isOpacityModifyRGB() const override { return opacityModifyRGB_; }

    void setHighlighted(bool highlighted) override;

    void onExit() override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    // Hooks for subclasses. Each is called just before the matching control event is sent.
    virtual void onPressed() {}
    virtual void onReleasedInside() {}
    /// Returns true if the touch has moved too far to count as a click, wherever it is now.
    virtual bool isPressCancelled(const Touch* /*touch*/) const { return false; }

private:
    class Zoom;

    int dragTo(const Touch* touch);
    void setZoom(float zoom);

    Size preferredSize_;
    Vec2 ownScale_{1, 1};
    float zoom_ = 1;
    float scaleRatio_ = 1.1f;
    bool zoomOnTouchDown_ = true;
    bool opacityModifyRGB_ = true;
    // True while a touch that began on the button is in progress.
    bool pushed_ = false;
};

}  // namespace engine
