#pragma once

#include <functional>

#include "engine/scene/Node.h"

namespace engine {

/// A tappable item of a Menu.
class MenuItem : public Node {
public:
    using Callback = std::function<void(MenuItem*)>;

    MenuItem();

    /// Sets the callback for activate(). It receives this item, which is retained during the call.
    void setCallback(Callback callback) { callback_ = std::move(callback); }
    /// Runs the callback. Does nothing if the item is disabled.
    void activate();

    /// Enables or disables the item. A disabled item ignores touches.
    virtual void setEnabled(bool enabled) { enabled_ = enabled; }
    bool isEnabled() const { return enabled_; }
    /// Sets whether the item is being pressed. Called by the menu.
    virtual void setSelected(bool selected) { selected_ = selected; }
    bool isSelected() const { return selected_; }

protected:
    ~MenuItem() override;

private:
    Callback callback_;
    bool enabled_ = true;
    bool selected_ = false;
};

}  // namespace engine
