#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/WeakPtr.h"
#include "engine/scene/Layer.h"

namespace engine {

/// The events of a control. They are bit flags, because scene files store combinations of them.
struct ControlEvent {
    static constexpr int touchDown = 1;
    static constexpr int dragInside = 2;
    static constexpr int dragOutside = 4;
    static constexpr int dragEnter = 8;
    static constexpr int dragExit = 16;
    static constexpr int touchUpInside = 32;
    static constexpr int touchUpOutside = 64;
    static constexpr int touchCancel = 128;
};

/// A layer that turns touches into control events and sends them to its registered targets.
class Control : public Layer {
public:
    enum class State { Normal = 1, Highlighted = 2, Disabled = 4 };
    using Handler = std::function<void(RefCounted* sender, int event)>;

    static Control* create();
    /// Enables touches and swallows them, so that they do not reach the nodes below.
    bool init() override;

    virtual void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }
    virtual void setSelected(bool selected);
    bool isSelected() const { return selected_; }
    virtual void setHighlighted(bool highlighted);
    bool isHighlighted() const { return highlighted_; }
    State getState() const { return state_; }

    /// Calls `handler` for each of `events`, until the target is destroyed. The target is retained only
    /// during the call. With a null target the handler lasts as long as the control.
    void addTarget(RefCounted* target, Handler handler, int events);
    /// Unsubscribes all of the target's handlers from `events`.
    void removeTarget(const RefCounted* target, int events = ~0);
    /// Calls the handlers that are registered for `event`, in the order in which they were added.
    void sendEvent(int event);

    /// Returns true if the touch is inside the content rectangle.
    bool isTouchInside(const Touch* touch) const;

    /// Called after every change that may affect the control's layout or appearance.
    virtual void needsLayout() {}

protected:
    ~Control() override;

    State state_ = State::Normal;

private:
    struct Entry {
        WeakPtr<RefCounted> target;
        bool hasTarget;
        Handler handler;
        int events;
        uint32_t id;
    };

    std::vector<Entry> entries_;
    uint32_t lastId_ = 0;
    bool enabled_ = true;
    bool selected_ = false;
    bool highlighted_ = false;
};

}  // namespace engine
