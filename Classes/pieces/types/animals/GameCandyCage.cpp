/*
 * Keeps an animal behind a lid and lets it leap onto a plain piece when the cage is first hit.
 * beatSelf starts a repeated search, filbertFly picks a target and throws the animal, and the
 * landing releases the cage's cells and starts removeAllCage. That one waits until the cages on
 * the board are empty and at rest, then removes them together. hasAnimal_, lidOpen_ and variant_
 * choose the matching animations for the back and the lid.
 */
#include "Classes/pieces/types/animals/GameCandyCage.h"

#include <algorithm>
#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Throwing.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyFilbert.h"
#include "Classes/pieces/types/animals/GameCandyFilbert.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

namespace {

constexpr char openSound[] = "sound_candy_cage_open.mp3";
constexpr char searchKey[] = "SCHEDULE_CANDY_FILBERT_FLY";
constexpr float heightScale = 1.05f;
constexpr float animalScale = 1.2f;
/// The size of the animal while it is in the cage.
constexpr float crouchScale = 0.6825f;

// In seconds.
constexpr float searchInterval = 13.0f / 30;
constexpr float windUpSeconds = 1.0f / 12;
constexpr float growSeconds = 0.2f;
constexpr float shortestLeap = 0.4f;
constexpr float leapPerCell = 0.05f;
constexpr float removalInterval = 1.0f / 6;
constexpr float releaseDelay = 1.0f / 3;
constexpr float removalDelay = 5.0f / 6;

/// An animal must be able to fall all the way down.
bool isColumnBlocked(float column) {
    // The whole column is checked, so a cage or fixed piece above the landing place blocks it as
    // well.
    for (int row = 0; row < board::rows; row++) {
        const GameCandy* const candy = CtlGridMap::getInstance()->getCandy({column, static_cast<float>(row)});
        if (candy && (candy->getType() == CANDY_TYPE_CAGE || candy->isFixed()))
            return true;
    }
    return false;
}

}  // namespace

GameCandyCage::GameCandyCage() : FigureCandy({.releasesCell = true, .score = 1000}) {}

void GameCandyCage::initUI() {
    // A fake cage books nothing. booked_ remembers the outcome so that discard gives back only
    // what was taken here.
    booked_ = !isFake() && CtlCandyFilbert::getInstance()->createFilbert(data_);
    showFigure("animalbox", "animalbox");
    getFigure()->setScaleY(heightScale);

    const std::string name = "filbert_" + std::to_string(data_);
    animal_ = addFigure(name, name, animalScale);
    animal_->setScale(crouchScale);
    animal_->followWith(this, [](const std::string&) { return variantOf("normal_", 2); });
    animal_->play("debut");

    lid_ = addFigure("animalbox_top", "animalbox");
    lid_->setScaleY(heightScale);
    // The lid asks the cage's own onAnimationEnded, so the front and the back go on to the same
    // idle.
    lid_->followWith(this, [this](const std::string& ended) { return onAnimationEnded(ended); });
    lid_->play(getIdle());
}

void GameCandyCage::discard() {
    // Clearing the flag while reading it keeps a second call from uncounting the animal twice.
    if (std::exchange(booked_, false))
        CtlCandyFilbert::getInstance()->uncountFilbert(data_);
    FigureCandy::discard();
}

// ---- Looks

void GameCandyCage::playBoth(const std::string& animation) {
    play(animation);
    lid_->play(animation);
}

std::string GameCandyCage::getPose() const {
    // With an animal inside the ending is "_1", for an empty open cage "_2_1" plus the variant,
    // and for an empty closed one "_2_2". If variant_ is "_2", the open idle is "normal_2_1_2".
    return hasAnimal_ ? "_1" : lidOpen_ ? "_2_1" + variant_ : "_2_2";
}

std::string GameCandyCage::getIdle() const {
    return "normal" + getPose();
}

std::string GameCandyCage::onAnimationEnded(const std::string& ended) {
    // No idle follows a "goal" animation, because the cage is on its way out by then.
    return ended.starts_with("goal") ? "" : getIdle();
}

void GameCandyCage::onTap(const Cell& /*cell*/) {
    playBoth("tap" + getPose());
    QQplaySoundEffect("sound_candy_cage_tap.mp3");
    if (hasAnimal_) {
        animal_->play("tap");
        GameCandyFilbert::playVoice(data_, GameCandyFilbert::Cause::Cage);
    }
}

// ---- Opening

void GameCandyCage::beatSelf(bool /*delayed*/) {
    // Only the first hit finds the flag set and frees the animal. Later hits just turn the lid.
    if (!std::exchange(hasAnimal_, false)) {
        turnLid();
        return;
    }
    // The cells stay held through the search and the flight, until the landing callback releases
    // them.
    holdCells();
    // Drawn once and kept, so that later idles, taps and turns of both halves stay with the same
    // open pose.
    variant_ = variantOf("_", 2);
    playBoth("beat_1" + variant_);
    playHitSound(openSound);
    // filbertFly returns false while there is no target, and the search then runs again after the
    // interval.
    keepTrying(searchInterval, searchKey, [this] { return filbertFly(); });
}

