/*
 * Implements actions that do all their work in update() and ignore its progress: they call a
 * function, or show, hide or remove the target. Where an action takes an argument, init() keeps it
 * so that clone() can pass it to a new action.
 */
#include "engine/actions/ActionCallback.h"

#include "engine/scene/Node.h"

namespace engine {

CallFunc* CallFunc::create(std::function<void()> callback) {
    return engine::create<CallFunc>(std::move(callback));
}

bool CallFunc::init(std::function<void()> callback) {
    callback_ = std::move(callback);
    return true;
}

void CallFunc::update(float) {
    // Calling an empty std::function would throw, so an action without a callback does nothing.
    if (callback_)
        callback_();
}

CallFuncN* CallFuncN::create(std::function<void(Node*)> callback) {
    return engine::create<CallFuncN>(std::move(callback));
}

bool CallFuncN::init(std::function<void(Node*)> callback) {
    callback_ = std::move(callback);
    return true;
}

void CallFuncN::update(float) {
    if (callback_)
        callback_(target_);
}

Show* Show::create() {
    return engine::create<Show>();
}

void Show::update(float) {
    target_->setVisible(true);
}

Hide* Hide::create() {
    return engine::create<Hide>();
}

void Hide::update(float) {
    target_->setVisible(false);
}

RemoveSelf* RemoveSelf::create(bool cleanup) {
    return engine::create<RemoveSelf>(cleanup);
}

bool RemoveSelf::init(bool cleanup) {
    cleanup_ = cleanup;
    return true;
}

void RemoveSelf::update(float) {
    target_->removeFromParentAndCleanup(cleanup_);
}

}  // namespace engine
