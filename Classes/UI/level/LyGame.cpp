/*
 * Builds the level screen in stages and ties the board, the win condition, the score and the
 * effect layers together. The constructor publishes the screen in game::_lyGame, onNodeLoaded()
 * fills the effect layers and reports the start, and onEnter() lets the board build the level
 * before goals and labels are filled from it. Dialogs and the looks of further pieces are loaded
 * ahead and held in members. In between, the methods for moves, stars and shakes change labels and
 * positions, with homePosition_ as the point that the shakes return to. onExit() shuts the
 * controllers down and settles whether the level counts as quit.
 */
#include "Classes/UI/level/LyGame.h"

#include <algorithm>
#include <span>
#include <utility>

#include <nlohmann/json.hpp>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylLoading.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/dialogs/LyConfirm.h"
#include "Classes/UI/dialogs/LySettings.h"
#include "Classes/UI/dialogs/ReviveOffer.h"
#include "Classes/UI/level/LyGameTip.h"
#include "Classes/UI/map/MapLayout.h"
#include "Classes/UI/tutorial/TutorialNode.h"
#include "Classes/board/CellGoal.h"
#include "Classes/board/CtlGameScore.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/effects/visual/shaders/CaptureNode.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "Classes/pieces/FigureCandy.h"
#include "Classes/pieces/GameCandyFactory.h"
#include "Classes/pieces/SceneCandy.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/label/Label.h"
#include "engine/scene/Scene.h"
#include "engine/sprite/Sprite.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

using namespace engine;

namespace {

// onNodeLoaded() pairs these names with effectLayers_ by position, so moving a name changes which
// layer a slot holds, and each slot needs a name here.
constexpr const char* effectLayerNames[] = {
    "lyEfxParticleBehind",
    "lyEfxCollectBehind",
    "lyEfxBehind",
    "lyEfxAOBehind",
    "lyEfxOOBehind",
    "lyScore",
    "lyEfx",
    "lyEfxTools",
    "lyEfxOOFront",
    "lyEfxAOFront",
    "lyEfxFront",
    "lyEfxParticleFront",
    "lyEfxCollectFront",
};

/// The tip is a child of this layer itself, and lies above the board and its effects.
constexpr int tipZOrder = 2;

// The z orders of the board and of what lies around it, all children of the same safe area.
constexpr int boardZOrder = 1;
constexpr int effectsZOrder = 26;
// Normally the effects at 26 lie above the board at 1 and the members at 8 to 12. While lit, the
// board at 20 covers those members, and the effects at 23 still lie above the board.
constexpr int litBoardZOrder = 20;
constexpr int litEffectsZOrder = 23;
constexpr std::pair<const char*, int> memberZOrders[] = {
    {"btnSetting", 8}, {"boostoutAnimNd", 11}, {"moveLeftParentNd", 12}};

constexpr int fewMoves = 10;
/// With so few moves left a missing video for the revive offer is loaded, since one expires in a long break.
constexpr int lastMoves = 5;
constexpr Color3B fewMovesColor{255, 0, 0};
constexpr Color3B wonMovesColor{255, 255, 255};
/// How far the moves label moves to the left for each digit.
constexpr float shiftPerDigit = 5;

// The positions of a shake, as offsets from the node's home, one for each 1/30 s.
constexpr float shakeStepSeconds = 1.0f / 30;
// Each shake ends at {0, 0}. These 4 steps take about 0.13 s, the 9 of the medium one 0.3 s, and
// the 14 of the big and the straight ones about 0.47 s. Two equal offsets in a row hold the node
// still for a step.
constexpr Vec2 smallShake[] = {{0, -4}, {-4, -4}, {4, 4}, {0, 0}};
constexpr Vec2 mediumShake[] = {{0, -5}, {-5, -5}, {-5, -5}, {2.5, 5}, {-5, 0},
                                {5, -5}, {-5, -5}, {0, -5},  {0, 0}};
constexpr Vec2 bigShake[] = {{0, -7.5},    {-7.5, -7.5}, {-15, -15}, {-15, -15},  {7.5, 7.5},
                             {15, 15},     {-7.5, 7.5},  {-15, 0},   {7.5, -7.5}, {15, -15},
                             {-7.5, -7.5}, {-15, -15},   {0, -15},   {0, 0}};
constexpr float straightShake[] = {-7.5, -7.5, -15, -15, 7.5, 15, 7.5, 0, -7.5, -15, 7.5, 15, 7.5, 0};

std::vector<Vec2> shakeAlong(const Vec2& axis) {
    std::vector<Vec2> offsets;
    for (const float offset : straightShake)
        offsets.push_back(axis * offset);
    return offsets;
}

void runAndReturnHome(Node* node, Vec2 home, FiniteTimeAction* motion) {
    // Setting the position outright at the end removes any remainder that the motion leaves. The
    // callback is part of an action of the node itself, which is why it can hold a plain pointer
    // to it.
    node->runAction(Sequence::create({motion, CallFunc::create([node, home] { node->setPosition(home); })}));
}

/// Moves the node through the offsets. `shaking`, unless it is null, is set for that time.
void shake(Node* node, Vec2 home, std::span<const Vec2> offsets, bool* shaking) {
    RefVector<FiniteTimeAction> steps;
    // The targets are counted from home, not from the current position, so a shake that starts
    // during another one does not add to its offset.
    for (const Vec2& offset : offsets)
        steps.pushBack(MoveTo::create(shakeStepSeconds, home + offset));
    if (shaking) {
        *shaking = true;
        steps.pushBack(CallFunc::create([shaking] { *shaking = false; }));
    }
    runAndReturnHome(node, home, Sequence::create(steps));
}

}  // namespace

