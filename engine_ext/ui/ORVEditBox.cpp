/*
 * Gives an edit box a nine-slice background that can be loaded, swapped and removed, and forwards
 * its events to callbacks. Initialization goes through loadBackgroundTexture() too, so both ways
 * treat an empty name alike. The inset methods work directly on the current background and store
 * nothing themselves.
 */
#include "engine_ext/ui/ORVEditBox.h"

#include "engine/sprite/Scale9Sprite.h"

using engine::Scale9Sprite;

ORVEditBox* ORVEditBox::create() {
    return engine::create<ORVEditBox>();
}

bool ORVEditBox::init() {
    // The empty name means that no background sprite is created.
    return initWithSizeAndBackgroundSprite({100, 30}, "", TextureSource::File);
}

bool ORVEditBox::initWithSizeAndBackgroundSprite(const engine::Size& size, const std::string& name,
                                                 TextureSource source) {
    if (!EditBox::init())
        return false;
    setContentSize(size);
    loadBackgroundTexture(name, source);
    return true;
}

void ORVEditBox::loadBackgroundTexture(const std::string& name, TextureSource source,
                                       const std::string& sheet) {
    Scale9Sprite* const background = getBackground();
    engine::SpriteFrame* const frame = findPicture(name, source, sheet);
    if (name.empty()) {
        // The sprite is emptied but stays in place, so a later image goes into it instead of into
        // a new one.
        if (background)
            background->reset();
    } else if (!background) {
        setBackground(Scale9Sprite::createWithSpriteFrame(frame));
    } else {
        background->initWithSpriteFrame(frame);
    }
    // This runs on every path, so the look also follows a removal.
    updateLook();
}

void ORVEditBox::setInsetLeft(float inset) {
    // Without a background the value is dropped, not kept for a later one. The other inset setters
    // do the same.
    if (Scale9Sprite* const background = getBackground())
        background->setInsetLeft(inset);
}

void ORVEditBox::setInsetTop(float inset) {
    if (Scale9Sprite* const background = getBackground())
        background->setInsetTop(inset);
}

void ORVEditBox::setInsetRight(float inset) {
    if (Scale9Sprite* const background = getBackground())
        background->setInsetRight(inset);
}

void ORVEditBox::setInsetBottom(float inset) {
    if (Scale9Sprite* const background = getBackground())
        background->setInsetBottom(inset);
}

float ORVEditBox::getInsetLeft() const {
    return getBackground() ? getBackground()->getInsetLeft() : 0;
}

float ORVEditBox::getInsetTop() const {
    return getBackground() ? getBackground()->getInsetTop() : 0;
}

float ORVEditBox::getInsetRight() const {
    return getBackground() ? getBackground()->getInsetRight() : 0;
}

float ORVEditBox::getInsetBottom() const {
    return getBackground() ? getBackground()->getInsetBottom() : 0;
}

// The callback receives only the box, so it has to get the text from there.
void ORVEditBoxDelegate::editBoxTextChanged(engine::EditBox* box, const std::string& /*text*/) {
    // Call a copy, because the callback may replace itself.
    if (const Callback callback = textChanged_)
        callback(box);
}

void ORVEditBoxDelegate::editBoxReturn(engine::EditBox* box) {
    // This is a copy for the same reason as above: calling setReturnEvent() from the callback
    // would otherwise destroy the function while it runs.
    if (const Callback callback = returned_)
        callback(box);
}
