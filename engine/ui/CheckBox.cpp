/*
 * Shows a background sprite and a cross sprite, whose pictures are chosen from five optional
 * frames. Each setter stores its frame through load(), and each change of frame or selection ends
 * in updateLook(), which makes the whole choice anew, so setters may be called in any order. Only
 * the normal background sets the size.
 */
#include "engine/ui/CheckBox.h"

#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"

namespace engine {
namespace {

void show(Sprite* sprite, SpriteFrame* frame, Vec2 middle) {
    sprite->setVisible(frame != nullptr);
    sprite->setPosition(middle);
    if (frame)
        sprite->setSpriteFrame(frame);
}

}  // namespace

CheckBox* CheckBox::create() {
    return engine::create<CheckBox>();
}

CheckBox::~CheckBox() = default;

bool CheckBox::init() {
    // updateLook() uses both sprites without a check, so they are made before Widget::init() runs.
    background_ = Sprite::create();
    cross_ = Sprite::create();
    if (!Widget::init())
        return false;
    addProtectedChild(background_.get());
    addProtectedChild(cross_.get(), 1);
    return true;
}

void CheckBox::load(RefPtr<SpriteFrame>* picture, const std::string& name, TextureSource source,
                    const std::string& sheet) {
    *picture = findPicture(name, source, sheet);
    updateLook();
}

void CheckBox::loadBackgroundTexture(const std::string& name, TextureSource source,
                                     const std::string& sheet) {
    load(&backgroundFrame_, name, source, sheet);
    // If the image is removed, the check box keeps its size.
    if (backgroundFrame_)
        setContentSize(backgroundFrame_->getOriginalSize());
}

void CheckBox::loadSelectedBackgroundTexture(const std::string& name, TextureSource source,
                                             const std::string& sheet) {
    load(&selectedFrame_, name, source, sheet);
}

void CheckBox::loadDisabledBackgroundTexture(const std::string& name, TextureSource source,
                                             const std::string& sheet) {
    load(&disabledFrame_, name, source, sheet);
}

void CheckBox::loadCrossTexture(const std::string& name, TextureSource source, const std::string& sheet) {
    load(&crossFrame_, name, source, sheet);
}

void CheckBox::loadDisabledCrossTexture(const std::string& name, TextureSource source,
                                        const std::string& sheet) {
    load(&disabledCrossFrame_, name, source, sheet);
}

void CheckBox::setSelected(bool selected) {
    selected_ = selected;
    updateLook();
}

void CheckBox::updateLook() {
    const RefPtr<SpriteFrame>& background = isBright() ? selectedFrame_ : disabledFrame_;
    // If selected without a selected image, `background` is null and the normal one is shown. If
    // neither selected nor disabled, the selected image is passed over even if there is one.
    const bool special = background && (selected_ || !isBright());
    // A disabled box without a disabled cross shows the normal cross.
    const RefPtr<SpriteFrame>& cross = !isBright() && disabledCrossFrame_ ? disabledCrossFrame_ : crossFrame_;
    const Vec2 middle(contentSize_.width / 2, contentSize_.height / 2);
    show(background_.get(), (special ? background : backgroundFrame_).get(), middle);
    show(cross_.get(), selected_ ? cross.get() : nullptr, middle);
}

void CheckBox::onTap() {
    setSelected(!selected_);
    // The call uses a copy, because the listener may set another one and so destroy the function
    // that is running.
    if (const Listener listener = listener_)
        listener(this, selected_ ? EventType::Selected : EventType::Unselected);
}

}  // namespace engine
