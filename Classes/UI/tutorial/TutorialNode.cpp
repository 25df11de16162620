/*
 * Plays the steps of `_info` one after another on top of the level screen. findGuide() fills
 * `_info` before a node is created; onEnter() then shows the current step through start() and
 * step(), which sets the lit cells and the allowed taps and builds the mask, text and hand. The
 * next-step event, or a tap during an info step, leads to advance(), which takes the step down and
 * marks the next one as pending until step() is called again. The mask, hand and text are children
 * of the level screen, so the node holds them weakly and has to remove them itself.
 */
#include "Classes/UI/tutorial/TutorialNode.h"

#include <algorithm>
#include <utility>

#include "Classes/DarvCore/QcoreLocalization.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/UI/tutorial/TutorialMask.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/label/Label.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/ui/TextWidget.h"

using namespace engine;

namespace {

/// The kind of step that waits for a tap anywhere rather than for a move.
constexpr int infoStep = 0;

constexpr char panelScene[] = "lyTutorial.lumora";
constexpr char handScene[] = "IG_Hand.lumora";

constexpr int maskZOrder = 100;
constexpr int handZOrder = 200;
constexpr int textZOrder = 201;

// The hand also waits this long to appear, and the node to leave after its last step, so that both
// follow the mask's fade.
constexpr float maskFadeSeconds = 0.3f;
constexpr float textFadeSeconds = 0.4f;
constexpr Vec2 handOffset{0, -10};
constexpr float panelShareOfWidth = 0.8f;
constexpr float panelHeight = 170;
constexpr Size shadowOffset{0, -2};

// The typeface of the game's texts. A bold font of the device serves the languages that it lacks.
constexpr char typeface[] = "Dosis-ExtraBold.otf";

// Level types 3 and 5 have tables of their own. The rest share the default one, type 6 included,
// for which findGuide() accepts no level above 1.
const std::vector<s_tutorial_info>& getTutorials() {
    switch (game::_levelType) {
        case 3:
            return GAME_TUTORIAL_INFO_C;
        case 5:
            return GAME_TUTORIAL_INFO_E;
        default:
            return GAME_TUTORIAL_INFO;
    }
}

EventDispatcher* dispatcher() {
    return Director::getInstance()->getEventDispatcher();
}

Label* createDescription(const std::string& key) {
    Label* const label =
        Label::createWithSystemFont(QcoreLocalization::getInstance()->getString(key), typeface, 28);
    label->setTextColor({87, 46, 18, 255});
    label->enableShadow({255, 252, 247, 125}, shadowOffset);
    label->setDimensions(370, 160);
    label->setAlignment(TextHAlignment::Center, TextVAlignment::Center);
    return label;
}

TextWidget* createContinueLine() {
    constexpr Color4B green{71, 152, 29, 255};
    TextWidget* const line =
        TextWidget::create(QcoreLocalization::getInstance()->getString("tutorial_continue"), typeface, 34);
    line->enableOutline(green, 3);
    line->enableShadow(green, shadowOffset);
    line->setTextAlignment(TextHAlignment::Center, TextVAlignment::Center);
    return line;
}

}  // namespace

s_tutorial_info TutorialNode::_info;
int TutorialNode::_curStep = 0;
std::vector<Cell> TutorialNode::_posList;

// The order of the tests matters: for a level below the player's newest, findGuide() is not called
// and `_info` keeps what it held.
bool TutorialNode::containGuide(int level) {
    return level >= PlayerData::getInstance()->getMaxLevel() && findGuide(level);
}

// The first entry for a level wins. If there is none, `_info` still holds the tutorial found
// before, so check the result before creating a node.
bool TutorialNode::findGuide(int level) {
    constexpr int setWithOneTutorial = 6;
    if (game::_levelType == setWithOneTutorial && level > 1)
        return false;
    for (const s_tutorial_info& tutorial : getTutorials()) {
        if (tutorial.level == level) {
            _info = tutorial;
            return true;
        }
    }
    return false;
}

// ---- Creating, entering and leaving

void TutorialNode::preload() {
    // What has been read once stays in the caches of pictures, scenes and fonts.
    TutorialMask::preload();
    for (const char* const scene : {panelScene, handScene})
        QCoreLayer::Layer(scene);
    for (const s_tutorial_step& step : _info.steps) {
        if (!step.textKey.empty())
            layOutTexts(createDescription(step.textKey));
    }
    layOutTexts(createContinueLine());
}

TutorialNode* TutorialNode::create(int level) {
    return engine::create<TutorialNode>(level);
}

