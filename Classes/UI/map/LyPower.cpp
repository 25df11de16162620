/*
 * Turns the player's power fruits into a full set of lives while a timed animation plays. On
 * entering, the screen works out how many fruits there are, and either stands still with its close
 * button showing or starts making. Making runs on two tracks that start together: a one-second
 * timer that sends a refresh event to move the bar, and a sequence that drops the fruits into the
 * box. When the timer runs out, the finished power flies to its target, and only then are the
 * lives filled, the fruits spent and the close button shown.
 */
#include "Classes/UI/map/LyPower.h"

#include <algorithm>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/UIUtil.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/label/Label.h"
#include "engine/sprite/ActionProgress.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"

using engine::CallFunc;
using engine::DelayTime;
using engine::EaseIn;
using engine::JumpTo;
using engine::Node;
using engine::ScaleTo;
using engine::Sequence;
using engine::Spawn;
using engine::Sprite;
using engine::Vec2;

namespace {

constexpr char eventRefresh[] = "EVENT_REFRESH_POWER";
constexpr char keyTimer[] = "SCHEDULE_START_UPDATE_TIME_POWERSYSTEM";
// Also the number of timer steps, since the timer ticks once a second.
constexpr int makingSeconds = 4;
constexpr float secondsBetweenFruits = 0.3f;
constexpr float powerDelay = 0.6f;
// One fruit stands for one life, so the scene needs a fruit and a target for each number from 1 to
// this.
constexpr int fruitCount = PlayerData::maxLife;
constexpr int aboveDialogs = 9999;

engine::EventDispatcher* events() {
    return engine::Director::getInstance()->getEventDispatcher();
}

std::string fruitName(int number) {
    return "fruit" + std::to_string(number);
}

std::string fruitTargetName(int number) {
    return "fruitTargetPos" + std::to_string(number);
}

bool isMakingUnlocked() {
    return PlayerData::getInstance()->getMaxLevel() >= LyPower::firstLevel;
}

void playLifeSound() {
    QQplaySoundEffect("sound_gameAddLife.mp3");
}

}  // namespace

// Gives null when the root of the scene is not a LyPower.
LyPower* LyPower::Layer(const std::string& file) {
    return dynamic_cast<LyPower*>(read(file, {{"LyPower", engine::adopt(new LyPowerLoader())},
                                              {"QCoreBtn", engine::adopt(new QCoreBtnLoader())},
                                              {"QCoreLayer", engine::adopt(new QCoreLayerLoader())}}));
}

LyPower::LyPower() = default;

LyPower::~LyPower() = default;

void LyPower::onNodeLoaded(Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    for (int number = 1; number <= fruitCount; number++) {
        requireMembers<Sprite>({fruitName(number).c_str()});
        requireMembers<Node>({fruitTargetName(number).c_str()});
    }
    requireMembers<Sprite>({"spTimeProgress", "powerBornPos", "powerTargetPos"});
    requireMembers<Node>(
        {"powerBornNode", "fruitTargetPos", "guideNodeSpeed", "guideNodeClose", "adsNode", "boxNode"});
    requireMembers<engine::Label>({"lbPowerNum"});

    game::_lyPowerEnter = true;
    if (Node* const background = getMember<Node>("imgBg"))
        SmartScaleHeightNode(background, {768, 1136});
    if (auto* const button = getMember<QCoreBtn>("btnClose"))
        button->_cbOnClick = [this](QCoreBtn*, int) { onClose(); };
}

