#include "engine/sprite/MenuItem.h"

namespace engine {

MenuItem::MenuItem() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

MenuItem::~MenuItem() = default;

void MenuItem::activate() {
    if (!enabled_ || !callback_)
        return;
    const RefPtr<MenuItem> holder(this);
    // Call a copy, because the callback may replace itself.
    const Callback callback = callback_;
    callback(this);
}

}  // namespace engine