// Runs before either init(), so query() no longer answers for the cells of an earlier tutorial.
TutorialNode::TutorialNode() {
    _posList.clear();
}

bool TutorialNode::init(int /*level*/) {
    _curStep = 0;
    return Node::init();
}

void TutorialNode::onEnter() {
    Node::onEnter();
    dispatcher()->addCustomEventListener(EVENT_TOTORIAL_NEXTSTEP, this, [this](EventCustom*) { advance(); });
    dispatcher()->addCustomEventListener(EVENT_TOTORIAL_FINISH, this, [this](EventCustom*) {
        // What the step shows belongs to the level screen and would outlive the node, so it has to
        // be taken down first.
        hideTutorial2();
        removeFromParent();
    });
    game::_tutorial = this;
    start();
}

void TutorialNode::onExit() {
    Node::onExit();
    game::_tutorial = nullptr;
    dispatcher()->removeEventListenersForTarget(this);
    // The touch listener went with the others, so catchTouches() must add a new one if the node
    // enters again.
    catchesTouches_ = false;
}

TutorialNode* TutorialNode::create(const std::vector<Cell>& cells, int count) {
    return engine::create<TutorialNode>(cells, count);
}

bool TutorialNode::init(const std::vector<Cell>& cells, int /*count*/) {
    _posList = cells;
    return Node::init();
}

bool TutorialNode::query(const Cell& cell) {
    return std::find(_posList.begin(), _posList.end(), cell) != _posList.end();
}

// ---- Going from step to step

const s_tutorial_step* TutorialNode::getCurrentStep() {
    return _curStep < std::ssize(_info.steps) ? &_info.steps[_curStep] : nullptr;
}

void TutorialNode::start() {
    _pending = true;
    step();
}

void TutorialNode::step() {
    const s_tutorial_step* const current = getCurrentStep();
    // Clearing the flag makes further calls do nothing until start() or advance() sets it again,
    // so repeated calls do not rebuild the step.
    if (!std::exchange(_pending, false) || !current)
        return;
    _posList = current->cells;
    _targets = current->targets;
    // The last tap's z and w name the cell where it left a special piece. After a tap {3, 4, 5,
    // 4}, the cell (5, 4) is lit and becomes the first target, where the hand will point. Its own
    // z of -1 lies off the board, so tapping it adds no landing to the step after that; the
    // initial value of `_lastTarget` works the same way.
    if (const Cell landing(_lastTarget.z, _lastTarget.w); board::contains(landing)) {
        _targets.insert(_targets.begin(), {landing.x, landing.y, -1, 0});
        _posList.push_back(landing);
    }
    _posList.insert(_posList.end(), current->extraCells.begin(), current->extraCells.end());
    createTutorial2(*current);
}

void TutorialNode::advance() {
    // Has to come before hideTutorial2(), which reads the new index to see whether the tutorial is
    // over: with three steps, the index goes from 2 to 3 after the last, and getCurrentStep()
    // returns null.
    _curStep++;
    _pending = true;
    hideTutorial2();
}

bool TutorialNode::isTouchGuideCandy(const Cell& cell) {
    const auto target = std::find_if(_targets.begin(), _targets.end(),
                                     [&](const Vec4& tap) { return Cell(tap.x, tap.y) == cell; });
    // Even a target is refused while the board is not stable. Between steps `_targets` is empty,
    // so every tap is refused then.
    if (target == _targets.end() || !CtlGridMap::getInstance()->isGridMapStable())
        return false;
    _lastTarget = *target;
    if (_handLayer)
        _handLayer->setVisible(false);
    return true;
}

// At the node's z order, the listener gets every touch before the rest of the level screen.
void TutorialNode::catchTouches() {
    if (std::exchange(catchesTouches_, true))
        return;
    auto* const listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [](Touch*, Event*) { return true; };
    listener->onTouchEnded = [this](Touch*, Event*) {
        if (const s_tutorial_step* const current = getCurrentStep(); current && current->kind == infoStep)
            advance();
    };
    dispatcher()->addEventListenerWithSceneGraphPriority(listener, this);
}

// ---- Showing a step

void TutorialNode::createTutorial2(const s_tutorial_step& current) {
    std::optional<TutorialMask::Opening> opening;
    if (current.kind == infoStep) {
        if (const Node* const member = game::_lyGame->getByName(current.nodeName)) {
            // The opening is centred on the origin of the member's own coordinates, not on the
            // middle of its content.
            const Vec2 center = game::_lyGame->convertToNodeSpace(member->convertToWorldSpace({}));
            opening = {center, current.holeSize};
        }
        catchTouches();
    }
    show(current, TutorialMask::create(_posList, opening));
    // show() removes the previous hand, so the new one has to come after it. That is early enough
    // for fadeIn(), which looks for the hand only when its delay has run out.
    if (current.kind != infoStep && !_targets.empty())
        placeHand({_targets.front().x, _targets.front().y});
}

