/*
 * Turns touches into presses of menu items. Each handler passes the item under the finger, or
 * null, to select(), which keeps selected_ and the items' pressed state in step. While an item is
 * selected, a further touch is refused.
 */
#include "engine/sprite/Menu.h"

#include "engine/sprite/MenuItem.h"
#include "engine/ui/ScrollArea.h"

namespace engine {

Menu* Menu::create() {
    return engine::create<Menu>();
}

Menu::~Menu() = default;

bool Menu::init() {
    if (!Layer::init())
        return false;
    setTouchEnabled(true);
    return true;
}

void Menu::onExit() {
    // The menu may leave the scene in mid-touch, and the item must not stay pressed.
    select(nullptr);
    Layer::onExit();
}

bool Menu::onTouchBegan(Touch* touch, Event* /*event*/) {
    // One finger at a time.
    if (selected_)
        return false;
    select(findItem(touch));
    return selected_ != nullptr;
}

void Menu::onTouchMoved(Touch* touch, Event* /*event*/) {
    select(findItem(touch));
}

void Menu::onTouchEnded(Touch* touch, Event* /*event*/) {
    // The item's callback may release this menu, so keep it alive until the handler returns.
    const RefPtr<Menu> holder(this);
    // The item may have been hidden or removed since the last move.
    select(findItem(touch));
    const RefPtr<MenuItem> item = selected_;
    // Deselect first, so that the callback finds the item released. The local reference keeps the
    // item alive meanwhile.
    select(nullptr);
    if (item)
        item->activate();
}

void Menu::onTouchCancelled(Touch* /*touch*/, Event* /*event*/) {
    select(nullptr);
}

MenuItem* Menu::findItem(const Touch* touch) const {
    // Goes backwards, because later children are drawn on top. Only direct children are
    // considered.
    for (size_t i = children_.size(); i-- > 0;) {
        auto* item = dynamic_cast<MenuItem*>(children_.at(i));
        if (item && item->isVisibleInTree() && item->isEnabled() && ScrollArea::isTouchOn(*item, touch))
            return item;
    }
    return nullptr;
}

void Menu::select(MenuItem* item) {
    if (selected_ == item)
        return;
    // Keeps the old item alive until it has been told, since selected_ gives up its reference
    // first.
    const RefPtr<MenuItem> previous = selected_;
    selected_ = item;
    if (previous)
        previous->setSelected(false);
    if (item)
        item->setSelected(true);
}

}  // namespace engine
