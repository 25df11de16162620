#pragma once

#include "engine/ui/Control.h"

namespace engine {

/// A control that a finger presses, drags off and releases. While held down it grows. Its picture is whatever
/// stands in it.
class TouchButton : public Control {
public:
    bool init() override;

    /// The touch area, which is also the content size.
    virtual void setPreferredSize(const Size& size);
    virtual Size getPreferredSize() const { return preferredSize_; }
    virtual void setZoomOnTouchDown(bool zoom) { zoomOnTouchDown_ = zoom; }
    virtual bool getZoomOnTouchDown() const { return zoomOnTouchDown_; }
    /// The scale while highlighted; 1 otherwise.
    virtual void setScaleRatio(float ratio) { scaleRatio_ = ratio; }
    virtual float getScaleRatio() const { return scaleRatio_; }

    void setHighlighted(bool highlighted) override;

    void onExit() override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    // For subclasses, each right before its control event is sent.
    virtual void onPressed() {}
    virtual void onReleasedInside() {}
    /// Whether the finger went too far for a click, wherever it is now.
    virtual bool isPressCancelled(const Touch* /*touch*/) const { return false; }

private:
    int dragTo(const Touch* touch);

    Size preferredSize_;
    float scaleRatio_ = 1.1f;
    bool zoomOnTouchDown_ = true;
    // A touch began on the button and has not ended.
    bool pushed_ = false;
};

}  // namespace engine
