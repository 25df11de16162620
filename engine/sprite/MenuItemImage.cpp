/*
 * Shows the state of a menu item by swapping the frame of a single child sprite. Each setter
 * stores its value and then calls showState(), which chooses the frame afresh, so the setters may
 * be called in any order once init() has created the sprite.
 */
#include "engine/sprite/MenuItemImage.h"

#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"

namespace engine {

MenuItemImage* MenuItemImage::create() {
    return engine::create<MenuItemImage>();
}

MenuItemImage::~MenuItemImage() = default;

bool MenuItemImage::init() {
    if (!MenuItem::init())
        return false;
    // Lets the item's colour and opacity reach the child sprite.
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    picture_ = Sprite::create();
    picture_->setAnchorPoint({0, 0});
    addChild(picture_.get());
    return true;
}

void MenuItemImage::setNormalSpriteFrame(SpriteFrame* frame) {
    normal_ = frame;
    // A null frame leaves the item's size unchanged.
    if (frame)
        setContentSize(frame->getOriginalSize());
    showState();
}

void MenuItemImage::setSelectedSpriteFrame(SpriteFrame* frame) {
    selected_ = frame;
    showState();
}

void MenuItemImage::setDisabledSpriteFrame(SpriteFrame* frame) {
    disabled_ = frame;
    showState();
}

void MenuItemImage::setEnabled(bool enabled) {
    MenuItem::setEnabled(enabled);
    showState();
}

void MenuItemImage::setSelected(bool selected) {
    MenuItem::setSelected(selected);
    showState();
}

void MenuItemImage::showState() {
    // Disabled takes precedence over pressed. Here selected_ is this class's frame; the base
    // class's flag of the same name is read through isSelected().
    const RefPtr<SpriteFrame>& wanted = !isEnabled() ? disabled_ : isSelected() ? selected_ : normal_;
    SpriteFrame* frame = wanted ? wanted.get() : normal_.get();
    // Without a frame for the state or a normal one, nothing is shown.
    picture_->setVisible(frame != nullptr);
    if (frame)
        picture_->setSpriteFrame(frame);
}

}  // namespace engine
