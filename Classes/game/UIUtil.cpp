/*
 * Replaces a sprite with a progress timer in the same place, and scales a node to fit the window.
 */
#include "Classes/game/UIUtil.h"

#include <algorithm>

#include "engine/app/Director.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"

engine::ProgressTimer* UIUtil::createCCProgressTimeFromCCSprite(engine::Sprite* sprite,
                                                                const s_progress_args& args) {
    auto* timer = engine::ProgressTimer::create(sprite);
    timer->setType(static_cast<engine::ProgressTimer::Type>(args.type));
    timer->setMidpoint(args.midpoint);
    timer->setBarChangeRate(args.barChangeRate);
    timer->setReverseDirection(args.reverseDirection);
    timer->setScaleX(sprite->getScaleX());
    timer->setScaleY(sprite->getScaleY());
    timer->setPosition(sprite->getPosition());
    timer->setRotation(sprite->getRotation());
    // The sprite must already have a parent. It is hidden rather than removed, and the timer
    // becomes its sibling.
    sprite->getParent()->addChild(timer);
    sprite->setVisible(false);
    return timer;
}

void UIUtil::adaptiveWinSize(engine::Node* node) {
    const engine::Size content = node ? node->getContentSize() : engine::Size();
    if (content.width <= 0 || content.height <= 0)
        return;
    const engine::Size window = engine::Director::getInstance()->getWinSize();
    // The smaller ratio keeps the whole node within the window: content of 400 x 500 in a window
    // of 800 x 600 is scaled by 1.2, not 2.
    node->setScale(std::min(window.width / content.width, window.height / content.height));
}
