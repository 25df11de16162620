/*
 * Runs a large monster that loses lives to hits, stays on the board as a body that rolls over,
 * and, as the master, casts spells. getStatus() turns the lives into the number that selects the
 * animations. Spells start from onAnimationEnded(), so one begins only between animations.
 * fireMagic() then blocks input and holds the cells until a delayed step has thrown the curses and
 * undone both.
 */
#include "Classes/pieces/types/monsters/GameCandyMonsterBig.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Throwing.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

constexpr char knightThud[] = "sound_candy_monster_beat_metal.mp3";
constexpr char masterThud[] = "sound_candy_monster_beat.mp3";

constexpr int knightLife = 70;
constexpr int masterLife = 60;
constexpr int woundedLife = 50;
constexpr int lowLife = 20;
constexpr int secondSpellLife = 40;

constexpr size_t fewestTargets = 20;
// Pieces in rows 0 and 1 are not chosen as targets.
constexpr float firstTargetRow = 2;
/// The level from which a spell can make an eating flower.
constexpr int flowerLevel = 66;

// In seconds.
constexpr float knightDebutDelay = 2;
constexpr float masterDebutDelay = 2.5f;
constexpr float hitSeconds = 11.0f / 60;
constexpr float knightGroanDelay = 1.0f / 12;
constexpr float castSeconds = 19.0f / 15;
constexpr float flightSeconds = 0.5f;

// What a thrown curse turns its target into, and the picture that flies there.
struct Curse {
    CANDY_TYPE type;
    int data;
    const char* picture;
};

Curse drawCurse() {
    // Of 15 equal draws, 1 gives the eating flower, 2 to 6 give a leaf with data 2, and 7 to 15 a
    // leaf with data 1. Below flowerLevel, a draw of 1 falls through to the leaf with data 2,
    // which then has 6 chances in 15.
    const int draw = OrvUtil::randomInt(1, 15);
    if (draw == 1 && PlayerData::getInstance()->getMaxLevel() >= flowerLevel)
        return {CANDY_TYPE_ICE_EAT, 0, "candy_27_0.png"};
    if (draw <= 6)
        return {CANDY_TYPE_LEAF, 2, "Candy_46_0_2.png"};
    return {CANDY_TYPE_LEAF, 1, "Candy_flower_small_5.png"};
}

std::vector<GameCandy*> findTargets() {
    std::vector<GameCandy*> targets = game::_IG_TileMap->findFreeCandies({CANDY_TYPE_NORMAL});
    std::erase_if(targets, [](const GameCandy* target) { return target->getLogicPos().y < firstTargetRow; });
    return targets;
}

}  // namespace

GameCandyMonsterBig::GameCandyMonsterBig() : MonsterCandy({.fixed = true, .side = 2}) {}

void GameCandyMonsterBig::initUI() {
    traits_.goal = isKnight() ? WIN_CANDY_MONSTER_BIG_1 : WIN_CANDY_MONSTER_BIG_2;
    showMonster("big", isKnight() ? knightLife : masterLife);
}

// ---- Looks and sounds

std::string GameCandyMonsterBig::getStatus() const {
    // Both kinds share these limits: 51 lives give "1", 50 give "2" and 20 give "3".
    return getLife() > woundedLife ? "1" : getLife() > lowLife ? "2" : "3";
}

std::string GameCandyMonsterBig::getVoice(const char* name) const {
    return std::string("sound_candy_monster_") + name + (isKnight() ? "_knight.mp3" : "_master.mp3");
}

void GameCandyMonsterBig::onEntered() {
    MonsterCandy::onEntered();
    playHitSound(getVoice("debut"), isKnight() ? knightDebutDelay : masterDebutDelay);
}

std::string GameCandyMonsterBig::getIdle() const {
    if (isDead())
        return rolledOver_ ? "dead_2" : "dead_1";
    return "normal" + getStatus();
}

std::string GameCandyMonsterBig::onAnimationEnded(const std::string& /*ended*/) {
    if (isDead())
        showLife(false);
    else if (fireMagic())
        return "skill" + getStatus();
    return getIdle();
}

void GameCandyMonsterBig::candyShake(const Cell& cell) {
    if (isDead())
        twitch();
    else
        MonsterCandy::candyShake(cell);
}

void GameCandyMonsterBig::onTap(const Cell& cell) {
    const Cell offset = cell - getLogicPos();
    playHitSound(getVoice("fire"));
    // The offset is the tapped cell within the 2 x 2 block. In the row of getLogicPos(), x = 0
    // gives "_left" and x = 1 gives "_right"; the other row has no suffix.
    play("tap" + getStatus() + (offset.y != 0 ? "" : offset.x == 0 ? "_left" : "_right"));
}

