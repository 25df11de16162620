#pragma once

#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/game/TutorialTables.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/Node.h"

class QCoreLayer;
class TutorialMask;

/// Ends the step on show. The board dispatches it after an allowed tap.
constexpr char EVENT_TOTORIAL_NEXTSTEP[] = "EVENT_TOTORIAL_NEXTSTEP";
/// Ends the whole tutorial.
constexpr char EVENT_TOTORIAL_FINISH[] = "EVENT_TOTORIAL_FINISH";

/// Leads the player through the first moves of a level. Each step darkens the screen except for some cells or
/// a part of the level screen, shows a text, and waits for a tap.
///
/// The node itself is invisible. It must be a child of the level screen, to which it adds what it shows. It
/// is game::_tutorial while it is in the scene, and removes itself after its last step.
class TutorialNode : public engine::Node {
public:
    /// Works like findGuide(), but only the player's newest level has a tutorial.
    static bool containGuide(int level);
    /// Returns whether the level has a tutorial in the current level set, and if so copies it to `_info`.
    static bool findGuide(int level);

    /// Loads what `_info` shows, so that its steps appear at once.
    static void preload();
    /// Returns a node that plays `_info`, so call containGuide() first. The release pool owns it.
    static TutorialNode* create(int level);

    TutorialNode();
    using Node::init;
    virtual bool init(int level);

    /// Shows the current step anew.
    void start();
    /// Shows the step that is waiting, if there is one. Call it while the board is at rest.
    void step();
    /// Fades the mask in, and then shows the hand. Only the first step waits for this call.
    void fadeIn();
    /// Takes the step on show off the screen. After the last step, the node is removed once that is done.
    void hideTutorial2();
    /// Shows the current step with an opening of `size` around `point` in place of its cells. A tap anywhere
    /// ends it, if it is a step without a move.
    void createOtherTutorial(const engine::Vec2& point, const engine::Size& size);

    /// Returns whether the step on show lets the player tap the cell now. If so, the tap counts as made, and
    /// the next step will point at the special piece that it leaves.
    bool isTouchGuideCandy(const Cell& cell);

    /// Returns a node that goes on with the current step of `_info`, and for which `cells` are lit until that
    /// step is shown. All of them count, whatever `count` says. The release pool owns it.
    static TutorialNode* create(const std::vector<Cell>& cells, int count);
    virtual bool init(const std::vector<Cell>& cells, int count);
    /// Returns whether the cell was among those that were lit last.
    static bool query(const Cell& cell);

    void onEnter() override;
    void onExit() override;

    /// The tutorial that was found last.
    static s_tutorial_info _info;
    /// The index of the step that is on show or waiting.
    static int _curStep;
    /// The cells that were lit last.
    static std::vector<Cell> _posList;

private:
    /// Returns null after the last step.
    static const s_tutorial_step* getCurrentStep();

    void advance();
    void createTutorial2(const s_tutorial_step& current);
    /// Shows the step with that mask, which may be null.
    void show(const s_tutorial_step& current, TutorialMask* mask);
    void placeHand(const Cell& cell);
    void catchTouches();
    void createTutorialDescNode(const s_tutorial_step& current);
    void removeHandAndText();

    engine::WeakPtr<TutorialMask> _maskSprite;
    engine::WeakPtr<QCoreLayer> _handLayer;
    engine::WeakPtr<QCoreLayer> _descLayer;
    /// The taps that the step on show allows; see s_tutorial_step::targets. It is empty between steps.
    std::vector<engine::Vec4> _targets;
    engine::Vec4 _lastTarget{-1, 0, -1, 0};
    /// Whether the current step still waits to be shown.
    bool _pending = false;
    bool _firstStep = true;
    bool catchesTouches_ = false;
};
