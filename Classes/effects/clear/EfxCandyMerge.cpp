/*
 * Creates a special piece at once but shows it later, so the cell is already filled while the
 * merge is still being played. Three timers on this node reveal the piece, play its sound and then
 * free the cell.
 */
#include "Classes/effects/clear/EfxCandyMerge.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/SpecialCandy.h"

namespace {

// In seconds from the start.
constexpr float debutTime = 0.25f;
// Must stay below endTime, because the timer belongs to a node that is removed then.
constexpr float soundTime = 0.34333333f;
constexpr float endTime = 0.35f;

const char* getMergeSound(CANDY_TYPE type) {
    switch (type) {
        case CANDY_TYPE_HOR:
            return "sound_candy_merge_hor.mp3";
        case CANDY_TYPE_VER:
            return "sound_candy_merge_ver.mp3";
        case CANDY_TYPE_BOMB:
            return "sound_candy_merge_bomb.mp3";
        default:
            return "sound_candy_merge_rainbow.mp3";
    }
}

}  // namespace

void EfxCandyMerge::start(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color) {
    game::_lyGame->getLyEfx()->addChild(this);
    auto* const special = static_cast<SpecialCandy*>(game::_IG_TileMap->createCandy(cell, type, color, 0));
    special->setVisible(false);

    // The piece may be gone before the timer fires, hence the weak pointer.
    const auto reveal = [piece = engine::WeakPtr(special)](float) {
        if (piece) {
            piece->setVisible(true);
            piece->showDebutAnim();
        }
    };
    // Removal comes last, as it may destroy the effect.
    const auto finish = [this, cell](float) {
        CtlGridMap::getInstance()->release(cell);
        removeFromParent();
    };
    const auto playSound = [type](float) { QQplaySoundEffect(getMergeSound(type)); };
    scheduleOnce(reveal, debutTime, "SCHEDULE_MERGE_SHOWDEBUTANIM");
    scheduleOnce(playSound, soundTime, "SCHEDULE_MERGE_AUDIO_EFX");
    scheduleOnce(finish, endTime, "SCHEDULE_MERGE_VISIBLE");
}
