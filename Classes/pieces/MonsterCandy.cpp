#include "Classes/pieces/MonsterCandy.h"

#include <algorithm>

#include "Classes/board/LevelScreen.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/game.h"
#include "engine/label/Label.h"

using namespace engine;

void MonsterCandy::showMonster(const char* size, int life) {
    size_ = size;
    life_ = reserve_ = life;
    // There are two of each size. Any data word but 1 means the second.
    const std::string name = "candy_monster_" + size_ + (data_ == 1 ? "_1" : "_2");
    showDebutFigure(name, name);

    lifeLayer_ = createFadingScene("Candy_Init_Monster.lumora");
    lifeLayer_->setPosition(getBlockOffset());
    // On an effect layer, the lives would show through a curtain, and outlast the board after a win.
    addChild(lifeLayer_.get());
    lifeLayer_->iPlayAnim(size_);
    showLife(!isAwaitingEntrance());
    updateLabel();
}

void MonsterCandy::onEntered() {
    FigureCandy::onEntered();
    showLife(true);
}

int MonsterCandy::getBeatNum(int offered) {
    const int taken = std::min(offered, reserve_);
    reserve_ -= taken;
    return taken;
}

void MonsterCandy::loseLife(int lives) {
    life_ = std::max(life_ - lives, 0);
    updateLabel();
    if (lives == 1)
        lifeLayer_->iPlayAnim("beat_" + size_);
    game::_lyGame->tilemapShakeSmall();
}

void MonsterCandy::updateLabel() {
    if (Label* const label = lifeLayer_->getLabel(size_))
        label->setString(std::to_string(life_));
}