void GameCandyMonsterBig::twitch() {
    QQplaySoundEffect(isKnight() ? knightThud : masterThud);
    // The animation is chosen before the flag flips, and getIdle() reads it afterwards. The final
    // hit itself rolls the monster over once, so it plays dead_tap1 and comes to rest in dead_2.
    play(rolledOver_ ? "dead_tap2" : "dead_tap1");
    rolledOver_ = !rolledOver_;
}

// ---- Losing lives

void GameCandyMonsterBig::beatSelf(bool /*delayed*/) {
    holdCellsFor(hitSeconds);
    getBeatNum(livesPerEffectHit);
    beatMonster(livesPerEffectHit);
}

void GameCandyMonsterBig::beatMonster(int lives) {
    if (isDead()) {
        twitch();
        return;
    }
    // Kept from before the loss to detect the step from "2" to "3", the only one with a voice: at
    // 21 lives, losing 1 triggers it.
    const std::string before = getStatus();
    loseLife(lives);
    if (isDead()) {
        playHitSound(getVoice("lose"));
        CtlWinCondition::getInstance()->checkCandyCondition(this, false);
        twitch();
        return;
    }
    if (before == "2" && getStatus() != before)
        playHitSound(getVoice("s2"));
    showHit(lives);
}

void GameCandyMonsterBig::showHit(int lives) {
    // The status is read after the loss, so a hit of 3 at 51 lives leaves 48 and plays beat2_big.
    play("beat" + getStatus() + (lives > 1 ? "_big" : ""));
    if (isKnight()) {
        // A big hit on the knight adds a delayed groan to the metal thud; for the master, the
        // voice replaces the thud.
        if (lives > 1)
            CtlAudioMgr::getInstance()->playEffectForDelay(getVoice("beat_big"), knightGroanDelay);
        QQplaySoundEffect(knightThud);
    } else {
        QQplaySoundEffect(lives > 1 ? getVoice("beat_big") : masterThud);
    }
}

// ---- The master's spell

bool GameCandyMonsterBig::fireMagic() {
    // The master has earned no spell at 60 lives, one from 59 to 41, and two from 40 down.
    const int earned = getLife() <= secondSpellLife ? 2 : getLife() < masterLife ? 1 : 0;
    // A spell that is refused for lack of targets leaves spellsCast_ alone, so it is tried again
    // when the next animation ends.
    if (data_ != 2 || earned == spellsCast_ || casting_ || CtlWinCondition::getInstance()->isGameWin() ||
        findTargets().size() < fewestTargets)
        return false;
    // This takes over the earned number and does not count up by one. A master who falls from 60
    // to 40 lives before casting therefore casts once, not twice.
    spellsCast_ = earned;
    casting_ = true;
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_MONSTER_BIG2);
    holdCells();
    QQplaySoundEffect(getVoice("fire"));
    after(castSeconds, "SCHEDULE_ONCE_FIREMAGIC", [this] {
        casting_ = false;
        // The board can change during the cast, so the targets are looked up again. There may now
        // be fewer than fewestTargets, and the loop stops early if none are left.
        std::vector<GameCandy*> targets = findTargets();
        for (int count = OrvUtil::randomInt(2, 4); count > 0 && !targets.empty(); count--)
            throwCurse(OrvUtil::takeRandom(targets));
        releaseCells();
        // This must use the same control as the call that disabled the input, since it ends that
        // block.
        CtlGameInput::getInstance()->enableInput(true, INPUT_CONTROL_MONSTER_BIG2);
    });
    return true;
}

void GameCandyMonsterBig::throwCurse(GameCandy* target) const {
    constexpr float degreesPerColumn = 7;
    const Curse curse = drawCurse();
    Sprite* const picture = createSprite(curse.picture);
    picture->setPosition(getBlockPosition());
    picture->setScale(0.3f);
    // The picture leans 7 degrees for each column it crosses: 21 for a target three columns to the
    // right, -21 for one three to the left. The last turn brings it upright again.
    const float lean = (target->getLogicPos().x - getLogicPos().x) * degreesPerColumn;
    FiniteTimeAction* const flight =
        Spawn::create({createHop(flightSeconds, *target), ScaleTo::create(flightSeconds / 2, 1),
                       Sequence::create({RotateTo::create(0.4f, lean), DelayTime::create(0.1f),
                                         RotateTo::create(0.15f, 0)})});
    throwOnto(target, {.picture = picture, .flight = flight, .type = curse.type, .data = curse.data});
}