void LyPower::onEnter() {
    Dialog::onEnter();
    setLocalZOrder(aboveDialogs);
    for (const char* name : {"guideNodeSpeed", "guideNodeClose", "adsNode"})
        setMemberVisible(name, false);
    // The bar must exist before startMaking(), whose first refresh event already draws on it.
    if (Sprite* const bar = getSprite("spTimeProgress"))
        progressBar_ = UIUtil::createCCProgressTimeFromCCSprite(bar, {{0, 0}, {1, 0}, false, 1});
    setMemberText("lbPowerNum", std::to_string(PlayerData::getInstance()->getLife()));

    const int fruits = countFruits();
    for (int number = 1; number <= fruitCount; number++)
        setMemberVisible(fruitName(number).c_str(), number <= fruits);
    // Without fruits, or below the first level for power, nothing is made and the player can close
    // the screen at once.
    const bool making = fruits >= 1 && isMakingUnlocked();
    setMemberVisible("btnClose", !making);
    iPlayAnim(making ? "in" : "static");
    if (making)
        startMaking();
}

// The timer and the listener both call into this object, so they have to end with the screen.
void LyPower::onExit() {
    Dialog::onExit();
    unschedule(keyTimer);
    events()->removeEventListener(refreshListener_.get());
    game::_lyPowerEnter = false;
}

// Makes the fruits match the missing lives: with two lives missing and three fruits stored, the
// stored number is updated to 2. With full lives the stored number stays. The result is capped, as
// there are no more sprites than that.
int LyPower::countFruits() {
    PlayerData* const player = PlayerData::getInstance();
    const int missing = PlayerData::maxLife - player->getLife();
    if (missing > 0 && isMakingUnlocked() && std::min(player->getPowerFruitNum(), fruitCount) != missing)
        player->updatePowerFruitNum(missing);
    return std::min(player->getPowerFruitNum(), fruitCount);
}

void LyPower::onClose() {
    // The event goes out before the removal, which may destroy this object.
    if (finished_ && callbackFlag_)
        events()->dispatchCustomEvent(EVENT_START_UNLOCK_LEVEL);
    removeFromParent();
}

// ---- The progress bar

void LyPower::startMaking() {
    // The listener and the step counts have to be in place before startScheduleUpdateTime(), which
    // sends a refresh at once. A remaining count below 1 at that moment would be taken as the end
    // of making.
    refreshListener_ =
        events()->addCustomEventListener(eventRefresh, this, [this](engine::EventCustom*) { refreshUI(); });
    remainingSteps_ = totalSteps_ = makingSeconds;
    startScheduleUpdateTime();
    powerMakeStart();
}

void LyPower::startScheduleUpdateTime() {
    events()->dispatchCustomEvent(eventRefresh);
    schedule([this](float) { updateTime(); }, 1, keyTimer);
}

void LyPower::updateTime() {
    // The last tick stops the timer first, and its event then makes refreshUI() finish the making.
    if (--remainingSteps_ < 1)
        unschedule(keyTimer);
    events()->dispatchCustomEvent(eventRefresh);
}

void LyPower::refreshUI() {
    if (remainingSteps_ < 1) {
        powerMakeFinish();
    } else if (!finished_) {
        updateProgress();
    }
}

void LyPower::updateProgress() {
    if (!progressBar_ || totalSteps_ == 0)
        return;
    // The added 1 aims the bar one step ahead, because it takes a second to get there. With 4
    // steps the targets are 25, 50, 75 and 100, set at 0, 1, 2 and 3 seconds, so the bar is full
    // just as the fourth tick ends the making.
    const int percent = std::min((totalSteps_ - remainingSteps_ + 1) * 100 / totalSteps_, 100);
    progressBar_->stopAllActions();
    progressBar_->runAction(engine::ProgressFromTo::create(1, shownPercent_, static_cast<float>(percent)));
    // The next stretch starts from here, so the bar moves on without a jump.
    shownPercent_ = static_cast<float>(percent);
}

// ---- The flights