void LyGame::backToMap() {
    backToMapAndRetry(0);
}

void LyGame::backToMapAndRetry(int level) {
    if (WylLoading* const loading = WylLoading::show(ResLoadType::Map)) {
        loading->setCleanCache(true);
        loading->setOpenId(level);
    }
}

int LyGame::getBackgroundNumber(int level) {
    static constexpr int backgroundOfKind[] = {1, 1, 1, 2, 2, 3, 3, 3, 3, 4, 4, 4, 4, 4};
    // The last level of a cycle of pages already has the background of the next level.
    if (level % map_layout::levelsPerCycle() == 0)
        level++;
    // kindOfPage() must give 0 to 13, the range of the table. Kind 4, for instance, gives picture
    // 2.
    return backgroundOfKind[map_layout::kindOfPage(map_layout::pageOfLevel(level))];
}

LyGame* LyGame::getRunning() {
    return static_cast<LyGame*>(game::_lyGame.get());
}

// ---- Loading, entering and leaving

LyGame::LyGame() {
    game::_lyGame = this;
}

void LyGame::onNodeLoaded(Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    for (size_t i = 0; i < effectLayers_.size(); i++) {
        effectLayers_[i] = getMember<Node>(effectLayerNames[i]);
        // A layer that the scene lacks is replaced by an empty node, so later code finds a node in
        // each slot.
        if (!effectLayers_[i]) {
            effectLayers_[i] = Node::create();
            addChild(effectLayers_[i].get());
        }
    }
    showBackground();
    if (auto* const button = getMember<QCoreBtn>("btnSetting"))
        button->_cbOnClick = [this](QCoreBtn* pressed, int) { onSettings(pressed); };

    PlayerData* const player = PlayerData::getInstance();
    if (!game::_powerSystemEnable)
        player->reduceLife(1);
    engine::log("Game: start of level %d in set %d", game::_lvId, game::_levelType);
    TorvexLevelStatistics::getInstance()->levelStart_statistics(game::_levelType, game::_lvId);
    player->updateTotalGameTimes();

    if (IG_TileMap* const map = getTilemap()) {
        captureNode_ = CaptureNode::create();
        captureNode_->initWithSize();
        captureNode_->setTarget(map);
    }
}

void LyGame::showBackground() {
    if (auto* const picture = getMember<Sprite>("bgSprite")) {
        const int number = getBackgroundNumber(CtlLevelData::getInstance()->getLvId());
        picture->initWithFile("bg_ig_" + std::to_string(number) + ".jpg");
        picture->setAnchorPoint({0.5f, 0});
    }
    if (Node* const frame = getMember<Node>("imgBg"))
        SmartScaleHeightNodeAds(frame, {768, 1136});
}

void LyGame::onEnter() {
    // The board enters here, and builds the level.
    QCoreLayer::onEnter();
    game::_loseCountInLevel = 0;
    // The home position is read on entering, before a shake can move the screen, since the shakes
    // set absolute positions around it.
    homePosition_ = getPosition();
    arrangeLayers();

    CtlWinCondition::getInstance()->init();
    CtlGameScore::getInstance()->init();
    CtlGamePool::getInstance()->initWithLevelSpec();
    CellGoal::showLevelGoals(*this, "ptPassCondition", "nd_order", true);
    setMemberText("lbLevel", std::to_string(game::_lvId));
    setMemberText("lbMoveLimit", std::to_string(CtlMoveLimit::getInstance()->getMoveLimit()));

    getTilemap()->initDropRoad();
    addChild(LyGameTip::Layer(), tipZOrder);
    // Loading comes before startUpdate(), so it holds up the start rather than a board that is
    // already running.
    loadWhatComesLater();
    // The pieces of a drop level would fall before there is a board.
    if (!CtlLevelData::getInstance()->isDropLevel())
        getTilemap()->startUpdate();
}

