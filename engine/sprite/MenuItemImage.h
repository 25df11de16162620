#pragma once

#include "engine/sprite/MenuItem.h"

namespace engine {

class Sprite;
class SpriteFrame;

/// A menu item with a picture for each of its states; where one is missing the normal picture shows.
class MenuItemImage : public MenuItem {
public:
    /// Without pictures.
    static MenuItemImage* create();
    bool init() override;

    /// The item takes this frame's size.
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
