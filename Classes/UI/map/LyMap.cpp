/*
 * Runs the level map: a table of reusable pages with level buttons, a layer of number labels, the
 * hero and the lock at the top. The table asks for pages; each page numbers its buttons, the
 * buttons ask for labels, and levels_ keeps both by level. Pages reach the map through
 * game::_lyMap, which is set before the table is built and cleared on exit. On entry the view is
 * centred on a level, and processUnlockInfo() either opens a pop-up or unlocks the next level and
 * moves the hero there, by a plain walk, after a booster tip, or through the power system.
 */
#include "Classes/UI/map/LyMap.h"

#include <algorithm>
#include <utility>

#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylMapLayer.h"
#include "Classes/UI/dialogs/LyMark.h"
#include "Classes/UI/map/CustomTableCell.h"
#include "Classes/UI/map/CustomTableView.h"
#include "Classes/UI/map/IG_LevelNormal.h"
#include "Classes/UI/map/LyPower.h"
#include "Classes/UI/map/MapLayout.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/MapTables.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/label/Label.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/scene/Scene.h"
#include "engine/sprite/Sprite.h"
#include "skeleton/SkeletonNode.h"

using engine::CallFunc;
using engine::DelayTime;
using engine::Director;
using engine::Label;
using engine::MoveTo;
using engine::Node;
using engine::Sequence;
using engine::Vec2;
using map_layout::design;

namespace {

/// The map reaches to the next multiple of this number of levels, and the lock lies this far above that
/// level.
constexpr int levelsPerLock = 50;
constexpr float lockDistance = 300;
/// The lock's opacity at rest. It fades by one for each point that the map is dragged beyond its top.
constexpr int lockOpacity = 180;

constexpr int aboveTable = 999;

/// The rating dialog comes after this many unlocked levels in one run, and not before this level.
constexpr int unlocksPerRating = 10;
constexpr int firstRatingLevel = 12;

/// The music comes back after the sound of a new level.
constexpr float soundSeconds = 1;
constexpr float walkSeconds = 0.8f;
constexpr float pauseAfterWalk = 0.3f;
constexpr float popupDelay = 0.2f;

/// The levels at which the power system gives the first fruit, and shows ads.
constexpr int firstFruitLevel = 7;
constexpr int firstPowerAdLevel = 12;

// With the power system, the hero waits for a while before he slides on.
constexpr float slideDelay = 2;
constexpr float slideDelayWithoutLives = 1.8f;
constexpr float slideDelayAtFirstPower = 2.2f;
constexpr float slideSeconds = 0.5f;
constexpr float introductionDelay = 0.7f;
constexpr float powerScreenDelay = 1.8f;

int newestLevel() {
    return PlayerData::getInstance()->getMaxLevel();
}

/// Returns the next multiple of `step` above the newest level, or the last level if that is lower.
int lastLevelInReach(int step) {
    // Integer division rounds down first. With a step of 50, newest level 120 gives 150, and 150
    // gives 200, unless the game ends earlier.
    return std::min(newestLevel() / step * step + step, game::_game_level_len);
}

float windowHeight() {
    return Director::getInstance()->getWinSize().height;
}

Vec2 offsetThatCentres(int level) {
    // Scrolling up the map makes the offset negative. In a window 960 high, a level at y = 2000
    // needs 480 - 2000 = -1520. A level near the bottom gives a positive offset, which
    // scrollViewDidScroll() sets back to 0.
    return {0, windowHeight() / 2 - map_layout::positionOfLevel(level).y};
}

Vec2 lockPositionAbove(int level) {
    // A pair of offsets rather than a point: x is the scroll offset that brings the spot 300 above
    // the level to the top of the window, and y is fixed. In a window 960 high, a level at y =
    // 5000 gives x = -4340 and y = -300.
    return {windowHeight() - map_layout::positionOfLevel(level).y - lockDistance, -lockDistance};
}

/// Returns the looping animation of the booster tip that follows the animation `completed`.
std::string nextTipAnimation(const std::string& completed) {
    for (const std::string change : {"normal_0to1", "normal_1to2", "normal_2to3"}) {
        // The last character is the new number of pieces, so "normal_1to2" is followed by
        // "normal_2".
        if (completed == change)
            return std::string("normal_") + change.back();
    }
    // After any other animation the number is counted afresh: one piece for each listed level that
    // the player has passed.
    const auto pieces =
        std::count_if(std::begin(BOOST_OUT_GIFT_JIGSAW_LV), std::end(BOOST_OUT_GIFT_JIGSAW_LV),
                      [](int level) { return level < newestLevel(); });
    return "normal_" + std::to_string(pieces);
}

/// Has the booster tip gain its piece with the index `piece`.
void playTipChange(int piece) {
    auto* const tip = dynamic_cast<skeleton::SkeletonNode*>(game::_boostoutTip.get());
    if (!tip)
        return;
    tip->setAnimation(0, "normal_" + std::to_string(piece) + "to" + std::to_string(piece + 1), false);
    // No animation is started as a loop; the tip keeps moving because each completion starts the
    // next one. The listener belongs to the tip itself, so it holds a plain pointer, as a counted
    // reference would keep the tip alive through its own listener.
    tip->setCompleteListener([tip](int track, const std::string& completed) {
        tip->setAnimation(track, nextTipAnimation(completed), false);
    });
}

}  // namespace

