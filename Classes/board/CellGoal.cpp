/*
 * Fills the goal cells of a screen from the level's win conditions and keeps each cell's count,
 * tick and animations in step. showLevelGoals() sets the cells up; later changes arrive through
 * updateConditionNum(), showCollected() or raiseConditionNum(). All of these end in
 * updateConditionNum(), which stores the count and takes the tick away if items are needed again.
 */
#include "Classes/board/CellGoal.h"

#include <algorithm>
#include <array>

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PieceTables.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"
#include "engine/label/Label.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

constexpr float swollenScale = 1.2f;
constexpr float swellSeconds = 0.06f;
constexpr int collectSoundIntervalMs = 10;

void showGoal(CellGoal& cell, int kind, int count, bool playEnable) {
    // The range is checked before the table is read, and an empty name in the table counts as no
    // picture.
    const bool hasPicture = kind >= 0 && kind < std::ssize(GOAL_IMG_MATCH) && *GOAL_IMG_MATCH[kind];
    if (hasPicture)
        cell.initLevelGoalInfo(GOAL_IMG_MATCH[kind], count, playEnable);
    else
        cell.initLevelGoalInfo("goal_nor_yellow.png", 1, playEnable);
}

}  // namespace

CellGoal* CellGoal::Layer() {
    return dynamic_cast<CellGoal*>(read("IG_CellGoal.lumora", {{"CellGoal", adopt(new CellGoalLoader())}}));
}

void CellGoal::showLevelGoals(const QCoreLayer& screen, const std::string& prefix, const char* row,
                              bool playEnable) {
    const auto& goals = CtlLevelData::getInstance()->getWinCondition();
    const int used = std::min(static_cast<int>(goals.size()), slotCount);
    std::array<CellGoal*, slotCount> cells{};
    for (int slot = 0; slot < slotCount; slot++) {
        cells[slot] = screen.getMember<CellGoal>((prefix + std::to_string(slot + 1)).c_str());
        // A screen may lack some of the cells; the others are still filled.
        if (!cells[slot])
            continue;
        cells[slot]->setVisible(slot < used);
        if (slot < used) {
            const auto& [kind, count] = goals[slot];
            showGoal(*cells[slot], kind, count, playEnable);
        }
    }

    Node* const parent = screen.getMember<Node>(row);
    if (!parent || !cells.front() || !cells.back())
        return;
    // Four cells have three gaps. With the first at 0 and the last at 300, the spacing is 100; two
    // goals then move the row by 100 * 2 / 2 = 100, which puts their middle, 50, at 150. The shift
    // is added to the current position, so a second call would move the row again.
    const float spacing = (cells.back()->getPositionX() - cells.front()->getPositionX()) / (slotCount - 1);
    parent->setPositionX(parent->getPositionX() + spacing * static_cast<float>(slotCount - used) / 2);
}

void CellGoal::initLevelGoalInfo(const std::string& picture, int count, bool playEnable) {
    if (playEnable)
        iPlayAnim("enable");
    if (auto* const sprite = getMember<Sprite>("spGoal"))
        sprite->setSpriteFrame(picture);
    updateConditionNum(count);
}

void CellGoal::updateConditionNum(int count) {
    count_ = count;
    setMemberText("lbGoal", std::to_string(count));
    // A goal that was met can grow again, and then needs its count back.
    if (tick_ && count > 0) {
        tick_->removeFromParent();
        tick_ = nullptr;
        setMemberVisible("lbGoal", true);
    }
}

void CellGoal::showCollected(int remaining, bool collectSound) {
    // More items can arrive than are needed: a count of 2 lowered by 3 gives -1, which is shown as
    // 0 and finishes the goal.
    updateConditionNum(std::max(remaining, 0));
    if (remaining > 0) {
        iPlayAnim("collect");
        if (collectSound)
            CtlAudioMgr::getInstance()->playEffect("sound_game_collect.mp3", collectSoundIntervalMs);
    } else {
        iPlayAnim("finish");
        QQplaySoundEffect("sound_game_collect_done.mp3");
        showTick();
    }
    playCollectAnim();
}

void CellGoal::raiseConditionNum(int amount) {
    if (count_ == 0)
        return;
    if (amount > 0)
        updateConditionNum(count_ + amount);
    else
        showCollected(count_ + amount);
}

void CellGoal::playCollectAnim() {
    runAction(
        Sequence::create({ScaleTo::create(swellSeconds, swollenScale), ScaleTo::create(swellSeconds, 1)}));
}

void CellGoal::showTick() {
    Label* const label = getLbGoal();
    // A goal that is already ticked keeps its one tick when further items arrive.
    if (!label || tick_)
        return;
    label->setVisible(false);
    if (Sprite* const tick = Sprite::createWithSpriteFrameName("ui_win_tick.png")) {
        tick->setPosition(label->getPosition());
        // The tick becomes a sibling of the label, because a child would be hidden along with it.
        // Both then share one coordinate system, so the label's position fits as it is.
        label->getParent()->addChild(tick);
        tick_ = tick;
    }
}
