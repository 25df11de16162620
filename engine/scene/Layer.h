#pragma once

#include "engine/scene/Node.h"

namespace engine {

class Event;
class EventListener;
class Touch;
struct Acceleration;

/// A window-sized node that can receive touches, keys and accelerometer readings. All three are disabled by
/// default. Touches are delivered one at a time, to the topmost layer first.
class Layer : public Node {
public:
    static Layer* create();
    Layer();
    bool init() override;

    virtual void setTouchEnabled(bool enabled);
    virtual bool isTouchEnabled() const { return touchListener_ != nullptr; }
    /// Sets whether a touch that this layer claims is hidden from the listeners below it. On by default.
    virtual void setSwallowsTouches(bool swallow);
    virtual bool isSwallowsTouches() const { return swallowsTouches_; }

    virtual void setKeyboardEnabled(bool enabled);
    bool isKeyboardEnabled() const { return keyListener_ != nullptr; }
    virtual void setAccelerometerEnabled(bool enabled);
    bool isAccelerometerEnabled() const { return accelerometerListener_ != nullptr; }

    /// Returns true to claim the touch. The other three touch handlers are called only for claimed touches.
    virtual bool onTouchBegan(Touch* touch, Event* event);
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);
    virtual void onKeyReleased(int keyCode, Event* event);
    virtual void onAcceleration(const Acceleration& acceleration, Event* event);

protected:
    ~Layer() override;

    /// The registered touch listener, or null while touch input is disabled.
    RefPtr<EventListener> touchListener_;

private:
    RefPtr<EventListener> keyListener_;
    RefPtr<EventListener> accelerometerListener_;
    bool swallowsTouches_ = true;
};

}  // namespace engine
