/*
 * Shows, hints and kills the pieces that match by colour. setLook() hands over the node that is
 * scaled and the sprite whose frame changes, and showPicture() switches between the normal and the
 * flash frame, which the hint does on a timer. At death, mergeAnim() sends copies to the target
 * cell, while dieAndHitNeighbors() runs the death steps inherited from GameCandy.
 */
#include "Classes/pieces/ColoredCandy.h"

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/sprite/Sprite.h"

using engine::Node;
using engine::Sprite;

namespace {

constexpr char hintKey[] = "SCHEDULE_KEY_CANDY_IDEL_TIPSTEP";

}  // namespace

ColoredCandy::ColoredCandy()
    : GameCandy({.drops = true,
                 .keepsColor = true,
                 .matches = true,
                 .ordinary = true,
                 .hitsTile = true,
                 .score = 50}) {}

void ColoredCandy::setLook(Node* look, Sprite* sprite) {
    look_ = look;
    sprite_ = sprite;
    look->setScale(pictureScale);
    addChild(look);
}

void ColoredCandy::showPicture(bool flash) {
    flashing_ = flash;
    if (!sprite_)
        return;
    sprite_->setSpriteFrame(flash ? getPngTipName() : getPicture());
    look_->setScale(flash ? 1 : pictureScale);
}

std::string ColoredCandy::getPngTipName() const {
    std::string picture = getPicture();
    // "candy_1_3.png" becomes "candy_1_3_1.png".
    picture.insert(picture.rfind('.'), "_1");
    return picture;
}

Sprite* ColoredCandy::getSpriteObject() const {
    return sprite_.get();
}

// ---- The hint

void ColoredCandy::tipAnim() {
    constexpr float secondsPerPicture = 0.18f;
    constexpr int repeats = 5;
    // The toggling must start from the normal picture, or its even number of steps would end on
    // the flash.
    tipAnimStop();
    // The first call is not a repeat, so the picture changes 6 times in about 1.1 seconds: three
    // flashes, with the normal picture last.
    schedule([this](float) { showPicture(!flashing_); }, secondsPerPicture, repeats, 0, hintKey);
}

void ColoredCandy::tipAnimStop() {
    unschedule(hintKey);
    if (flashing_)
        showPicture();
}

// ---- Dying

void ColoredCandy::mergeAnim(const Cell& target) {
    constexpr int glowZOrder = 88;
    const engine::Vec2 start = getCellPosition();
    const engine::Vec2 end = CtlGridMap::getInstance()->getGridPosition(target);
    // Copies in the effects layer make the flight, so the piece itself can be hidden and removed
    // without cutting it short. The picture lies one step above the glow.
    Sprite* const picture = createSprite(getPicture());
    picture->setScale(pictureScale);
    int zOrder = glowZOrder;
    for (Sprite* const sprite : {createSprite("candy_bg_01.png"), picture}) {
        sprite->setPosition(start);
        game::_lyGame->getLyEfx()->addChild(sprite, zOrder++);
        sprite->runAction(engine::Sequence::create({createPullIn(start, end), engine::RemoveSelf::create()}));
    }
    setVisible(false);
}

void ColoredCandy::setWaitForDeadForSpe() {
    QCoreLayer* const shaker = createFadingScene("efx_shake_Candy_1.lumora");
    Node* const holder = shaker->getByName("candyNd");
    // Keeps the look alive between leaving this piece and joining the holder.
    const engine::RefPtr<Node> look = look_.get();
    // After a first call the look hangs in the holder, so a second one changes nothing.
    if (!holder || look->getParent() != this)
        return;
    look->removeFromParentAndCleanup(false);
    holder->addChild(look.get());
    addChild(shaker);
    shaker->iPlayAnim("init");
}

void ColoredCandy::dieAndHitNeighbors() {
    dead();
    if (terms_.beatsNeighbors)
        beatNaberByDead();
}

void ColoredCandy::playBurst(QCoreLayer* burst) {
    playEffectOnce(burst, "impact_1", getCellPosition(), burstZOrder);
}