void LyPower::powerMakeStart() {
    finished_ = false;
    engine::RefVector<engine::FiniteTimeAction> steps;
    const int fruits = std::min(PlayerData::getInstance()->getPowerFruitNum(), fruitCount);
    for (int number = 1; number <= fruits; number++) {
        if (const engine::RefPtr fruit(getSprite(fruitName(number))); fruit) {
            // The fruits leave 0.3 s apart while each flight lasts 1.3 s, so several are in the
            // air together. The captured reference keeps the sprite alive until its turn.
            steps.pushBack(CallFunc::create([=, this] { bezierFly(fruit.get(), number); }));
            steps.pushBack(DelayTime::create(secondsBetweenFruits));
        }
    }
    // The sequence is run only if at least one fruit sprite was found.
    if (!steps.empty())
        runAction(Sequence::create(steps));
    setMemberVisible("guideNodeSpeed", false);
    setMemberVisible("guideNodeClose", false);
}

void LyPower::bezierFly(Sprite* fruit, int number) {
    // Actions move a node in its parent's space, so both targets are converted from world
    // positions.
    const Vec2 above =
        fruit->getParent()->convertToNodeSpace(getWorldPosition(fruitTargetName(number).c_str()));
    const Vec2 inside = fruit->getParent()->convertToNodeSpace(getWorldPosition("fruitTargetPos"));
    const auto placeBox = [this](int zOrder) {
        return CallFunc::create([this, zOrder] {
            if (Node* const box = getByName("boxNode"))
                box->setLocalZOrder(zOrder);
        });
    };
    constexpr int behindFruit = 0;
    constexpr int beforeFruit = 6;
    // The fruit glides over the box in 0.9 s, drops straight down in 0.3 s and shrinks away in 0.1
    // s. The box's order is raised between glide and drop so that the fruit sinks behind it. A
    // jump of height 0 is a straight line, and the drop keeps its own x and takes only the height
    // from fruitTargetPos.
    fruit->runAction(Sequence::create(
        {placeBox(behindFruit),
         Spawn::create(
             {engine::EaseInOut::create(JumpTo::create(0.9f, above, 0, 1), 5), ScaleTo::create(0.9f, 0.8f)}),
         placeBox(beforeFruit), EaseIn::create(JumpTo::create(0.3f, {above.x, inside.y}, 0, 1), 3),
         ScaleTo::create(0.1f, 0), CallFunc::create(playLifeSound)}));
}

void LyPower::powerMakeFinish() {
    finished_ = true;
    iPlayAnim("static");
    setMemberVisible("guideNodeSpeed", false);
    Node* const power = getByName("powerBornNode");
    // Without the node there is no flight to wait for, so the lives are filled immediately.
    if (!power) {
        refillLives();
        return;
    }
    const Vec2 target = power->getParent()->convertToNodeSpace(getWorldPosition("powerTargetPos"));
    // The two scalings add up to 1.5 s, the length of the jump they run beside. With the delay,
    // the lives are filled 2.1 s after the making ends.
    auto* const swell = Sequence::create({ScaleTo::create(1.3f, 1.7f), ScaleTo::create(0.2f, 0.8f)});
    power->runAction(
        Sequence::create({DelayTime::create(powerDelay),
                          Spawn::create({EaseIn::create(JumpTo::create(1.5f, target, 100, 1), 3), swell}),
                          CallFunc::create([this] { refillLives(); })}));
}

void LyPower::refillLives() {
    playLifeSound();
    setMemberVisible("powerBornNode", false);
    setMemberText("lbPowerNum", std::to_string(PlayerData::maxLife));
    // The lives are filled as the fruits are cleared. If lives were still missing, countFruits()
    // would bring the fruits back the next time the screen opens.
    PlayerData::getInstance()->addLifeToFull();
    PlayerData::getInstance()->updatePowerFruitNum(0);
    if (Node* const guide = getByName("guideNodeClose")) {
        // The guide is shown even if the hand cannot be loaded.
        if (QCoreLayer* const hand = QCoreLayer::Layer("IG_Hand.lumora"))
            guide->addChild(hand);
        guide->setVisible(true);
    }
    setMemberVisible("btnClose", true);
}