LyMap* LyMap::Layer() {
    return dynamic_cast<LyMap*>(
        read("lyMap.lumora", {{"LyMap", engine::adopt(new LyMapLoader())},
                              {"QCoreLayer", engine::adopt(new QCoreLayerLoader())}}));
}

// Level n has its entry at index n - 1. The listener disables the button of the newest level when
// the event arrives, and copes with that button not being on a loaded page.
LyMap::LyMap() : levels_(static_cast<size_t>(game::_game_level_len) + 1) {
    Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        EVENT_START_UNLOCK_LEVEL, this,
        [this](engine::EventCustom*) { flyPowerAndUnlockLevel(getLevelButton(newestLevel())); });
}

LyMap::~LyMap() {
    // The table holds plain pointers to this map and may outlive it if something else still
    // retains it, so they are cleared here.
    if (table_) {
        table_->setDataSource(nullptr);
        table_->setTableDelegate(nullptr);
    }
}

void LyMap::onNodeLoaded(Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    labelLayer_ = getMember<engine::Layer>("lbNumStringLayer");
    hero_ = getMember<QCoreLayer>("eleHero");
    lock_ = getMember<QCoreLayer>("maplock");
    ndEfx_ = getMember<Node>("ndEfx");
    hasEntered_ = false;
    // Set before the table exists, because scrollViewDidScroll() uses it as the height of the
    // content. With 120 as the newest level it lies 300 above level 150.
    top_ = getPositionByLevel(lastLevelInReach(levelsPerLock)).y + lockDistance;
    // The table builds its first pages at once, and their buttons ask this map for labels.
    game::_lyMap = this;
    createTable();
}

void LyMap::createTable() {
    // On a screen taller than the design the table grows with it; on a shorter one it keeps the
    // design's height.
    const float height = std::max(design.height, Director::getInstance()->getVisibleSize().height);
    table_ = CustomTableView::create(this, {design.width, height});
    table_->setTableDelegate(this);
    table_->setContentOffset({0, 0});
    addChild(table_.get());
    SmartScaleHeightMap(table_.get(), design);
}

void LyMap::onEnter() {
    QCoreLayer::onEnter();
    if (ndEfx_)
        ndEfx_->setLocalZOrder(aboveTable);
    // Centres on the current level, or on the one after it if that is asked for. At the last level
    // the limit keeps the view from looking for a level that does not exist.
    setOffsetToLevel(std::min(game::_lvId + (game::_showNextLvInMap ? 1 : 0), game::_game_level_len));
    initHeroPosition();
    initLockMapPosition();
    // Comes last, since it may move the hero and the view away from the places set above.
    processUnlockInfo();
}

void LyMap::onExit() {
    // Another map may have taken over the pointer already, and it must stay registered then.
    if (game::_lyMap == this)
        game::_lyMap = nullptr;
    QCoreLayer::onExit();
}

// ---- Pages

int64_t LyMap::numberOfCellsInTableView(TableViewSmooth* /*table*/) {
    // Pages are counted from 0, so the number of pages is one more than the index of the page with
    // the last level in reach.
    return map_layout::pageOfLevel(lastLevelInReach(levelsPerLock)) + 1;
}

engine::Size LyMap::tableCellSizeForIndex(TableViewSmooth* /*table*/, int64_t index) {
    return {design.width, static_cast<float>(MAP_CELL_HEIGHT[map_layout::kindOfPage(index)])};
}

