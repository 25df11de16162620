/*
 * Runs the bar with the two booster buttons. A press that passes canPress() selects or unselects a
 * booster, or draws the level's gift and opens its dialog. CtlToolsEfx holds the boosters and the
 * selection, while offered_ tells which buttons may be used; showBooster() brings offered_ and the
 * pictures up to date, and enableButtons() then applies it to the controls. Selecting moves the
 * button onto the level screen and sets the board to aiming, and both unselecting and a finished
 * use reverse this.
 */
#include "Classes/UI/GameTools/IG_GameTools.h"

#include <string_view>
#include <utility>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/GameTools/Boosters.h"
#include "Classes/UI/GameTools/IG_BoostCandyEfx.h"
#include "Classes/UI/GameTools/LyBoostColorShow.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlCandyMerge.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/ui/Control.h"

using namespace engine;

namespace {

constexpr SelectToolType inLevel = SelectToolType::InLevel;
constexpr SelectToolType preLevel = SelectToolType::PreLevel;

/// The members that make up a button.
struct ButtonMembers {
    /// The parent of the others.
    const char* holder;
    // What the player presses. Its position is also where the booster's icon goes.
    const char* control;
    /// Shown in place of a booster.
    const char* emptyPicture;
    const char* count;
    const char* countPicture;
};

/// By SelectToolType.
constexpr ButtonMembers buttonMembers[] = {
    {"inToolNode", "inToolBtn", "inToolBj", "lbInToolNum", "inToolLbBj"},
    {"outToolNode", "outToolBtn", "outToolBj", "lbOutToolNum", "outToolLbBj"},
};

// Lets showBooster() find the icon that it has to replace.
constexpr int iconTag = 88;
constexpr float iconScale = 0.3f;
// From bottom to top: the icon at 5, the count's picture at 6, the picture of an empty place at 7.
constexpr int iconZOrder = 5;
constexpr int countZOrder = 6;
// The picture of an empty place has its own badge, which covers the count.
constexpr int emptyZOrder = 7;
// On the level screen.
constexpr int selectedZOrder = 999;
constexpr int giftDialogZOrder = 9999;

// SelectToolType::None must not be used as an index: it gives 2, one past the end of
// buttonMembers.
constexpr size_t indexOf(SelectToolType bar) {
    return static_cast<size_t>(bar);
}

CtlToolsEfx& tools() {
    return *CtlToolsEfx::getInstance();
}

// Decides both whether a press counts and whether the hint may start after the pre-level booster
// has landed.
bool isBoardWaitingForPlayer() {
    return CtlGameInput::getInstance()->canInput() && CtlGridMap::getInstance()->isGridMapStable() &&
           game::_IG_TileMap->getState() != BoardView::State::NotReady &&
           // A tap and a loss both take effect only in the board's next frame.
           CtlCandyMerge::getInstance()->getMergeStatus() != MergeStatus::Accepted &&
           CtlMoveLimit::getInstance()->getMoveLimit() > 0;
}

}  // namespace

