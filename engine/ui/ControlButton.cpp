/*
 * Keeps one set of optional properties per control state and shows the right ones in a background
 * sprite and a title label. Each setter for a state stores its value and calls needsLayout(),
 * which chooses the state, looks up every property with find(), applies them and then sizes the
 * button. Both child nodes are made in init(), so it must have run before any of the setters is
 * used.
 */
#include "engine/ui/ControlButton.h"

#include <algorithm>

#include "engine/label/Label.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/ui/LabelFont.h"

namespace engine {
namespace {

constexpr float defaultFontSize = 12;
// Negative, so that both are drawn below any children that a scene file adds to the button.
constexpr int backgroundZ = -2;
constexpr int titleZ = -1;

}  // namespace

ControlButton* ControlButton::create() {
    return engine::create<ControlButton>();
}

ControlButton::ControlButton() = default;

ControlButton::~ControlButton() = default;

bool ControlButton::init() {
    // The children exist before the base class's init() runs, because needsLayout() is virtual and
    // dereferences both without a check.
    background_ = Scale9Sprite::create();
    title_ = Label::create();
    title_->setAnchorPoint({0.5f, 0.5f});
    if (!TouchButton::init())
        return false;
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    addChild(background_.get(), backgroundZ);
    addChild(title_.get(), titleZ);
    return true;
}

void ControlButton::setTitleForState(const std::string& title, State state) {
    // An empty title still counts as set: "" for Highlighted hides the normal title instead of
    // falling back to it.
    looks_[state].title = title;
    needsLayout();
}

std::string ControlButton::getTitleForState(State state) const {
    const auto* const title = find(&Look::title, state);
    return title ? **title : std::string();
}

void ControlButton::setTitleTTFForState(const std::string& font, State state) {
    looks_[state].font = font;
    needsLayout();
}

void ControlButton::setTitleTTFSizeForState(float size, State state) {
    looks_[state].fontSize = size;
    needsLayout();
}

void ControlButton::setTitleColorForState(Color3B color, State state) {
    looks_[state].titleColor = color;
    needsLayout();
}

void ControlButton::setBackgroundSpriteFrameForState(SpriteFrame* frame, State state) {
    // A null frame counts as not set, so the state falls back to the normal background.
    looks_[state].background = frame;
    needsLayout();
}

void ControlButton::setLabelAnchorPoint(Vec2 anchor) {
    title_->setAnchorPoint(anchor);
}

template <typename T>
const T* ControlButton::find(T Look::*part, State state) const {
    // The result points into looks_, so it is good only until that property is set again.
    for (const State each : {state, State::Normal}) {
        const auto look = looks_.find(each);
        if (look != looks_.end() && look->second.*part)
            return &(look->second.*part);
    }
    return nullptr;
}

void ControlButton::setFont(const std::string& font, float size) {
    // Compare with the last request, because the label may have switched to a font that has its characters.
    if (font == font_ && size == fontSize_)
        return;
    font_ = font;
    fontSize_ = size;
    setLabelFont(title_.get(), font, size);
}

void ControlButton::needsLayout() {
    // A disabled button takes the Disabled look, whatever state_ holds.
    const State state = isEnabled() ? getState() : State::Disabled;
    const auto* const frame = find(&Look::background, state);
    const auto* const font = find(&Look::font, state);
    const auto* const fontSize = find(&Look::fontSize, state);
    const auto* const color = find(&Look::titleColor, state);

    background_->setSpriteFrame(frame ? frame->get() : nullptr);
    // The font and the string must be set before the title is measured below.
    setFont(font ? **font : std::string(), fontSize ? **fontSize : defaultFontSize);
    title_->setColor(color ? **color : Color3B::white);
    title_->setString(getTitleForState(state));

    Size size = getPreferredSize();
    // A zero preferred size means none. A picture of 100 x 40 with a title of 120 x 20 then gives
    // a button of 120 x 40.
    if (size == Size()) {
        const Size picture = frame ? (*frame)->getOriginalSize() : Size();
        const Size& text = title_->getContentSize();
        size = {std::max(picture.width, text.width), std::max(picture.height, text.height)};
        setContentSize(size);
    }
    const Vec2 middle(size.width / 2, size.height / 2);
    background_->setContentSize(size);
    background_->setPosition(middle);
    title_->setPosition(middle);
}

}  // namespace engine