LyMap::Cell* LyMap::tableCellAtIndex(TableViewSmooth* table, int64_t index) {
    const int kind = map_layout::kindOfPage(index);
    // A recycled page of the same kind has the right picture and button places already, so it only
    // needs new numbers. The casts rely on createTable() making the table and on this method
    // making its cells.
    auto* page = static_cast<CustomTableCell*>(static_cast<CustomTableView*>(table)->dequeueCell(kind));
    if (!page) {
        page = CustomTableCell::create();
        page->initUIByTag(index, kind);
    }
    page->refreshUI(index);
    // Done after refreshUI(), because the buttons have their new level numbers only then. Buttons
    // beyond the last level are left out of levels_.
    for (IG_LevelNormal* button : page->getIgLevelNormals()) {
        if (button->getLevel() <= game::_game_level_len)
            levels_[button->getLevel() - 1].button = button;
    }
    return page;
}

void LyMap::tableCellWillRecycle(TableViewSmooth* /*table*/, Cell* cell) {
    // The labels leave with their page, so that a frame costs the same however far the player has scrolled.
    for (const IG_LevelNormal* button : static_cast<CustomTableCell*>(cell)->getIgLevelNormals()) {
        if (!hasEntry(button->getLevel()))
            continue;
        LevelEntry& entry = levels_[button->getLevel() - 1];
        // The page may come back with other levels, so the old level must not lead to this button
        // any longer.
        entry.button = nullptr;
        // The label only leaves the layer. The entry still holds it, and createLevelLabel() adds
        // it again without building a new one.
        if (entry.label)
            entry.label->removeFromParent();
    }
}

// ---- Levels

Vec2 LyMap::getPositionByLevel(int level) {
    return map_layout::positionOfLevel(level);
}

std::string LyMap::getAnimName(int level) {
    return IG_LevelNormal::getAnimName(level);
}

IG_LevelNormal* LyMap::getLevelButton(int level) const {
    return hasEntry(level) ? levels_[level - 1].button.get() : nullptr;
}

Label* LyMap::getLevelLabel(int level) const {
    return hasEntry(level) ? levels_[level - 1].label.get() : nullptr;
}

// Takes an index from 0, so level 1 is index 0. An empty position table ends the call here, which
// also keeps buildLevelLabel() from dividing by zero.
void LyMap::createLevelLabel(int index) {
    if (!hasEntry(index + 1) || !labelLayer_ || game::_levelLabelPosVector.empty())
        return;
    engine::RefPtr<Label>& label = levels_[index].label;
    if (!label)
        label = buildLevelLabel(index + 1);
    // Covers both a new label and one that left the layer with its recycled page.
    if (label && !label->getParent())
        labelLayer_->addChild(label.get());
}

Label* LyMap::buildLevelLabel(int level) const {
    // The label's box is also the level's touch area.
    constexpr engine::Size box{149.5f, 131.3f};
    Label* const label = Label::createWithBMFont("fnt_bian.fnt", std::to_string(level));
    if (!label)
        return nullptr;
    // Numbers from 1000 on are drawn smaller to fit. The dimensions are divided by the scale, so
    // the box has the same size on the map either way: 149.5 / 0.25 = 598 wide before scaling, or
    // 149.5 / 0.2 = 747.5.
    const float scale = level < 1000 ? 0.25f : 0.2f;
    label->setDimensions(box.width / scale, box.height / scale);
    label->setAlignment(engine::TextHAlignment::Center, engine::TextVAlignment::Center);
    label->setScale(scale);
    // Stays hidden until showLevelLabel() is called for the level. CustomTableView does not look
    // at the visibility, so a hidden label still catches taps, and the button's onPlay() turns
    // down a locked level.
    label->setVisible(false);

    // The positions repeat in cycles. With 100 positions, level 250 has cycle 2 and place 49, so
    // its page starts two full cycle heights up, plus the page height stored for place 49.
    const size_t cycles = static_cast<size_t>(level - 1) / game::_levelLabelPosVector.size();
    const size_t inCycle = static_cast<size_t>(level - 1) % game::_levelLabelPosVector.size();
    const Vec2 onPage = game::_levelLabelPosVector[inCycle];
    const float pageBottom =
        static_cast<float>(cycles) * game::_totalHeightOneCircle + game::_levelLabelHeightVector[inCycle];
    const Vec2 fromButton = levelsType(level) == monsterLevel ? Vec2(6, 26) : Vec2(4, 32);
    label->setPosition(Vec2(fitX(onPage.x), pageBottom + onPage.y) + fromButton);
    return label;
}