void LyGame::loadWhatComesLater() {
    winDialog_ = LyGameWin::load();
    loseDialog_ = LyGameLose::load();
    layOutTexts(winDialog_.get());
    layOutTexts(loseDialog_.get());
    if (TutorialNode::containGuide(game::_lvId))
        TutorialNode::preload();

    laterLooks_.clear();
    settings_ = LySettings::Layer();
    for (Node* const dialog : std::initializer_list<Node*>{settings_.get(), LyConfirm::Layer()}) {
        if (!dialog)
            continue;
        layOutTexts(dialog);
        // The settings dialog is kept here as well as in settings_, so it stays loaded after
        // onSettings() has handed it out and the player has closed it.
        laterLooks_.pushBack(dialog);
    }
    const CtlLevelData& level = *CtlLevelData::getInstance();
    for (const auto& [index, rule] : level.getAllRules()) {
        for (const s_drop_candy_mes& piece : rule)
            loadPiece(piece.type, piece.color, piece.data);
    }
    for (const LevelPiece& piece : level.getHat())
        loadPiece(piece.type, piece.color, piece.data);
}

void LyGame::loadPiece(CANDY_TYPE type, CANDY_COLOR color, int data) {
    GameCandy* const piece = GameCandyFactory::newCandy(type, color);
    const bool hasFiles = dynamic_cast<FigureCandy*>(piece) || dynamic_cast<SceneCandy*>(piece);
    // A null piece fails both casts above, so it ends here too, before it is used.
    if (!hasFiles || GameCandyFactory::getPart(type, data).side != 1)
        return;
    piece->candyInit(board::noCell, type, color, data, CANDY_FAKE_COPY);
    // The children are kept rather than the piece: laterLooks_ holds a reference to each, while
    // the piece belongs to no cell and has done its work once they exist.
    for (Node* const look : piece->getChildren())
        laterLooks_.pushBack(look);
}

void LyGame::arrangeLayers() {
    for (const RefPtr<Node>& layer : effectLayers_)
        IG_TileMap::fitToBoard(layer.get());
    for (const auto& [name, zOrder] : memberZOrders) {
        if (Node* const member = getMember<Node>(name))
            member->setLocalZOrder(zOrder);
    }
    stackBoard(boardZOrder, effectsZOrder);
}

void LyGame::onExit() {
    QCoreLayer::onExit();
    CtlWinCondition::getInstance()->exit();
    CtlGameScore::getInstance()->exit();
    game::_lyGame = nullptr;
    // The player may have left while the win was being celebrated.
    reportWin();
    // This check must follow reportWin(), or a level whose win was still being celebrated could be
    // counted as quit.
    if (TorvexLevelStatistics::getInstance()->isPlaying())
        recordQuit();
}

void LyGame::recordQuit() {
    engine::log("Game: quit level %d in set %d, drop rate %d", game::_lvId, game::_levelType,
                getDropRatePercent());
    TorvexLevelStatistics::getInstance()->levelQuit_statistics(game::_levelType, game::_lvId, 0,
                                                               getDropRatePercent(), "", {});
}

// ---- The board and the boosters

IG_TileMap* LyGame::getTilemap() const {
    return getMember<IG_TileMap>("tilemap");
}

// Lit and normal are both fixed z orders, so a repeated call changes nothing and no earlier order
// has to be remembered.
void LyGame::lightTileMapForBoost() {
    stackBoard(litBoardZOrder, litEffectsZOrder);
}

void LyGame::returnTileMapForBoost() {
    stackBoard(boardZOrder, effectsZOrder);
}

void LyGame::stackBoard(int boardZ, int effectsZ) {
    // The capture node holds the board, and has its place beside the effects.
    if (captureNode_)
        captureNode_->setLocalZOrder(boardZ);
    if (Node* const effects = getMember<Node>("candyEfxNd"))
        effects->setLocalZOrder(effectsZ);
}

void LyGame::onBoardAtRest() {
    if (game::_tutorial)
        game::_tutorial->step();
}

void LyGame::quitGameTools() {
    if (game::ig_GameTools)
        game::ig_GameTools->doQuitAction();
}

// ---- Settings

void LyGame::enableSetting(bool enabled) {
    settingsEnabled_ = enabled;
    if (enabled)
        return;
    // The board runs on under the dialogs. Left open, they would hide the result of the level, offer to give
    // up a win, and outlive the level.
    if (game::ig_GameTools)
        game::ig_GameTools->closeGiftDialog();
    Node* const scene = Director::getInstance()->getRunningScene();
    // onSettings() adds its dialog to this screen's parent, while other dialogs with the tag may
    // be children of the scene. The parent is null when the screen is not in a scene.
    for (Node* const parent : {getParent(), scene}) {
        if (Node* const dialog = parent ? parent->getChildByTag(dialogTag) : nullptr)
            dialog->removeFromParent();
    }
}