IG_GameTools* IG_GameTools::Layer() {
    return dynamic_cast<IG_GameTools*>(
        read("IG_GameToolsTest.lumora", {{"IG_GameTools", adopt(new IG_GameToolsLoader())},
                                         {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                         {"QCoreBtn", adopt(new QCoreBtnLoader())}}));
}

IG_GameTools::IG_GameTools() {
    // CtlToolsEfx reaches the bar through this pointer when a use is finished.
    game::ig_GameTools = this;
}

lumora::ControlSelector IG_GameTools::onResolveORVCCControlSelector(RefCounted* target, const char* name) {
    // For any other target the name becomes empty and matches neither handler.
    const std::string_view selector = target == this ? name : "";
    if (selector == "onInToolBtnClick")
        return static_cast<lumora::ControlSelector>(&IG_GameTools::onInToolBtnClick);
    if (selector == "onOutToolBtnClick")
        return static_cast<lumora::ControlSelector>(&IG_GameTools::onOutToolBtnClick);
    return nullptr;
}

void IG_GameTools::onEnter() {
    QCoreLayer::onEnter();
    const bool hasGift = game::_lvId >= inGiftLevel;
    setMemberVisible("inToolAnimNode", hasGift);
    setMemberVisible("inToolBj", !hasGift);
    setMemberVisible("inToolLbBj", !hasGift);
    // The in-level button is offered before there is a booster, because pressing it is what draws
    // the gift. The pre-level one waits for showBooster().
    offered_ = {hasGift, false};
    enableButtons();
}

// A tool that has fired must not outlive the board, even if something still retains the bar.
void IG_GameTools::onExit() {
    QCoreLayer::onExit();
    tools().init();
}

void IG_GameTools::doQuitAction() {
    constexpr float fadeSeconds = 0.55f;
    // This ends a touch in progress and leaves the booster selected, so that the test below
    // unselects it. A piece held between two touches is put back by unselect(). A tool that has
    // fired is affected by neither.
    tools().cancelToolUsing();
    if (tools().getToolState() == ToolState::Selected || tools().getToolState() == ToolState::Holding)
        unselect();
    // Must be set before enableButtons(), which reads it. It also keeps the delayed call from
    // unselect() from enabling the buttons again.
    quitting_ = true;
    enableButtons();
    // Without this the fade would not reach the pictures and buttons, which are children of the
    // bar.
    setCascadeOpacityEnabled(true);
    runAction(FadeOut::create(fadeSeconds));
}

// ---- Presses

void IG_GameTools::onInToolBtnClick(RefCounted* /*sender*/, int /*event*/) {
    press(inLevel);
}

void IG_GameTools::onOutToolBtnClick(RefCounted* /*sender*/, int /*event*/) {
    press(preLevel);
}

// The same button selects and unselects. The pre-level button does nothing without a booster, as
// only the in-level one can draw a gift.
void IG_GameTools::press(SelectToolType bar) {
    if (!canPress(bar))
        return;
    if (tools().getSelectedBar() == bar)
        unselect();
    else if (tools().getRecord(bar))
        select(bar);
    else if (bar == inLevel)
        randonInTools();
}

// A finger that is already on a button still presses it after a dialog has covered the button.
bool IG_GameTools::canPress(SelectToolType bar) const {
    const SelectToolType selected = tools().getSelectedBar();
    // Only one booster can be selected at a time: while the in-level one is, a press on the
    // pre-level button is refused.
    const bool available = offered_[indexOf(bar)] && (selected == bar || selected == SelectToolType::None);
    // A tutorial needs its pieces where the level has put them.
    return available && !LyGame::getRunning()->hasDialog() && !game::_tutorial &&
           tools().getToolState() != ToolState::Touching && isBoardWaitingForPlayer();
}

void IG_GameTools::select(SelectToolType bar) {
    game::_IG_TileMap->changeState(BoardView::State::AimingBooster);
    tools().setToolState(ToolState::Selected, bar);
    enableButtons(bar);
    switchToolSelectAnim(bar, ToolState::Selected);
    game::_lyGame->iPlayAnim("boost in");
}

void IG_GameTools::unselect() {
    game::_IG_TileMap->changeState(BoardView::State::Playing);
    // The bar must be read before the state becomes Idle, which clears the selection.
    switchToolSelectAnim(tools().getSelectedBar(), ToolState::Idle);
    tools().setToolState(ToolState::Idle);
    // The other button is enabled only when this timeline has ended.
    game::_lyGame->iPlayAnim("boost out");
    // The booster may have been selected again by then.
    scheduleOnce([this](float) { enableButtons(tools().getSelectedBar()); },
                 game::_lyGame->iAnimTime("boost out"), "boost out anim");
}

// Runs after the use has been spent but while the selection still stands, so the right button
// shows the new count or its empty picture.
void IG_GameTools::onToolsUsedFinish() {
    const SelectToolType bar = tools().getSelectedBar();
    switchToolSelectAnim(bar, ToolState::Idle);
    showBooster(bar);
    enableButtons();
}

void IG_GameTools::switchToolSelectAnim(SelectToolType bar, ToolState state) {
    const bool lift = state == ToolState::Selected;
    QQplaySoundEffect(lift ? "sound_boost_select.mp3" : "sound_boost_unSelect.mp3");
    const char* const member = buttonMembers[indexOf(bar)].holder;
    // The strong pointer keeps the button alive between leaving one parent and joining the other.
    const RefPtr<Node> holder = getMember<Node>(member);
    if (!holder)
        return;
    Node* const parent = lift ? static_cast<Node*>(game::_lyGame.get()) : this;
    // Converting the place on screen into the new parent's coordinates keeps the button from
    // jumping. This must happen before it leaves its old parent.
    const Vec2 position = parent->convertToNodeSpace(getWorldPosition(member));
    holder->removeFromParentAndCleanup(false);
    holder->setPosition(position);
    parent->addChild(holder.get(), selectedZOrder);
}

// ---- The level's gift

void IG_GameTools::randonInTools() {
    const s_boost_cfg gift = drawBoosterGift(DEFAULT_BOOST_GIFTBAG);
    // Stored before the dialog opens, so the player has the gift even if the dialog's scene cannot
    // be read.
    tools().setGameInToolData(gift);

    giftDialog_ = LyBoostColorShow::Layer();
    if (!giftDialog_) {
        confirmInToolCallBack();
        return;
    }
    CtlCandyIdel::getInstance()->stopTip();
    // Hints stay off until closeGiftDialog() enables them again.
    CtlCandyIdel::getInstance()->setTipEnable(false);
    giftDialog_->setBoostType(gift.type);
    giftDialog_->registerCallBack([this] {
        closeGiftDialog();
        CtlCandyIdel::getInstance()->startTip();
    });
    game::_lyGame->addChild(giftDialog_.get(), giftDialogZOrder, dialogTag);
}

void IG_GameTools::closeGiftDialog() {
    if (!giftDialog_)
        return;
    confirmInToolCallBack();
    // The member is cleared before the removal, so a further call stops at the test above.
    std::exchange(giftDialog_, nullptr)->removeFromParent();
    CtlCandyIdel::getInstance()->setTipEnable(true);
}

void IG_GameTools::confirmInToolCallBack() {
    if (Node* const wrapping = getMember<Node>("inToolAnimNode"))
        wrapping->removeFromParent();
    showBooster(inLevel);
}

// ---- The pre-level booster

void IG_GameTools::showOutTools() {
    constexpr float flightSeconds = 1.5f;
    constexpr float flightHeight = 100;
    constexpr float easeRate = 3;
    // Set even if there is no booster yet, so that showLateOutTool() can present one that arrives
    // later.
    outToolsShown_ = true;
    if (!tools().getRecord(preLevel))
        return;
    CtlCandyIdel::getInstance()->stopTip();
    IG_BoostCandyEfx* const flier = IG_BoostCandyEfx::Layer();
    if (!flier) {
        // Without the effect the booster lands at once, so that the button and the board's updates
        // do not depend on it.
        onOutToolLanded();
        return;
    }
    // Turns the in-level button off for the flight. The pre-level one stays off too as long as it
    // is not offered.
    enableButtons(preLevel);

    Node* const layer = game::_lyGame->getLyEfx();
    const Size window = Director::getInstance()->getWinSize();
    // The flight starts at half the window's width and two thirds of its height, so at (300, 600)
    // in a window of 600 x 900.
    flier->setPosition(layer->convertToNodeSpace({window.width / 2, window.height * 2 / 3}));
    layer->addChild(flier);
    const Vec2 target = layer->convertToNodeSpace(getWorldPosition("outToolBtn"));
    // The effect layer owns the flier, which may therefore outlive the bar.
    const auto land = [self = WeakPtr(this)] {
        if (self)
            self->onOutToolLanded();
    };
    flier->runAction(
        Sequence::create({EaseIn::create(JumpTo::create(flightSeconds, target, flightHeight, 1), easeRate),
                          CallFunc::create(land), RemoveSelf::create()}));
}

void IG_GameTools::showLateOutTool() {
    // If the regular presentation is still to come, it will find the booster by itself.
    if (outToolsShown_ && !quitting_)
        showOutTools();
}

void IG_GameTools::onOutToolLanded() {
    showBooster(preLevel);
    // If a booster is selected when a late one lands, only the selected one's button is enabled.
    enableButtons(tools().getSelectedBar());
    LyGame::getRunning()->getTilemap()->startUpdate();
    // The board has been playable during the flight. A tutorial has hints of its own.
    if (isBoardWaitingForPlayer() && !game::_tutorial)
        CtlCandyIdel::getInstance()->startTip();
}

// ---- Looks

void IG_GameTools::showBooster(SelectToolType bar) {
    const ButtonMembers& members = buttonMembers[indexOf(bar)];
    const s_boost_cfg* const record = tools().getRecord(bar);
    // enableButtons() reads this, so it has to be called after this method for a change to reach
    // the control.
    offered_[indexOf(bar)] = record != nullptr;
    if (Node* const picture = getMember<Node>(members.emptyPicture)) {
        picture->setVisible(!record);
        picture->setLocalZOrder(emptyZOrder);
    }
    setMemberText(members.count, std::to_string(record ? record->count : 0));
    if (Node* const picture = getMember<Node>(members.countPicture)) {
        picture->setVisible(true);
        picture->setLocalZOrder(countZOrder);
    }

    Node* const holder = getMember<Node>(members.holder);
    // Removing the old icon first keeps icons from piling up, as this runs again after each use.
    if (Node* const oldIcon = holder ? holder->getChildByTag(iconTag) : nullptr)
        oldIcon->removeFromParent();
    // The icon is also null if the holder is missing or the type is unknown; the button then shows
    // none.
    if (Node* const icon = record ? addBoosterIcon(holder, record->type) : nullptr) {
        // Going through the position on screen works both on the bar and while the button is
        // lifted.
        icon->setPosition(holder->convertToNodeSpace(getWorldPosition(members.control)));
        icon->setScale(iconScale);
        icon->setLocalZOrder(iconZOrder);
        icon->setTag(iconTag);
    }
}

void IG_GameTools::enableButtons(SelectToolType selected) {
    for (const SelectToolType bar : {inLevel, preLevel}) {
        // With no selection both buttons qualify. With the in-level booster selected, the
        // pre-level button is disabled even if it is offered.
        const bool wanted = selected == bar || selected == SelectToolType::None;
        if (auto* const control = getMember<Control>(buttonMembers[indexOf(bar)].control))
            control->setEnabled(wanted && offered_[indexOf(bar)] && !quitting_);
    }
}