void LyMap::showLevelLabel(int level) {
    if (Label* const label = getLevelLabel(level))
        label->setVisible(true);
}

// Stretches x about the middle of the design by the ratio of the label layer, so the middle stays
// put. With a width of 640 and a ratio of 1.1, x = 100 becomes (100 - 320) * 1.1 + 320 = 78.
float LyMap::fitX(float x) const {
    int applied = 0;
    const float middle = design.width / 2;
    return (x - middle) * SmartScaleHeightMapRatio(labelLayer_.get(), design, &applied) + middle;
}

// ---- Scrolling

void LyMap::scrollViewDidScroll(ScrollViewSmooth* view) {
    // Sets the height of the content to the lock's position, in place of whatever height the pages
    // add up to.
    view->setContentSize({design.width, top_});
    const float offset = view->getContentOffset().y;
    // A positive offset would show empty space below the first page, so the view is put back to
    // the bottom.
    if (offset > 0)
        view->setContentOffset({0, 0});
    // The offset is read again, since it may just have been reset. The effects thus move along
    // with the pages.
    if (ndEfx_)
        ndEfx_->setPosition(0, view->getContentOffset().y);
    // In a window 960 high with top_ at 5000, the top is reached at an offset of -4040. Dragging
    // on to -4100 gives 60, and so an opacity of 120; from 180 points on the lock is invisible.
    const float beyondTop = std::clamp(windowHeight() - top_ - offset, 0.0f, static_cast<float>(lockOpacity));
    setLockOpacity(lockOpacity - static_cast<int>(beyondTop));
}

void LyMap::setOffsetToLevel(int level) {
    table_->setContentOffset(offsetThatCentres(level));
}

void LyMap::setOffsetToLevelInDuration(int level, float seconds) {
    table_->setContentOffsetInDuration(offsetThatCentres(level), seconds);
}

Vec2 LyMap::getLockPositionY() {
    constexpr int step = 20;
    // Near the end the lock goes straight to the last level. In a game of 490 levels, newest level
    // 475 gives 490 here, where steps of 20 would stop at 480.
    const bool nearTheEnd = newestLevel() > game::_game_level_len - step;
    return lockPositionAbove(nearTheEnd ? game::_game_level_len : lastLevelInReach(step));
}

Vec2 LyMap::getLockPositionYNew() {
    return lockPositionAbove(lastLevelInReach(levelsPerLock));
}

// ---- The hero and the lock

void LyMap::initHeroPosition() {
    const int level = newestLevel();
    // The label is shown even if the scene has no hero.
    showLevelLabel(level);
    if (!hero_)
        return;
    const Vec2 position = getPositionByLevel(level);
    hero_->setPosition(correctHeroPos(position, level));
    // Plays only where the path does not lead to the right, that is, where the level before has
    // the same x or a greater one.
    if (level > 1 && getPositionByLevel(level - 1).x >= position.x)
        hero_->iPlayAnim("huxi");
}

Vec2 LyMap::correctHeroPos(Vec2 position, int level) const {
    // Only x is adjusted to the screen. The added offset puts the hero beside the button and
    // depends on the kind of level.
    return Vec2(fitX(position.x), position.y) +
           (levelsType(level) == monsterLevel ? Vec2(63, 50) : Vec2(61, 50));
}

void LyMap::initLockMapPosition() {
    if (!lock_)
        return;
    // Fully opaque at first; the next scroll brings it to its resting value of 180 or below.
    setLockOpacity(255);
    lock_->setPositionY(top_);
    SmartScaleHeight(lock_.get(), {630, design.height});
}

void LyMap::setLockOpacity(int opacity) {
    for (const char* name : {"sp_maplock", "sp_maplock2"}) {
        // Without a lock there are no sprites, so callers such as scrollViewDidScroll() need no
        // check of their own.
        if (engine::Sprite* const sprite = lock_ ? lock_->getSprite(name) : nullptr) {
            sprite->setVisible(true);
            sprite->setOpacity(static_cast<uint8_t>(opacity));
        }
    }
}

