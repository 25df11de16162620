/*
 * Runs four kinds of cover in one class, with data_ deciding looks, goal and reaction to hits.
 * Kinds change through setSnowType(), which keeps the traits and the rabbit controller in step. A
 * rabbit travels by handing its kind on: rabbitRun() starts the turn, randomMove() picks grass and
 * schedules hopTo(), and hopTo() makes this piece grass and the landing piece the rabbit, which
 * continues with the hops left. Hits end in melt(), except the first on a bell or an awake rabbit.
 * rabbitStatus_ and hopPending_ matter only on the piece that holds the rabbit.
 */
#include "Classes/pieces/types/blockers/GameCandySnow.h"

#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandySnow.h"
#include "engine/sprite/Sprite.h"

namespace {

constexpr char snowBurst[] = "efx_die_Candy_22_0_1";
constexpr char grassBurst[] = "efx_die_Candy_Rabbit";
constexpr char hopKey[] = "GOAWAY";
constexpr float figureScale = 1.15f;
constexpr float bellScale = 0.75f;
constexpr int movesToWake = 2;
constexpr int snowSoundIntervalMs = 10;

// In seconds.
constexpr float soundDelay = 1.0f / 6;
constexpr float bellRemoval = 0.5f;
constexpr float rabbitBurstDelay = 1.1f;
constexpr float rabbitRemoval = 17.0f / 15;
constexpr float firstHopSeconds = 1;
constexpr float nextHopSeconds = 1.0f / 3;

/// Returns the grass in the cell, if a rabbit can land on it.
GameCandySnow* findGrass(const Cell& cell) {
    auto* const piece = dynamic_cast<GameCandySnow*>(CtlGridMap::getInstance()->getCandy(cell));
    // The cast gives null for an empty cell and for a piece of another class, so the null test has
    // to come first.
    return piece && piece->getSnowType() == GameCandySnow::grass && piece->isAtRest() ? piece : nullptr;
}

// Expects a step to a neighbouring cell, in which one coordinate is 0. For example, {0, -1} gives
// RABBIT_ANI_MOVE_UP.
RABBIT_ANI getMoveAnimation(const Cell& step) {
    if (step.x != 0)
        return step.x < 0 ? RABBIT_ANI_MOVE_LEFT : RABBIT_ANI_MOVE_RIGHT;
    return step.y < 0 ? RABBIT_ANI_MOVE_UP : RABBIT_ANI_MOVE_DOWN;
}

/// By RABBIT_ANI. Those that depend on the piece are empty.
constexpr const char* animationNames[] = {
    "null",       "debut",   "",          "normal_1_1to0", "normal_1_0to0", "normal_1_0to1_1", "move_left",
    "move_right", "move_up", "move_down", "normal_0to1",   "beat_1",        "beat_0",          "",
};

}  // namespace

GameCandySnow::GameCandySnow() : FigureCandy({.neighborRule = NeighborRule::Always}) {}

void GameCandySnow::setSnowType(Kind kind) {
    data_ = kind;
    traits_.goal = kind == snow    ? WIN_CANDY_SNOW
                   : kind == bell  ? WIN_CANDY_BELL
                   : kind == grass ? WIN_CANDY_GRASS
                                   : WIN_CANDY_RABBIT;
    traits_.fliesToGoal = kind == bell || kind == rabbit;
    // Written for every kind, because a piece that turns from rabbit to grass must not keep the
    // traits of its former kind.
    traits_.releasesCell = kind == bell;
    if (kind == rabbit)
        CtlCandySnow::getInstance()->registerCandy(this);
    else
        CtlCandySnow::getInstance()->removeCandy(this);
}

// ---- Looks

