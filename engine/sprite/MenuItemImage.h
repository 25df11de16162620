#pragma once

#include "engine/sprite/MenuItem.h"

namespace engine {

class Sprite;
class SpriteFrame;

/// A menu item with an image for each state. A state without an image shows the normal one.
class MenuItemImage : public MenuItem {
public:
    /// Creates an item without images.
    static MenuItemImage* create();
    bool init() override;

    /// Sets the normal image and resizes the item to fit it.
    void setNormalSpriteFrame(SpriteFrame* frame);
    void setSelectedSpriteFrame(SpriteFrame* frame);
    void setDisabledSpriteFrame(SpriteFrame* frame);

    void setEnabled(bool enabled) override;
    void setSelected(bool selected) override;

protected:
    ~MenuItemImage() override;

private:
    void showState();

    RefPtr<SpriteFrame> normal_;
    RefPtr<SpriteFrame> selected_;
    RefPtr<SpriteFrame> disabled_;
    RefPtr<Sprite> picture_;
};

}  // namespace engine
