#pragma once

#include "engine/scene/Layer.h"

namespace engine {

class MenuItem;

/// A layer whose menu items can be tapped. A touch may slide from item to item; the item under it when it
/// ends is activated.
class Menu : public Layer {
public:
    static Menu* create();
    bool init() override;
    void onExit() override;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    ~Menu() override;

private:
    /// Returns the topmost visible, enabled item under the touch, or null.
    MenuItem* findItem(const Touch* touch) const;
    void select(MenuItem* item);

    RefPtr<MenuItem> selected_;
};

}  // namespace engine
