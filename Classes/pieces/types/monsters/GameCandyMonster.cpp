/*
 * Drives a knight through the statuses fresh, wounded, low and defeated as his lives fall. Hits
 * pass through getBeatNum(), which may reduce them, to beatMonster(), which takes the lives and
 * then calls either defeat() or changeStatus(). The second knight's shield holds him at his low
 * limit once, and he then rests until setStepNum() brings restMoves_ to 0.
 */
#include "Classes/pieces/types/monsters/GameCandyMonster.h"

#include <algorithm>
#include <utility>

#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/clear/EfxCandyDieFactory.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyMonster.h"

namespace {

// The values in which the two knights differ. knightOf() gives the fire knight for data word 1 and
// the second knight for every other value.
struct Knight {
    WIN_CANDY goal;
    int life;
    /// He is wounded and low at these lives.
    int woundedLife;
    int lowLife;
    EFX_TYPE blast;
    float blastDelay;
    const char* voice;
};
constexpr Knight fireKnight{
    WIN_CANDY_MONSTER_1, 35, 25, 10, EFX_TYPE_MONSTER_BOMB, 0.5f, "sound_candy_monster_fire_knight.mp3"};
constexpr Knight secondKnight{
    WIN_CANDY_MONSTER_2, 25, 17, 8, EFX_TYPE_MONSTER_V, 2.0f / 15, "sound_candy_monster_s2_knight.mp3"};

constexpr int movesOfRest = 4;
constexpr float removalDelay = 7.0f / 6;

const Knight& knightOf(int data) {
    return data == 1 ? fireKnight : secondKnight;
}

}  // namespace

GameCandyMonster::GameCandyMonster() : MonsterCandy({.releasesCell = true, .score = 1000}) {}

void GameCandyMonster::initUI() {
    // The goal depends on the data word, so it is set here and not among the constructor's traits.
    traits_.goal = knightOf(data_).goal;
    hasShield_ = data_ != 1;
    CtlCandyMonster::getInstance()->registerCandy(this);
    showMonster("small", knightOf(data_).life);
}

std::string GameCandyMonster::getIdle() const {
    return variantOf("normal_" + std::to_string(status_) + "_", 3);
}

std::string GameCandyMonster::onAnimationEnded(const std::string& ended) {
    changing_ = false;
    return ended == "goal" ? "" : getIdle();
}

void GameCandyMonster::onTap(const Cell& /*cell*/) {
    play("tap_" + std::to_string(status_));
    QQplaySoundEffect(knightOf(data_).voice);
}

// ---- Losing lives

int GameCandyMonster::getBeatNum(int offered) {
    // A resting or locked knight loses nothing. Otherwise the shield caps the offer: with reserve_
    // at 10 and a low limit of 8, an offer of 3 becomes 2. Without a shield, the offer goes on
    // unchanged.
    if (isResting() || isLock())
        return 0;
    // What would get past the shield stops at it.
    return MonsterCandy::getBeatNum(hasShield_ ? std::min(offered, reserve_ - knightOf(data_).lowLife)
                                               : offered);
}

void GameCandyMonster::beatSelf(bool /*delayed*/) {
    if (const int lives = getBeatNum(livesPerEffectHit); lives > 0)
        beatMonster(lives);
}

void GameCandyMonster::beatMonster(int lives) {
    if (isDead())
        return;
    loseLife(lives);
    QQplaySoundEffect("sound_candy_monster_beat.mp3");
    if (isDead()) {
        defeat();
        return;
    }
    if (!changing_)
        play("beat_" + std::to_string(status_));
    // This comes after the beat animation, so that a change of status can replace it.
    changeStatus();
}

void GameCandyMonster::changeStatus() {
    const Knight& knight = knightOf(data_);
    // The fire knight is fresh at 26 lives, wounded at 25 and low at 10. The second knight can
    // become low only while he has his shield, so after his rest he stays wounded however few
    // lives remain.
    Status status = getLife() > knight.woundedLife ? fresh : wounded;
    if (getLife() <= knight.lowLife && (data_ == 1 || hasShield_))
        status = low;
    if (status == status_)
        return;
    // The exchange uses up the shield, so there is only one rest. The fire knight has no shield
    // and skips it.
    if (status == low && std::exchange(hasShield_, false)) {
        restMoves_ = movesOfRest;
        showLife(false);
    }
    changing_ = true;
    play(std::to_string(std::exchange(status_, status)) + "to" + std::to_string(status));
}

void GameCandyMonster::setStepNum(int moves) {
    if (!isResting())
        return;
    // Rests count 4, 3, 2, 1, 0, and a negative number also ends the rest. The check above keeps a
    // later call from waking him twice.
    restMoves_ = std::max(moves, 0);
    if (isResting())
        return;
    showLife(true);
    status_ = wounded;
    play("3to2");
}

bool GameCandyMonster::canBeatByMonster(CANDY_TYPE type) {
    constexpr CANDY_TYPE types[] = {CANDY_TYPE_NORMAL, CANDY_TYPE_DOUGHNUT, CANDY_TYPE_CLOCK,
                                    CANDY_TYPE_HAT,    CANDY_TYPE_LEAF,     CANDY_TYPE_CANDYJAR};
    return std::count(std::begin(types), std::end(types), type) > 0;
}

// His blast releases the cell.
void GameCandyMonster::defeat() {
    status_ = defeated;
    showLife(false);
    CtlWinCondition::getInstance()->checkCandyCondition(this, false);
    leaveCells();
    QQplaySoundEffect(knightOf(data_).voice);
    play("goal");
    // lowEffect is copied now, so the blast keeps the terms of the final hit even if terms_
    // changes during the delay.
    after(knightOf(data_).blastDelay, "GameCandy_dead_bomb", [this, low = terms_.lowEffect] {
        EfxCandyDie* const blast = EfxCandyDieFactory::create(knightOf(data_).blast);
        blast->setBeatBySpe(low);
        blast->start(getLogicPos(), color_);
    });
    // Both blast delays are shorter than this one, so the knight still exists when his blast
    // starts and reads his cell and color.
    after(removalDelay, "GameCandy_dead", [this] { removeSelf(); });
}
