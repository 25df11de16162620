/*
 * Shows the state of one level on the map and starts that level when the table calls onPlay(). The
 * state comes from comparing the button's level with the player's newest level, with the two gift
 * levels treated apart. initLevel() sets a button up afresh whenever its page is renumbered, while
 * updateLevel() only switches the timeline. A press leads to the level's pop-up or, for a player
 * without lives, to the offer of a free life, which opens the same pop-up once the gift has flown.
 */
#include "Classes/UI/map/IG_LevelNormal.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylMapLayer.h"
#include "Classes/UI/dialogs/LyBoostHeartShow.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/UI/map/LyPower.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/MapTables.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/sprite/Sprite.h"

namespace {

constexpr const char* starNames[] = {"sp_star1", "sp_star2", "sp_star3"};

/// Gives a free life to a player who tapped `level` without one, and then opens that level's pop-up.
void claimLife(LyBoostHeartShow* popup, int level) {
    // The gift needs a network connection; without one the pop-up refuses it, and neither the life
    // nor the level's pop-up follows.
    if (!QJAVA::isNetwork()) {
        popup->refuseGift();
        return;
    }
    // The steps are chained by callbacks: the gift opens, flies to the place that IG_MapHeart has
    // stored, and only then is the life added.
    popup->openGift("ANIM_OPEN_HEART1", [popup, level] {
        popup->flyGiftTo(game::_ig_mapHeart_wldpos, [level] {
            openLevelPopup(level);
            PlayerData::getInstance()->addLife(1);
        });
    });
}

}  // namespace

int IG_LevelNormal::_levelnormalCnt = 0;

IG_LevelNormal* IG_LevelNormal::Layer() {
    return dynamic_cast<IG_LevelNormal*>(
        read("IG_LevelNormal.lumora", {{"IG_LevelNormal", engine::adopt(new IG_LevelNormalLoader())},
                                       {"QCoreLayer", engine::adopt(new QCoreLayerLoader())},
                                       {"QCoreBtn", engine::adopt(new QCoreBtnLoader())}}));
}

IG_LevelNormal::IG_LevelNormal() {
    ++_levelnormalCnt;
}

IG_LevelNormal::~IG_LevelNormal() {
    --_levelnormalCnt;
}

void IG_LevelNormal::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    requireMembers<engine::Sprite>({"imgLevelOpen", "imgLevelNow", starNames[0], starNames[1], starNames[2]});
}

// ---- Showing a level

void IG_LevelNormal::initLevel(int level) {
    level_ = level;
    if (game::_lyMap)
        game::_lyMap->createLevelLabel(level - 1);
    // The button may have shown a passed level before, so its stars are cleared first; only the
    // branch for passed levels sets them again.
    showStars(0);

    const int newest = PlayerData::getInstance()->getMaxLevel();
    // The gift levels are tested before the general states, because a gift level that is not
    // passed would otherwise look like any current or locked level.
    if (holdsGiftOf(outGiftLevel)) {
        iPlayAnim(game::_heroLevelId == level ? "now" : "boostout");
    } else if (holdsGiftOf(inGiftLevel)) {
        iPlayAnim(game::_heroLevelId == level ? "now" : "boostin_1");
    } else if (level < newest) {
        iPlayAnim("pass");
        showStars(PlayerData::getInstance()->getLevelMes(level)->star);
        setMemberVisible("imgLevelOpen", true);
    } else if (level == newest) {
        setMemberVisible("imgLevelNow", true);
        iPlayAnim("now");
    } else {
        iPlayAnim("unlock");
    }
}

bool IG_LevelNormal::holdsGiftOf(int giftLevel) const {
    // For a gift level of 9 this holds while the newest level is 9 or lower, and ends when it
    // becomes 10.
    return level_ == giftLevel && PlayerData::getInstance()->getMaxLevel() <= giftLevel;
}

void IG_LevelNormal::showStars(int count) {
    // A count of 2 shows the first two stars and hides the third; 0 hides them all.
    for (int star = 0; star < std::ssize(starNames); star++)
        setMemberVisible(starNames[star], star < count);
}

void IG_LevelNormal::updateLevel(int level) {
    if (const std::string timeline = timelineFor(level); !timeline.empty())
        iPlayAnim(timeline);
    level_ = level;
}

std::string IG_LevelNormal::timelineFor(int level) const {
    const PlayerData* const player = PlayerData::getInstance();
    const std::string kind = getAnimName(level);
    const bool needsPower = game::_powerSystemEnable && level >= LyPower::firstLevel;
    if (holdsGiftOf(outGiftLevel))
        return game::_heroLevelId == outGiftLevel ? "now" + kind : "boostout";
    if (holdsGiftOf(inGiftLevel))
        return "boostin";
    if (level < player->getMaxLevel())
        return "pass" + kind;
    if (level > player->getMaxLevel())
        return needsPower ? "unlock_flower" : "unlock" + kind;
    if (needsPower && !player->getMaxLevelOpened())
        return "unlock_flower";
    // What is left is the current level. With the power system on, the empty name keeps the
    // button's present timeline, except at outGiftLevel.
    return game::_powerSystemEnable && level != outGiftLevel ? "" : "now" + kind;
}

std::string IG_LevelNormal::getAnimName(int level) {
    const int kind = levelsType(level);
    // A kind that is neither normal nor animal gets the "_monster" timelines.
    return kind == normalLevel ? "_normal" : kind == animalLevel ? "_filbert" : "_monster";
}

// ---- Playing

void IG_LevelNormal::onPlay() {
    const PlayerData* const player = PlayerData::getInstance();
    if (level_ > player->getMaxLevel() || disabled_)
        return;
    playButtonSound();
    // A pop-up that is open already must keep the level that it shows.
    if (!WylMapLayer::canOpenDialog())
        return;
    // With the power system on, the pop-up opens even without lives, and no free life is offered
    // here.
    if (player->getLife() > 0 || game::_powerSystemEnable) {
        openLevelPopup(level_);
        return;
    }
    playButtonSound();
    // The map may still be scrolling, so this button may show another level by the time of the claim.
    LyBoostHeartShow::show([level = level_](LyBoostHeartShow* popup) { claimLife(popup, level); });
}
