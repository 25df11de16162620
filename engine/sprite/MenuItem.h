#pragma once

#include <functional>

#include "engine/scene/Node.h"

namespace engine {

/// Something that a menu offers for tapping.
class MenuItem : public Node {
public:
    using Callback = std::function<void(MenuItem*)>;

    MenuItem();

    /// Called with this item, which lives until the call returns.
    void setCallback(Callback callback) { callback_ = std::move(callback); }
    /// Calls back, if the item is enabled.
    void activate();

    /// Disabled items take no touches.
    virtual void setEnabled(bool enabled) { enabled_ = enabled; }
    bool isEnabled() const { return enabled_; }
    /// Whether a finger holds the item down. Set by the menu.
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
