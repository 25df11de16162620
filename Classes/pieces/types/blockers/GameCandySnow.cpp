#include "Classes/pieces/types/blockers/GameCandySnow.h"

#include <utility>

#include "Classes/UI/board/IG_TileMap.h"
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
constexpr char arrival[] = "normal_0to1";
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
    return piece && piece->getSnowType() == GameCandySnow::grass && piece->isAtRest() ? piece : nullptr;
}

const char* getMoveAnimation(const Cell& step) {
    return step.x < 0 ? "move_left" : step.x > 0 ? "move_right" : step.y < 0 ? "move_up" : "move_down";
}

}  // namespace

GameCandySnow::GameCandySnow() : FigureCandy({.neighborRule = NeighborRule::Always}) {}

void GameCandySnow::setSnowType(Kind kind) {
    data_ = kind;
    traits_.goal = kind == snow    ? WIN_CANDY_SNOW
                   : kind == bell  ? WIN_CANDY_BELL
                   : kind == grass ? WIN_CANDY_GRASS
                                   : WIN_CANDY_RABBIT;
    traits_.fliesToGoal = kind == bell || kind == rabbit;
    if (kind == rabbit)
        CtlCandySnow::getInstance()->registerCandy(this);
    else
        CtlCandySnow::getInstance()->removeCandy(this);
}

// ---- Looks

void GameCandySnow::initUI() {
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

std::string GameCandySnow::getIdle(const std::string& /*ended*/) {
    if (data_ == grass)
        return "normal_0_1";
    if (mood_ == Mood::Stunned)
        return "normal_1_0_1";
    // Between its leaving and its landing, the rabbit is under the grass.
    if (isScheduled(hopKey))
        return {};
    mood_ = Mood::Awake;
    return variantOf("normal_1_1_", 2);
}

void GameCandySnow::onTap(const Cell& /*cell*/) {
    if (!isGreen())
        return;
    QQplaySoundEffect(rustle);
    if (data_ == grass) {
        play("normal_0_tap");
        return;
    }
    play(mood_ == Mood::Stunned ? "normal_1_0_tap" : "normal_1_1_tap");
    playHitSound("sound_candy_rabbit_tap.mp3", soundDelay);
}

// ---- Hits

void GameCandySnow::beatSelf(bool /*delayed*/) {
    if (data_ == snow) {
        CtlAudioMgr::getInstance()->playEffect("sound_die_candy_snow.mp3", snowSoundIntervalMs);
        melt(getDeadDelay());
    } else if (data_ == bell) {
        CtlAudioMgr::getInstance()->playEffect("sound_candy_flower_bloom.mp3", snowSoundIntervalMs);
        if (wholeBell_)
            crackBell();
        else
            melt(bellRemoval);
    } else if (data_ == grass) {
        playHitSound(rustle, soundDelay);
        melt(getDeadDelay());
    } else if (mood_ == Mood::Stunned) {
        playHitSound("sound_candy_rabbit_caught.mp3", soundDelay);
        playHitSound(rustle, soundDelay);
        melt(rabbitRemoval);
    } else {
        mood_ = Mood::Stunned;
        stunnedMoves_ = 0;
        unschedule(hopKey);
        play("beat_1");
        QQplaySoundEffect("sound_candy_rabbit_dizzy.mp3");
    }
}

void GameCandySnow::crackBell() {
    showPooledImpact(snowBurst);
    std::exchange(wholeBell_, nullptr)->setSpriteFrame("candy_snow_bell.png");
    holdCellsFor(getDeadDelay());
}

void GameCandySnow::melt(float delay) {
    removeAndChangeGridState(delay);
    dead();
    game::_IG_TileMap->meltSnow(getLogicPos());
}

void GameCandySnow::showDeadEfx() {
    if (data_ == rabbit)
        after(rabbitBurstDelay, "SCHEDULE_ONCE_EFX_RABBIT_YES", [this] { showPooledImpact(grassBurst); });
    else
        showPooledImpact(isGreen() ? grassBurst : snowBurst);
}

// ---- Hopping

void GameCandySnow::rabbitRun() {
    const bool stunned = mood_ == Mood::Stunned;
    if ((stunned && ++stunnedMoves_ < movesToWake) || mood_ == Mood::Hopping || isLock())
        return;
    const bool leaves = randomMove(OrvUtil::randomInt(1, 2), board::noCell, firstHopSeconds) != board::noCell;
    mood_ = leaves ? Mood::Hopping : Mood::Awake;
    if (leaves)
        play(stunned ? "normal_1_0to0" : "normal_1_1to0");
    else if (stunned)
        play("normal_1_0to1_1");
}

Cell GameCandySnow::randomMove(int hops, const Cell& from, float delay) {
    std::vector<Cell> cells;
    for (const auto neighborOf : {OrvUtil::up, OrvUtil::down, OrvUtil::left, OrvUtil::right}) {
        if (const Cell cell = neighborOf(getLogicPos()); cell != from && findGrass(cell))
            cells.push_back(cell);
    }
    if (hops == 0 || cells.empty())
        return board::noCell;
    const Cell chosen = OrvUtil::pick(cells);
    after(delay, hopKey, [this, chosen, hops] { hopTo(chosen, hops - 1); });
    return chosen;
}

void GameCandySnow::hopTo(const Cell& cell, int hopsLeft) {
    GameCandySnow* const landing = findGrass(cell);
    if (!landing) {
        play(arrival);
        return;
    }
    setSnowType(grass);
    play(getIdle({}));
    landing->setSnowType(rabbit);
    landing->mood_ = Mood::Hopping;
    const Cell next = landing->randomMove(hopsLeft, getLogicPos(), nextHopSeconds);
    landing->play(next == board::noCell ? arrival : getMoveAnimation(next - cell));
}
