#include "engine/ui/Widget.h"

#include "engine/base/Log.h"
#include "engine/base/LogOnce.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/ui/ScrollArea.h"

namespace engine {

Widget* Widget::create() {
    return engine::create<Widget>();
}

Widget::Widget() {
    setIgnoreAnchorPointForPosition(false);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
}

Widget::~Widget() {
    for (Node* child : protectedChildren_)
        child->setParent(nullptr);
}

bool Widget::init() {
    if (!Layer::init())
        return false;
    setContentSize({});
    setTouchEnabled(true);
    return true;
}

void Widget::setBright(bool bright) {
    bright_ = bright;
    updateLook();
}

void Widget::setContentSize(const Size& size) {
    Layer::setContentSize(size);
    updateLook();
}

// ---- Protected children

void Widget::addProtectedChild(Node* child, int localZOrder) {
    if (!child || child->getParent()) {
        log("Widget: %s cannot be added", child ? "a child that has a parent" : "null");
        return;
    }
    child->setLocalZOrder(localZOrder);
    child->setParent(this);
    protectedChildren_.pushBack(child);
    protectedChildren_.stableSort(
        [](const Node* a, const Node* b) { return a->getLocalZOrder() < b->getLocalZOrder(); });
    child->updateDisplayedColor(isCascadeColorEnabled() ? getDisplayedColor() : Color3B::white);
    child->updateDisplayedOpacity(isCascadeOpacityEnabled() ? getDisplayedOpacity() : 255);
    if (isRunning())
        child->onEnter();
}

void Widget::removeProtectedChild(Node* child, bool cleanup) {
    if (!child || !protectedChildren_.contains(child))
        return;
    const RefPtr<Node> holder(child);
    if (child->isRunning())
        child->onExit();
    if (cleanup)
        child->cleanup();
    child->setParent(nullptr);
    protectedChildren_.eraseObject(child);
}

void Widget::removeChild(Node* child, bool cleanup) {
    if (protectedChildren_.contains(child))
        removeProtectedChild(child, cleanup);
    else
        Layer::removeChild(child, cleanup);
}

void Widget::updateDisplayedColor(Color3B parentColor) {
    Layer::updateDisplayedColor(parentColor);
    for (Node* child : protectedChildren_)
        child->updateDisplayedColor(isCascadeColorEnabled() ? getDisplayedColor() : Color3B::white);
}

void Widget::updateDisplayedOpacity(uint8_t parentOpacity) {
    Layer::updateDisplayedOpacity(parentOpacity);
    for (Node* child : protectedChildren_)
        child->updateDisplayedOpacity(isCascadeOpacityEnabled() ? getDisplayedOpacity() : 255);
}

void Widget::onEnter() {
    Layer::onEnter();
    for (const RefVector<Node> children = protectedChildren_; Node * child : children)
        child->onEnter();
}

void Widget::onExit() {
    for (const RefVector<Node> children = protectedChildren_; Node * child : children)
        child->onExit();
    Layer::onExit();
    // A press is not cancelled if touch was switched off in the middle of it.
    setPressed(false);
}

void Widget::cleanup() {
    for (const RefVector<Node> children = protectedChildren_; Node * child : children)
        child->cleanup();
    Layer::cleanup();
}

void Widget::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    if (!visible_)
        return;
    const Mat4 transform = parentTransform * getNodeToParentTransform();
    visitChildren(renderer, transform, flags, true);
    for (Node* child : protectedChildren_)
        child->visit(renderer, transform, flags);
    draw(renderer, transform, flags);
    visitChildren(renderer, transform, flags, false);
}

// ---- Touches

bool Widget::isTouchInside(const Touch* touch) const {
    return ScrollArea::isTouchOn(*this, touch);
}

void Widget::setPressed(bool pressed) {
    if (pressed == pressed_)
        return;
    pressed_ = pressed;
    updateLook();
}

bool Widget::onTouchBegan(Touch* touch, Event* /*event*/) {
    if (!isVisibleInTree() || !isTouchInside(touch))
        return false;
    setPressed(true);
    return true;
}

void Widget::onTouchMoved(Touch* touch, Event* /*event*/) {
    setPressed(isTouchInside(touch));
}

void Widget::onTouchEnded(Touch* touch, Event* /*event*/) {
    const bool tapped = isVisibleInTree() && isTouchInside(touch);
    setPressed(false);
    if (tapped)
        onTap();
}

void Widget::onTouchCancelled(Touch* /*touch*/, Event* /*event*/) {
    setPressed(false);
}

SpriteFrame* Widget::findPicture(const std::string& name, TextureSource source, const std::string& sheet) {
    if (name.empty())
        return nullptr;
    if (source == TextureSource::File)
        return SpriteFrame::create(name);
    SpriteFrame* const frame = SpriteFrameCache::getInstance()->findSpriteFrameByName(name, sheet);
    if (!frame)
        logOnce("Widget: no frame %s", name.c_str());
    return frame;
}

}  // namespace engine
