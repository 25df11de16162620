#pragma once

#include "engine/scene/Node.h"

namespace engine {

class Event;
class EventListener;
class Touch;
struct Acceleration;

/// A node of the window's size that can take touches, keys and accelerometer readings. All switches are off
/// at first. Touches arrive one by one, topmost drawn layer first.
class Layer : public Node {
public:
    static Layer* create();
    Layer();
    bool init() override;

    virtual void setTouchEnabled(bool enabled);
    virtual bool isTouchEnabled() const { return touchListener_ != nullptr; }
    /// Whether a touch that this layer takes is hidden from those below. On at first.
    virtual void setSwallowsTouches(bool swallow);
    virtual bool isSwallowsTouches() const { return swallowsTouches_; }

    virtual void setKeyboardEnabled(bool enabled);
    bool isKeyboardEnabled() const { return keyListener_ != nullptr; }
    virtual void setAccelerometerEnabled(bool enabled);
    bool isAccelerometerEnabled() const { return accelerometerListener_ != nullptr; }

    /// Answers whether the layer takes the touch; only then do the other three follow.
    virtual bool onTouchBegan(Touch* touch, Event* event);
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);
    virtual void onKeyReleased(int keyCode, Event* event);
    virtual void onAcceleration(const Acceleration& acceleration, Event* event);

protected:
    ~Layer() override;

    /// The registered touch listener, or null while touch is off.
    RefPtr<EventListener> touchListener_;

private:
    RefPtr<EventListener> keyListener_;
    RefPtr<EventListener> accelerometerListener_;
    bool swallowsTouches_ = true;
};

}  // namespace engine