// Nine short moves go to random points up to 5 points from `position` on each axis, and a tenth
// goes back to it, a third of a second in all. Each point is measured from `position` and not from
// the last one, so the node does not drift.
void LyMap::nodeShake(Node* node, Vec2 position) {
    constexpr int shakes = 9;
    constexpr int reach = 5;
    constexpr float seconds = 1.0f / 30;
    const auto jitter = [] { return static_cast<float>(OrvUtil::randomInt(-reach, reach)); };
    engine::RefVector<engine::FiniteTimeAction> moves;
    for (int i = 0; i < shakes; i++)
        moves.pushBack(MoveTo::create(seconds, position + Vec2{jitter(), jitter()}));
    moves.pushBack(MoveTo::create(seconds, position));
    node->runAction(Sequence::create(moves));
}

// ---- Moving on after a won level

bool LyMap::isUnlockDue() {
    return game::_heroLevelId < game::_game_level_len &&
           PlayerData::getInstance()->getLevelMes(game::_heroLevelId)->complete;
}

void LyMap::processUnlockInfo() {
    if (!isUnlockDue()) {
        openPopupLevel();
        return;
    }
    const int level = newestLevel();
    // Without a loaded button for the newest level there is no celebration, but the level is still
    // unlocked below.
    if (getLevelButton(level))
        celebrate(level - 1);
    playUnlockAnim(level);
}

void LyMap::celebrate(int level) {
    QQplaySoundEffect("sound_level_open.mp3");
    scheduleOnce([](float) { playMapMusic(); }, soundSeconds, "SCHEDULE_ONCE_PLAY_BGMUSIC");
    IG_LevelNormal* const button = getLevelButton(level);
    // The level before can lie on a page that is not loaded; the sound and the music timer are
    // started all the same.
    if (!button)
        return;
    button->iPlayAnim("pass" + getAnimName(level));
    if (auto* const confetti = engine::ParticleSystemQuad::create("efxLevelVectory.plist")) {
        confetti->setAutoRemoveOnFinish(true);
        button->addChild(confetti);
    }
}

void LyMap::playUnlockAnim(int level) {
    if (level > game::_game_level_len)
        return;
    // Saved before the hero sets off, so the unlock does not depend on the walk being finished.
    PlayerData::getInstance()->getLevelMes(level)->open = true;
    PlayerData::getInstance()->saveLevelMes(level);
    moveToNextLevel();
}

// Chooses how the hero gets to the newest level. The cases are tried in order: buttons not loaded,
// no hero, the booster tip, the power system, and last the plain walk.
void LyMap::moveToNextLevel() {
    const int level = newestLevel();
    const IG_LevelNormal* const from = getLevelButton(level - 1);
    IG_LevelNormal* const to = getLevelButton(level);
    // The button of the in-level boosters keeps its gift until the hero arrives.
    if (to && level != inGiftLevel) {
        const bool needsPower = game::_powerSystemEnable && level >= LyPower::firstLevel;
        to->iPlayAnim(needsPower ? "unlock_flower" : "unlock" + getAnimName(level));
    }
    if (!from || !to) {
        // The player has left the last map during the walk, and now comes back from a level elsewhere.
        openPopupLevel();
        return;
    }
    if (!hero_) {
        arriveAt(level);
        return;
    }

    // initHeroPosition() has put him on the newest level already, so he goes back to the one
    // before to start from there.
    hero_->setPosition(heroPositionAt(*from));
    // Counts towards the rating dialog, which openPopupLevel() may show once the count is high
    // enough.
    game::_popPlayerMarkCnt++;
    // The tip starts the walk itself when it is done, through heroMoveToNextLevel().
    if (openBoostOutTip())
        return;
    if (game::_powerSystemEnable && level >= firstFruitLevel) {
        moveOnWithPower(level, heroPositionAt(*to));
        return;
    }
    hero_->iPlayAnim("move");
    // The hero plays "move" for 0.8 s on the spot, walks for 0.8 s and stands for 0.3 s, so he
    // arrives after 1.9 s.
    walkHero(walkSeconds, heroPositionAt(*to), [this, level] {
        arriveAt(level);
        hero_->iPlayAnim("huxi");
    });
}

void LyMap::heroMoveToNextLevel() {
    const int level = newestLevel();
    // Looks the button up again, because the view has moved since the tip began. If its page is
    // not loaded there is no walk.
    if (const IG_LevelNormal* const button = getLevelButton(level); button && hero_)
        walkHero(0, heroPositionAt(*button), [this, level] { arriveAt(level); });
}

