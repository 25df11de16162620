/*
 * Peels a layered box and finally swaps it for a drawn piece. While data_ is above 1, beatSelf()
 * hands a hit to unwrap(), which lowers data_ after a delay; at the last layer it reports the goal
 * and schedules open(). unwrapping_ is set by the accepted hit and cleared only when a layer has
 * come off, so a box that is opening takes no more hits.
 */
#include "Classes/pieces/types/items/GameCandyHat.h"

#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"

namespace {

constexpr char stepKey[] = "GameCandy_createNewCandy";
constexpr float openDelay = 2.0f / 15;
constexpr float soundDelay = 1.0f / 6;

LevelPiece drawContent() {
    const std::vector<LevelPiece>& contents = CtlLevelData::getInstance()->getHat();
    if (!contents.empty()) {
        const LevelPiece& drawn = OrvUtil::pick(contents);
        // Only these five types may come out. A drawn piece of another type gives the
        // CANDY_TYPE_HOR fallback, as an empty list does.
        for (const CANDY_TYPE type :
             {CANDY_TYPE_HOR, CANDY_TYPE_VER, CANDY_TYPE_BOMB, CANDY_TYPE_RAINBOW, CANDY_TYPE_CLOCK}) {
            if (drawn.type == type)
                return drawn;
        }
    }
    return {CANDY_TYPE_HOR};
}

}  // namespace

GameCandyHat::GameCandyHat()
    : SceneCandy({.drops = true,
                  .releasesCell = true,
                  .neighborRule = NeighborRule::Always,
                  .goal = WIN_CANDY_HAT}) {}

void GameCandyHat::beatSelf(bool /*delayed*/) {
    // Hits that come together take only one layer.
    if (std::exchange(unwrapping_, true))
        return;
    if (data_ > 1) {
        unwrap();
        return;
    }
    CtlWinCondition::getInstance()->checkCandyCondition(this, false);
    holdCells();
    playHitSound("sound_candy_giftbox_open.mp3", soundDelay);
    after(openDelay, stepKey, [this] { open(); });
}

void GameCandyHat::unwrap() {
    playHitSound("sound_die_candy_10.mp3");
    showImpact("efx_die_Candy_7_0_" + std::to_string(data_));
    showScene("Candy_Init_7_0_" + std::to_string(data_ - 1));
    // data_ falls only at the end of the delay, so the names above are built from the old count:
    // at 3, the impact ends in 3 and the new scene in 2.
    after(getDeadDelay(), stepKey, [this] {
        data_--;
        unwrapping_ = false;
    });
}

void GameCandyHat::open() {
    const LevelPiece content = drawContent();
    game::_IG_TileMap->createCandyFromGiftBox(getLogicPos(), content.type, content.color, 0);
    releaseCellsAfterHit();
    removeSelf();
}