void GameCandyCage::turnLid() {
    // The animation and the sound go by the old state, so lidOpen_ may flip only afterwards. It
    // starts out true, which means that the first hit on an empty cage closes the lid.
    playBoth((lidOpen_ ? "beat_2_1" : "beat_2_2") + variant_);
    playHitSound(lidOpen_ ? "sound_candy_cage_close.mp3" : openSound);
    lidOpen_ = !lidOpen_;
}

// True only for a cage that has been hit, is still searching and finds no target at the moment.
bool GameCandyCage::waitsInVain() const {
    return isScheduled(searchKey) && findTargets().empty();
}

std::vector<GameCandy*> GameCandyCage::findTargets() const {
    std::vector<GameCandy*> targets = game::_IG_TileMap->findFreeCandies({CANDY_TYPE_NORMAL});
    // Drops pieces in rows below the cage and those in blocked columns. A piece in the same row
    // may stay, but the cage's own column is ruled out by the cage itself.
    std::erase_if(targets, [this](const GameCandy* target) {
        return target->getLogicPos().y > getLogicPos().y || isColumnBlocked(target->getLogicPos().x);
    });
    return targets;
}

GameCandy* GameCandyCage::findFlyCandy() const {
    const std::vector<GameCandy*> targets = findTargets();
    return targets.empty() ? nullptr : OrvUtil::pick(targets);
}

bool GameCandyCage::filbertFly() {
    GameCandy* const target = findFlyCandy();
    if (!target)
        return false;
    Figure* const animal = animal_.get();
    // The change of parent comes before setPosition, because a position is relative to the parent.
    animal->changeToOtherParent(game::_lyGame->getLyEfx());
    animal->setPosition(getCellPosition());
    animal->play(getLogicPos().x > target->getLogicPos().x ? "goal_left" : "goal_right");

    // The kind is copied, so this callback does not depend on the cage still being there.
    const auto call = [kind = data_] {
        GameCandyFilbert::playVoice(kind, GameCandyFilbert::Cause::Cage);
        QQplaySoundEffect("sound_candy_melon_fly.mp3");
    };
    // A target 4 cells away takes 0.4 + 4 * 0.05 = 0.6 seconds.
    const float seconds = shortestLeap + leapPerCell * getLogicPos().distance(target->getLogicPos());
    FiniteTimeAction* const leap =
        Sequence::create({DelayTime::create(windUpSeconds), CallFunc::create(call),
                          Spawn::create({createHop(seconds, *target), ScaleTo::create(growSeconds, 1)})});
    // The cage may be gone when the animal lands. The weak pointer then skips the cage's part, and
    // only the sound plays.
    const auto onLanded = [cage = WeakPtr(this)] {
        QQplaySoundEffect("sound_candy_filbert_fall.mp3");
        if (cage) {
            cage->releaseCells();
            // What lies on the cages may fall to an exit once they have gone.
            cage->keepTrying(removalInterval, "SCHEDULE_CANDY_REMOVE_ALL_CAGE",
                             [hold = LossHold()] { return removeAllCage(); });
        }
    };
    throwOnto(target,
              {.picture = animal,
               .flight = leap,
               .type = CANDY_TYPE_FILBERT,
               .data = data_,
               .fake = CANDY_FAKE_REPLACEMENT,
               .landing = "launch_left"},
              onLanded);
    return true;
}

// ---- Leaving

bool GameCandyCage::removeAllCage() {
    std::vector<GameCandyCage*> cages;
    // The cages are gathered afresh on each try, so those that have left the grid since no longer
    // count.
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        if (auto* const cage = dynamic_cast<GameCandyCage*>(grid.getCandy()))
            cages.push_back(cage);
    }
    // The next animal that lands tries again.
    if (std::any_of(cages.begin(), cages.end(),
                    [](const GameCandyCage* cage) { return cage->hasAnimal_ || cage->waitsInVain(); }))
        return true;
    // One cage that is still busy puts off the removal of them all, and the next try looks again.
    if (!std::all_of(cages.begin(), cages.end(), [](const GameCandyCage* cage) { return cage->isAtRest(); }))
        return false;
    for (GameCandyCage* const cage : cages)
        cage->removeCage();
    return true;
}

void GameCandyCage::removeCage() {
    playBoth(lidOpen_ ? "goal_1" + variant_ : "goal_2");
    playHitSound("sound_die_candy_filbert_box.mp3");
    leaveCells();
    // The cells are released after 1/3 of a second and the cage itself goes after 5/6, so other
    // pieces can move in while the last animation still plays.
    after(releaseDelay, "GameCandy_dead_setRmpty", [this] { releaseCells(); });
    after(removalDelay, "GameCandy_dead_removeSelf", [this] { removeSelf(); });
}