// Goes through world space, because the button's position is relative to its page, which scrolls
// with the table, while the hero has another parent. Needs a hero.
Vec2 LyMap::heroPositionAt(const IG_LevelNormal& button) const {
    return hero_->getParent()->convertToNodeSpace(
        button.getParent()->convertToWorldSpace(button.getPosition()));
}

void LyMap::walkHero(float delay, Vec2 target, std::function<void()> then) {
    hero_->runAction(
        Sequence::create({DelayTime::create(delay), MoveTo::create(walkSeconds, target),
                          DelayTime::create(pauseAfterWalk), CallFunc::create(std::move(then))}));
}

// Kept apart from arriveAt() for the paths of the power system that must not open the level's
// pop-up.
void LyMap::settleHeroAt(int level) {
    showLevelLabel(level);
    game::_heroLevelId = level;
}

void LyMap::arriveAt(int level) {
    settleHeroAt(level);
    if (IG_LevelNormal* const button = getLevelButton(level))
        button->iPlayAnim("now" + getAnimName(level));
    openPopupLevel();
}

// Returns true if it takes over the hero's move. That needs a tip on the map, and a hero on one of
// the listed levels with the newest level directly after it. The place in the list tells which
// piece the tip gains.
bool LyMap::openBoostOutTip() {
    const auto* const end = std::end(BOOST_OUT_GIFT_JIGSAW_LV);
    const auto* const found = std::find(BOOST_OUT_GIFT_JIGSAW_LV, end, game::_heroLevelId);
    if (!game::_boostoutTip || found == end || newestLevel() != game::_heroLevelId + 1)
        return false;

    // The screen is locked until the hero sets off.
    constexpr float lockSeconds = 5;
    constexpr float tipDelay = 1;
    constexpr float tipSeconds = lockSeconds - tipDelay;
    constexpr float scrollSeconds = 1;
    OrvUtil::LockScreenForSec(lockSeconds);
    auto* const change =
        CallFunc::create([found] { playTipChange(static_cast<int>(found - BOOST_OUT_GIFT_JIGSAW_LV)); });
    auto* const walk = CallFunc::create([this] { heroMoveToNextLevel(); });
    if (newestLevel() == outGiftLevel) {
        // A wait of 1 s before the change and 4 s after it make up the 5 s of the lock, so the
        // hero sets off as it ends.
        runAction(
            Sequence::create({DelayTime::create(tipDelay), change, DelayTime::create(tipSeconds), walk}));
        return true;
    }
    // The tip stands further up the map, so the view goes there and comes back.
    const auto scrollTo = [this](int level) {
        // The callback only starts the scroll, so the delay makes the sequence wait until it is
        // over. Each call builds a new sequence, as the two scrolls go to different levels.
        return Sequence::create(
            {CallFunc::create([this, level] { setOffsetToLevelInDuration(level, scrollSeconds); }),
             DelayTime::create(scrollSeconds)});
    };
    // The two scrolls of 1 s come out of the tip's time: 1 + 1 + 2 + 1 = 5 s, so the walk starts
    // when the lock ends here too.
    runAction(
        Sequence::create({DelayTime::create(tipDelay), scrollTo(outGiftLevel), change,
                          DelayTime::create(tipSeconds - 2 * scrollSeconds), scrollTo(game::_lvId), walk}));
    return true;
}

// The rating dialog takes the place of the level's pop-up when it is due. If it is blocked by
// another dialog or cannot be loaded, the call falls through to the level, and openLevel_ = 0
// means that there is none to open.
void LyMap::openPopupLevel() {
    const bool ratingDue = game::_popPlayerMarkCnt >= unlocksPerRating && newestLevel() >= firstRatingLevel &&
                           !PlayerData::getInstance()->isPlayerMarked() && !hasEntered_;
    if (LyMark* const rating = ratingDue && WylMapLayer::canOpenDialog() ? LyMark::Layer() : nullptr) {
        game::_popPlayerMarkCnt = 0;
        rating->setCallbackEnable(true);
        Director::getInstance()->getRunningScene()->addChild(rating, 0, dialogTag);
    } else if (openLevel_ != 0) {
        scheduleOnce(
            [this](float) {
                // Asked when the timer fires, because another dialog may have opened during the
                // delay.
                if (WylMapLayer::canOpenDialog())
                    openLevelPopup(openLevel_);
            },
            popupDelay, "openPopupLevel");
    }
}

// ---- The power system

