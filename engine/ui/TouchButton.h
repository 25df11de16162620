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
    /// Sets the scale used while the button is highlighted. At other times the scale is 1.
    virtual void setScaleRatio(float ratio) { scaleRatio_ = ratio; }
    virtual float getScaleRatio() const { return scaleRatio_; }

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
    int dragTo(const Touch* touch);

    Size preferredSize_;
    float scaleRatio_ = 1.1f;
    bool zoomOnTouchDown_ = true;
    bool opacityModifyRGB_ = true;
    // True while a touch that began on the button is in progress.
    bool pushed_ = false;
};

}  // namespace engine
