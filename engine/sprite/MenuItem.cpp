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
    // A copy: the callback may set another one.
    const Callback callback = callback_;
    callback(this);
}

}  // namespace engine