void TutorialNode::createOtherTutorial(const Vec2& point, const Size& size) {
    if (const s_tutorial_step* const current = getCurrentStep()) {
        show(*current, TutorialMask::create({}, TutorialMask::Opening{point, size}));
        catchTouches();
    }
}

void TutorialNode::show(const s_tutorial_step& current, TutorialMask* mask) {
    removeHandAndText();
    if (_maskSprite)
        _maskSprite->removeFromParent();
    _maskSprite = mask;
    if (_maskSprite) {
        _maskSprite->setOpacity(0);
        game::_lyGame->addChild(_maskSprite.get(), maskZOrder);
    }
    CtlCandyIdel::getInstance()->setTipEnable(false);
    CtlCandyIdel::getInstance()->stopTip();
    createTutorialDescNode(current);
    // The first step stays invisible apart from its text until fadeIn() is called from outside;
    // later ones start their own fade here.
    if (!std::exchange(_firstStep, false))
        fadeIn();
}

void TutorialNode::placeHand(const Cell& cell) {
    _handLayer = QCoreLayer::Layer(handScene);
    if (!_handLayer)
        return;
    _handLayer->setVisible(false);
    _handLayer->setPosition(TutorialMask::getScreenPoint(cell) + handOffset);
    game::_lyGame->addChild(_handLayer.get(), handZOrder);
}

void TutorialNode::createTutorialDescNode(const s_tutorial_step& current) {
    _descLayer = current.textKey.empty() ? nullptr : QCoreLayer::Layer(panelScene);
    if (!_descLayer)
        return;
    const float width = Director::getInstance()->getWinSize().width;
    if (Node* const root = _descLayer->getMember<Node>("root_node"))
        root->setPosition(width / 2, current.textPos.y);
    if (auto* const panel = _descLayer->getMember<Scale9Sprite>("scaleSprite")) {
        panel->setRenderingType(Scale9Sprite::RenderingType::Slice);
        panel->setContentSize({width * panelShareOfWidth, panelHeight});
    }
    if (Node* const place = _descLayer->getMember<Node>("label_node"))
        place->addChild(createDescription(current.textKey));
    if (!current.showContinue)
        _descLayer->setMemberVisible("continue_node", false);
    else if (Node* const place = _descLayer->getMember<Node>("label_node2"))
        place->addChild(createContinueLine());

    game::_lyGame->addChild(_descLayer.get(), textZOrder);
    // Without this, the fade would change the layer's own opacity and leave the panel and labels
    // at full strength.
    _descLayer->setCascadeOpacityEnabled(true);
    _descLayer->setOpacity(0);
    _descLayer->runAction(FadeIn::create(textFadeSeconds));
}

void TutorialNode::fadeIn() {
    if (_maskSprite)
        _maskSprite->runAction(FadeIn::create(maskFadeSeconds));
    const auto showHand = [this](float) {
        if (_handLayer) {
            _handLayer->setVisible(true);
            _handLayer->iPlayAnim("Init");
        }
    };
    scheduleOnce(showHand, maskFadeSeconds, "SCHDULE_ONCE_TIP_1");
}

// ---- Hiding a step

void TutorialNode::hideTutorial2() {
    // The mask leaves on its own, because the next step may bring another before it has gone.
    if (const WeakPtr<TutorialMask> mask = std::exchange(_maskSprite, nullptr)) {
        // A fade in that is still running would work against the fade out.
        mask->stopAllActions();
        mask->runAction(Sequence::create({FadeOut::create(maskFadeSeconds), RemoveSelf::create()}));
    }
    // When the finish event ends the tutorial early, a step remains and nothing is scheduled here,
    // as that listener removes the node at once.
    if (!getCurrentStep())
        scheduleOnce([this](float) { removeFromParent(); }, maskFadeSeconds, "SCHEDULE_ONCE_TUTORIAL_END");
    _targets.clear();
    removeHandAndText();
    CtlCandyIdel::getInstance()->setTipEnable(true);
    CtlCandyIdel::getInstance()->startTip();
}

void TutorialNode::removeHandAndText() {
    for (WeakPtr<QCoreLayer>* const layer : {&_handLayer, &_descLayer}) {
        if (const WeakPtr<QCoreLayer> old = std::exchange(*layer, nullptr))
            old->removeFromParent();
    }
}