void GameCandySnow::initUI() {
    // A data word that is none of the four kinds becomes snow. The call is needed for a valid one
    // too, since the constructor sets no goal.
    setSnowType(isGreen() || data_ == bell ? getSnowType() : snow);
    if (data_ == snow) {
        addChild(createSprite(variantOf("candy_snow_normal", {1, 4}) + ".png"));
    } else if (data_ == bell) {
        wholeBell_ = createSprite("candy_snow_bell_1.png");
        wholeBell_->setScale(bellScale);
        addChild(wholeBell_.get());
    } else {
        if (data_ == rabbit)
            showDebutFigure("rabbit", "rabbit", figureScale);
        else
            showFigure("rabbit", "rabbit", figureScale);
        getFigure()->setSkin(variantOf("", {3, 2, 2, 2, 3}));
    }
}

std::string GameCandySnow::getIdle() const {
    return getAnimation(RABBIT_ANI_NORMAL);
}

std::string GameCandySnow::onAnimationEnded(const std::string& /*ended*/) {
    if (data_ == rabbit && rabbitStatus_ != stunned) {
        // The empty name keeps the rabbit under the grass until hopTo() runs. A stunned rabbit
        // does not get here, so the end of an animation cannot wake it.
        if (hopPending_)
            return {};
        // The last hop is over, and rabbitRun() may take the rabbit again.
        rabbitStatus_ = awake;
    }
    return getIdle();
}

void GameCandySnow::onTap(const Cell& /*cell*/) {
    if (!isGreen())
        return;
    QQplaySoundEffect(rustle);
    playRabbitAni(RABBIT_ANI_TAP);
    if (data_ == rabbit)
        playHitSound("sound_candy_rabbit_tap.mp3", soundDelay);
}

void GameCandySnow::playRabbitAni(RABBIT_ANI animation) {
    const bool isKnown = animation >= 0 && animation < std::ssize(animationNames);
    // Relies on the order of the enum, where LEAVE, WAKE_AND_LEAVE and WAKE follow one another. A
    // value inserted between them would be refused on grass too.
    const bool needsRabbit = animation >= RABBIT_ANI_LEAVE && animation <= RABBIT_ANI_WAKE;
    if (isKnown && (data_ == rabbit || (data_ == grass && !needsRabbit)))
        play(getAnimation(animation));
}

std::string GameCandySnow::getAnimation(RABBIT_ANI animation) const {
    const bool isStunned = rabbitStatus_ == stunned;
    // This and the tap have to be dealt with before the table is read, where their entries are
    // empty.
    if (animation == RABBIT_ANI_NORMAL)
        return data_ == grass ? "normal_0_1" : isStunned ? "normal_1_0_1" : variantOf("normal_1_1_", 2);
    if (animation == RABBIT_ANI_TAP)
        return data_ == grass ? "normal_0_tap" : isStunned ? "normal_1_0_tap" : "normal_1_1_tap";
    return animationNames[animation];
}

// ---- Hits

void GameCandySnow::beatSelf(bool /*delayed*/) {
    if (data_ == snow) {
        CtlAudioMgr::getInstance()->playEffect("sound_die_candy_snow.mp3", snowSoundIntervalMs);
        melt(getDeadDelay());
    } else if (data_ == bell) {
        CtlAudioMgr::getInstance()->playEffect("sound_candy_flower_bloom.mp3", snowSoundIntervalMs);
        // The pointer tells the two hits apart: it is set until crackBell() clears it, so the
        // second hit melts the bell.
        if (wholeBell_)
            crackBell();
        else
            melt(bellRemoval);
    } else if (data_ == grass) {
        playHitSound(rustle, soundDelay);
        melt(getDeadDelay());
    } else if (rabbitStatus_ == stunned) {
        playHitSound("sound_candy_rabbit_caught.mp3", soundDelay);
        playHitSound(rustle, soundDelay);
        melt(rabbitRemoval);
    } else {
        rabbitStatus_ = stunned;
        // Goes together with the unscheduling. If the flag stayed set, a rabbit that wakes without
        // leaving would wait under the grass for a hop that never comes.
        hopPending_ = false;
        unschedule(hopKey);
        playRabbitAni(RABBIT_ANI_BEAT);
        QQplaySoundEffect("sound_candy_rabbit_dizzy.mp3");
    }
}