void LyMap::moveOnWithPower(int level, Vec2 target) {
    // Given at once, whichever way the hero moves on below.
    flyFruit();
    const bool hasLives = PlayerData::getInstance()->getLife() > 0;
    const bool needsPower = level >= LyPower::firstLevel;
    // Tested before the lives, so the introduction comes with or without them. The button stays
    // disabled until introducePower() is done. The hero sets off after 2.2 s, slides for 0.5 s and
    // waits 0.7 s, so the introduction starts after 3.4 s.
    if (level == LyPower::firstLevel && game::_heroLevelId == level - 1) {
        flyPowerAndUnlockLevel(getLevelButton(level));
        scheduleOnce(
            [=, this](float) { slideHero(target, introductionDelay, [=, this] { introducePower(level); }); },
            slideDelayAtFirstPower, "SCHEDULE_ONCE_POWER_ANIM_FIRST");
    } else if (!hasLives && needsPower) {
        // The hero slides without a wait. He only settles and does not call arriveAt(), so the
        // power screen opens 1.8 s later and no level pop-up competes with it.
        slideHero(target, 0, [=, this] {
            settleHeroAt(level);
            scheduleOnce([](float) { enterToPowerSystem(); }, powerScreenDelay,
                         "SCHEDULE_ONCE_ENTER_LYPOWER");
        });
    } else if (!hasLives) {
        scheduleOnce([=, this](float) { slideHero(target, 0, [=, this] { arriveAt(level); }); },
                     slideDelayWithoutLives, "SCHEDULE_ONCE_ENTER_NORMALLEVEL");
    } else {
        scheduleOnce([=, this](float) { slideHero(target, 0, [=, this] { arriveWithLives(level); }); },
                     slideDelay, "SCHEDULE_ONCE_POWER_ANIM");
    }
}

// The pause comes after the slide, between the hero's arrival and `then`. The callers do any
// waiting before the slide with a timer.
void LyMap::slideHero(Vec2 target, float pause, std::function<void()> then) {
    hero_->runAction(Sequence::create({engine::EaseInOut::create(MoveTo::create(slideSeconds, target), 2),
                                       DelayTime::create(pause), CallFunc::create(std::move(then))}));
}

void LyMap::arriveWithLives(int level) {
    // This level costs a life on arrival. It is tested first, so that it keeps the normal arrival
    // whatever level the power system starts at.
    if (level == inGiftLevel) {
        PlayerData::getInstance()->reduceLife(1);
    } else if (level >= LyPower::firstLevel) {
        flyPowerAndUnlockLevel(getLevelButton(level));
        return;
    }
    arriveAt(level);
}

void LyMap::introducePower(int level) {
    settleHeroAt(level);
    // The button is held weakly, because its page can go away while the tip plays. The power
    // screen opens even then.
    const auto openPower = [button = engine::WeakPtr(getLevelButton(level))] {
        if (button)
            button->setBtnDisable(false);
        enterToPowerSystem();
    };
    QCoreLayer* const tip = game::_wylMapLayer ? QCoreLayer::Layer("lyMapTip.lumora") : nullptr;
    // Without the tip the introduction is skipped, but the button still has to be enabled again
    // and the screen opened.
    if (!tip) {
        openPower();
        return;
    }
    game::_wylMapLayer->addChild(tip, aboveTable + 1);
    tip->iPlayAnim(
        "in",
        [tip, openPower](float) {
            tip->removeFromParent();
            openPower();
        },
        "IPLAYANIM_LYMAPTIP_IN");
}

void LyMap::enterToPowerSystem() {
    // A power screen that is open already, or one that cannot be loaded, ends the call before any
    // ad is shown.
    LyPower* const screen = game::_lyPowerEnter ? nullptr : LyPower::Layer("lyPower.lumora");
    if (!screen)
        return;
    screen->setCallbackFlag(true);
    if (newestLevel() >= firstPowerAdLevel)
        showInterstitial("Before");
    Director::getInstance()->getRunningScene()->addChild(screen);
}

void LyMap::flyFruit() {
    PlayerData* const player = PlayerData::getInstance();
    player->updatePowerFruitNum(player->getPowerFruitNum() + 1);
}

// A disabled button ignores presses until setBtnDisable(false), which introducePower() calls. Null
// is allowed, since the button's page may not be loaded.
void LyMap::flyPowerAndUnlockLevel(IG_LevelNormal* button) {
    if (button)
        button->setBtnDisable(true);
}