bool LyGame::hasDialog() const {
    const Node* const scene = Director::getInstance()->getRunningScene();
    return getChildByTag(dialogTag) || getParent()->getChildByTag(dialogTag) ||
           scene->getChildByTag(dialogTag);
}

void LyGame::onSettings(QCoreBtn* button) {
    button->ResetButton();
    if (!settingsEnabled_ || hasDialog())
        return;
    // The first press takes the dialog that was loaded in advance and leaves settings_ null, so
    // later presses load a new one. The local reference keeps the dialog alive until the parent
    // has taken it.
    const RefPtr<Node> waiting = std::exchange(settings_, nullptr);
    if (Node* const dialog = waiting ? waiting.get() : LySettings::Layer())
        getParent()->addChild(dialog, 0, dialogTag);
}

// ---- Goals, moves and score

CellGoal* LyGame::getCellGoal(int index) const {
    // The index counts from 0 and the names from 1, so index 0 finds ptPassCondition1. The result
    // is null if the member is missing or of another type.
    return dynamic_cast<CellGoal*>(getByName("ptPassCondition" + std::to_string(index + 1)));
}

void LyGame::updateMove() {
    Label* const label = getLabel("lbMoveLimit");
    if (!label)
        return;
    const int moves = CtlMoveLimit::getInstance()->getMoveLimit();
    // videoRequested_ takes the result of loadVideo(), so a request that returns false is tried
    // again at a later update, and one that returns true is the last.
    const bool won = CtlWinCondition::getInstance()->isGameWin();
    // Once the level is lost, there is no time left to load one.
    if (moves <= lastMoves && !won && !videoRequested_ && allowsRevive())
        videoRequested_ = ReviveOffer::loadVideo();
    if (moves <= fewMoves && !won)
        label->setColor(fewMovesColor);
    else if (moves > fewMoves && won && label->getColor() == fewMovesColor)
        label->setColor(wonMovesColor);

    const std::string text = std::to_string(moves);
    // The old text is measured before it is replaced. From 10 to 9 one digit is lost and the label
    // moves 5 to the right. From 9 to 12 the difference is -1, which the signed ssize() allows,
    // and it moves 5 to the left.
    const auto lostDigits = static_cast<float>(std::ssize(label->getString()) - std::ssize(text));
    label->setPositionX(label->getPositionX() + shiftPerDigit * lostDigits);
    label->setString(text);
}

void LyGame::playMoveLeftAnim(const char* timeline) {
    Node* const parent = getMember<Node>("moveLeftNd");
    QCoreLayer* const warning = QCoreLayer::Layer("IG_MoveLeft.lumora");
    if (!parent || !warning)
        return;
    parent->addChild(warning);
    warning->iPlayAnimOnce(timeline);
}

void LyGame::showStepLbEfx() {
    Label* const label = getLabel("lbMoveLimit");
    // A missing label makes the echo null as well, so the one check below covers both.
    QCoreLayer* const echo = label ? QCoreLayer::Layer("IG_game1.lumora") : nullptr;
    if (!echo)
        return;
    echo->setPosition(label->getPosition());
    label->getParent()->addChild(echo);
    echo->iPlayAnimOnce("move");
    echo->setMemberText("lbMoveLimit", std::to_string(CtlMoveLimit::getInstance()->getMoveLimit()));
}

void LyGame::onStarReach(int star) {
    if (QCoreLayer* const layer = getCoreLayer("gameStar" + std::to_string(star)))
        layer->iPlayAnim("enable");
}

// ---- Shakes

void LyGame::nodeShakeSmall(Node* node, Vec2 home, bool* shaking) {
    shake(node, home, smallShake, shaking);
}

void LyGame::nodeShake(Node* node, Vec2 home, const bool* shaking) {
    // The flag is read but not set, as shake() gets a null for it, so another shake can start
    // while this one runs.
    if (!*shaking)
        shake(node, home, mediumShake, nullptr);
}

void LyGame::nodeShakeBig(Node* node, Vec2 home, bool* shaking) {
    if (!*shaking)
        shake(node, home, bigShake, shaking);
}

void LyGame::nodeShakeV(Node* node, Vec2 home, bool* shaking) {
    if (!*shaking)
        shake(node, home, shakeAlong({0, 1}), shaking);
}

void LyGame::nodeShakeH(Node* node, Vec2 home, bool* shaking) {
    if (!*shaking)
        shake(node, home, shakeAlong({1, 0}), shaking);
}

void LyGame::shakeWith(FiniteTimeAction* shake) {
    // The given motion starts whatever shaking_ says, and leaves the flag as it is. It may end
    // anywhere, since the screen is put back home afterwards.
    runAndReturnHome(this, homePosition_, shake);
}
