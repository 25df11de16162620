/*
 * Covers a cell with at most one layer of paper, known to CtlTilePaper from initUI() until the
 * layer comes off. Each hit plays the tear-off effect, but only a hit that finds a layer counts
 * for the level's goal and removes the object.
 */
#include "Classes/board/tiles/TileObjPaper.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/tiles/CtlTilePaper.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/clear/EfxPaperDie.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"

using namespace engine;

namespace {

constexpr int paperZOrder = 107;
constexpr float shrinkSeconds = 1.0f / 30;

}  // namespace

void TileObjPaper::initUI(int data) {
    // Data of 1 or 3 gives one layer, and data of 2 gives none.
    layers_ = data & 1;
    view_ = createFadingScene("Tile_Init_Paper.lumora");
    addChild(view_.get());
    game::_IG_TileMap->getLyStaticObj()->addChild(this, paperZOrder);
    CtlTilePaper::getInstance()->registerPaper(this);
}

void TileObjPaper::playAnimate(Picture picture) {
    // The order has to match that of Picture, whose value is the index.
    static constexpr const char* timelines[] = {"init", "init big", "efx", "efx big"};
    if (layers_ > 0)
        view_->iPlayAnim(timelines[static_cast<int>(picture)]);
}

bool TileObjPaper::beat() {
    playTearOff();
    if (layers_ == 0)
        return false;
    // The layer is cleared first because the node lives on while it shrinks. Another hit in that
    // time returns false and does not count for the goal again.
    layers_ = 0;
    CtlTilePaper::getInstance()->removePaper(this);
    runAction(Sequence::create({ScaleTo::create(shrinkSeconds, 0), RemoveSelf::create()}));
    CtlWinCondition::getInstance()->checkTileCondition(this, WIN_CANDY_PAPER);
    return true;
}

void TileObjPaper::playTearOff() const {
    playHitSound("sound_die_tile_paper.mp3");
    const int draw = OrvUtil::randomInt(1, 10);
    // Draws of 1 to 5 give impact_3, 6 to 8 give impact_2, and higher ones give impact_1.
    const char* const timeline = draw <= 5 ? "impact_3" : draw <= 8 ? "impact_2" : "impact_1";
    playEffectOnce(EfxPaperDie::Layer(), timeline, getPosition());
}