void GameCandySnow::crackBell() {
    showPooledImpact(snowBurst);
    // Clears the pointer and changes the picture in one step. The sprite itself remains as the
    // cracked bell.
    std::exchange(wholeBell_, nullptr)->setSpriteFrame("candy_snow_bell.png");
    holdCellsFor(getDeadDelay());
}

void GameCandySnow::melt(float delay) {
    removeAndChangeGridState(delay);
    dead();
    game::_IG_TileMap->meltSnow(getLogicPos());
}

void GameCandySnow::showDeadEfx() {
    // The burst comes after 1.1 seconds, just before the rabbit's removal at 17/15, or about 1.13.
    if (data_ == rabbit)
        after(rabbitBurstDelay, "SCHEDULE_ONCE_EFX_RABBIT_YES", [this] { showPooledImpact(grassBurst); });
    else
        showPooledImpact(isGreen() ? grassBurst : snowBurst);
}

// ---- Hopping

void GameCandySnow::rabbitRun() {
    // Noted now, because the status is overwritten before the animation is chosen.
    const bool wasStunned = rabbitStatus_ == stunned;
    // The first turn after a stun raises the count to 1 and ends here; the second raises it to 2
    // and goes on. A lock does not stop the counting, so a rabbit locked by then acts in its first
    // turn without a lock. The count of an awake rabbit is not touched.
    if ((wasStunned && ++rabbitStep_ < movesToWake) || rabbitStatus_ == hopping || isLock())
        return;
    rabbitStep_ = 0;
    const bool leaves = randomMove(OrvUtil::randomInt(1, 2), board::noCell, firstHopSeconds) != board::noCell;
    rabbitStatus_ = leaves ? hopping : awake;
    if (leaves)
        playRabbitAni(wasStunned ? RABBIT_ANI_WAKE_AND_LEAVE : RABBIT_ANI_LEAVE);
    else if (wasStunned)
        playRabbitAni(RABBIT_ANI_WAKE);
}

Cell GameCandySnow::randomMove(int hops, const Cell& from, float delay) {
    std::vector<Cell> cells;
    for (const auto neighborOf : {OrvUtil::up, OrvUtil::down, OrvUtil::left, OrvUtil::right}) {
        if (const Cell cell = neighborOf(getLogicPos()); cell != from && findGrass(cell))
            cells.push_back(cell);
    }
    // No hops left and no grass to go to give the same result, which ends the chain.
    if (hops == 0 || cells.empty())
        return board::noCell;
    const Cell chosen = OrvUtil::pick(cells);
    // Set before the leaving animation is played, whose end would otherwise bring the rabbit back
    // to idle.
    hopPending_ = true;
    after(delay, hopKey, [this, chosen, hops] { hopTo(chosen, hops - 1); });
    return chosen;
}

void GameCandySnow::hopTo(const Cell& cell, int hopsLeft) {
    hopPending_ = false;
    // Searched for again, as the grass may have been hit or taken by another rabbit during the
    // delay. The rabbit then comes up where it is, and is awake when that animation ends.
    GameCandySnow* const landing = findGrass(cell);
    if (!landing) {
        playRabbitAni(RABBIT_ANI_ARRIVE);
        return;
    }
    setSnowType(grass);
    playRabbitAni(RABBIT_ANI_NORMAL);
    landing->setSnowType(rabbit);
    // The landing piece may hold an old status, so it is set before an animation depends on it.
    landing->rabbitStatus_ = hopping;
    // In a turn of two hops, the first landing gets hopsLeft 1 and schedules another hop in a
    // third of a second. The second gets 0, finds no next cell and plays the arrival. This piece's
    // cell is excluded, since it is grass now and the rabbit could turn straight back.
    const Cell next = landing->randomMove(hopsLeft, getLogicPos(), nextHopSeconds);
    landing->playRabbitAni(next == board::noCell ? RABBIT_ANI_ARRIVE : getMoveAnimation(next - cell));
}
